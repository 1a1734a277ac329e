/*
 * Checks how four store platforms answer a request for a rating. The platforms share one scope,
 * and Result() is read without stepping the loop: one gives true, one gives false, one throws, and
 * one depends on the phone.
 */
#include <gtest/gtest.h>

#include "fake_phone.h"
#include "runtime/app_runtime_config.h"
#include "services/sign_in/google_play_games.h"
#include "services/sign_in/platforms.h"

namespace client {

namespace {

TEST(Platforms, EachStoreHasItsOwnWayToAskForARating) {
  Loop loop;
  AppRuntimeConfig config("assets/profiles", "LocalBuildProfile", Game::Quarn);
  auto scope = Scope::Create("test", [&](Scope& test) {
    test.Existing(config);
    test.Singleton<device::FakePhone>().As<device::NativeBridge>();
    test.Singleton<GooglePlayGames>();
    test.Singleton<PortalPlatform>();
    test.Singleton<RuStorePlatform>();
    test.Singleton<AppStorePlatform>();
    test.Singleton<GooglePlayPlatform>();
  });
  EXPECT_TRUE(scope->Get<PortalPlatform>().ShowRateUsDialog().Result());
  EXPECT_FALSE(scope->Get<RuStorePlatform>().ShowRateUsDialog().Result());
  EXPECT_THROW(scope->Get<AppStorePlatform>().ShowRateUsDialog().Result(), std::logic_error);
  auto& phone = scope->Get<device::FakePhone>();
  // The reply must be in place before the call, because its name decides the result:
  // OnRateUsSuccess gives true and OnRateUsError gives false.
  for (bool isGood : {true, false}) {
    phone.replies["tryShowRateUs"] = {isGood ? "OnRateUsSuccess" : "OnRateUsError", ""};
    EXPECT_EQ(scope->Get<GooglePlayPlatform>().ShowRateUsDialog().Result(), isGood);
  }
}

}  // namespace

}  // namespace client
