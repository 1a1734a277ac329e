#include <gtest/gtest.h>

#include "phone.h"
#include "runtime/fingerprint.h"
#include "runtime/google_services_checker.h"

namespace client {

namespace {

/// One that is silent at first.
struct SilentPhone : device::Phone {
  SilentPhone() { replies.clear(); }
};

class NativeTest : public testing::Test {
 protected:
  Loop loop;
  Scope::Holder scope = Scope::Create("test", [](Scope& test) {
    test.Singleton<SilentPhone>().As<device::NativeObjects>();
    test.Singleton<Fingerprint>();
    test.Singleton<GoogleServicesChecker>();
  });
  device::Phone& phone = scope->Get<SilentPhone>();
};

TEST_F(NativeTest, ADeviceThatDoesNotAnswerIsAskedAgainAFewTimes) {
  constexpr double Patience = 30;
  auto& fingerprint = scope->Get<Fingerprint>();
  const std::string question = "orvanta.fingerprint.FingerprinterAdapter().Get";
  EXPECT_EQ(std::exchange(phone.story, {}), question + "DeviceId()\n" + question + "Fingerprint()\n");
  loop.Step(Patience + 1);
  phone.Tell("FingerprintCallbackHandler", "OnDeviceIdSuccess", "late");
  loop.Step();
  phone.replies["GetDeviceId"] = {"OnDeviceIdSuccess", "device"};
  EXPECT_EQ(fingerprint.GetDeviceId(), "device");
  for (int i = 0; i < 10; ++i) {
    EXPECT_EQ(fingerprint.GetFingerprint(), "");
    loop.Step(Patience + 1);
  }
  EXPECT_EQ(std::ranges::count(phone.story, '\n'), 2 + 3);  // for both, and then for the one that is missing
}

TEST_F(NativeTest, WhetherGoogleHasServicesHereIsAskedOnce) {
  auto& checker = scope->Get<GoogleServicesChecker>();
  EXPECT_FALSE(checker.CanUseFirebaseOnThisDevice());
  phone.googleServices = 0;
  EXPECT_FALSE(checker.CanUseFirebaseOnThisDevice());
}

}  // namespace

}  // namespace client
