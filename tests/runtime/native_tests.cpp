/*
 * Checks how Fingerprint and GoogleServicesChecker cope with a phone that gives no answer. The
 * fixture registers the phone as the native bridge of a scope, so the services created there talk
 * to it. Tests pass time by stepping the loop and add replies by hand.
 */
#include <gtest/gtest.h>

#include "fake_phone.h"
#include "runtime/fingerprint.h"
#include "runtime/google_services_checker.h"

namespace client {

namespace {

/// A phone that does not respond until a test adds replies.
struct SilentPhone : device::FakePhone {
  SilentPhone() { replies.clear(); }
};

class NativeTest : public testing::Test {
 protected:
  Loop loop;
  Scope::Holder scope = Scope::Create("test", [](Scope& test) {
    test.Singleton<SilentPhone>().As<device::NativeBridge>();
    test.Singleton<Fingerprint>();
    test.Singleton<GoogleServicesChecker>();
  });
  // This is the same singleton that the services receive as their bridge. It is taken from the
  // scope, so it must be declared after it.
  device::FakePhone& phone = scope->Get<SilentPhone>();
};

TEST_F(NativeTest, RetriesAnUnresponsiveDeviceAFewTimes) {
  constexpr double TimeoutSeconds = 30;
  std::string log;
  LogListener listener([&](LogLevel, std::string_view line) { log += line; });
  auto& fingerprint = scope->Get<Fingerprint>();
  const std::string requestPrefix = "orvanta.fingerprint.FingerprinterAdapter().Get";
  // Creating Fingerprint is enough to send both requests. The exchange also empties the log.
  EXPECT_EQ(std::exchange(phone.eventLog, {}), requestPrefix + "DeviceId()\n" + requestPrefix + "Fingerprint()\n");
  loop.Step(TimeoutSeconds + 1);
  EXPECT_NE(log.find("Get DeviceId exception: no answer"), std::string::npos) << log;
  // This answer comes after the timeout and must be ignored: the device id below is "device", not
  // "late".
  phone.DeliverMessage("FingerprintCallbackHandler", "OnDeviceIdSuccess", "late");
  loop.Step();
  phone.replies["GetDeviceId"] = {"OnDeviceIdSuccess", "device"};
  EXPECT_EQ(fingerprint.GetDeviceId(), "device");
  for (int i = 0; i < 10; ++i) {
    EXPECT_EQ(fingerprint.GetFingerprint(), "");
    loop.Step(TimeoutSeconds + 1);
  }
  EXPECT_EQ(std::ranges::count(phone.eventLog, '\n'), 2 + 3);  // both ids once, then three retries for the missing one
}

TEST_F(NativeTest, ChecksForGoogleServicesOnce) {
  auto& checker = scope->Get<GoogleServicesChecker>();
  EXPECT_FALSE(checker.CanUseFirebaseOnThisDevice());
  // The status changes after the first answer, which must be kept.
  phone.googleServicesStatus = 0;
  EXPECT_FALSE(checker.CanUseFirebaseOnThisDevice());
}

}  // namespace

}  // namespace client
