#include <gtest/gtest.h>

#include <thread>

#include "desktop.h"
#include "engine/core/file.h"
#include "engine/core/scope.h"
#include "engine/device/notifications.h"
#include "engine/device/protected_store.h"
#include "engine/device/screen.h"
#include "engine/device/vibration.h"
#include "temporary_folder.h"

/// Keeps closed libraries loaded. Otherwise LeakSanitizer reports memory that only variables of Mesa's unloaded driver
/// pointed to. On AMD processors, these are the masks of the CPU caches.
extern "C" int dlclose(void* /*library*/) { return 0; }

namespace device {

namespace {

class DesktopTest : public testing::Test {
 protected:
  /// Gives what has been asked in about so many seconds.
  std::string Wait(Desktop& desktop, double seconds) {
    for (double passed = 0; passed < seconds; passed += 0.01) {
      loop.Step(0.01);
      std::this_thread::sleep_for(std::chrono::milliseconds(10));
    }
    return desktop.Take();
  }

  core::Scope::Holder StartClient() {
    return core::Scope::Create("client", [this](core::Scope& client) {
      client.Singleton<Notifications>(std::filesystem::path(folder));
      client.Singleton<ProtectedStore>(std::filesystem::path(folder));
      client.Singleton<Vibration>();
    });
  }

  TemporaryFolder folder;
  core::Loop loop;
};

TEST_F(DesktopTest, RemindersOutliveTheClientUntilItsNextStart) {
  Desktop desktop({"org.freedesktop.Notifications"});
  setenv("SDL_VIDEO_X11_WMCLASS", "Quarn", 1);
  auto client = StartClient();
  client->Get<Notifications>().Schedule(1, "replaced", "", 0);
  client->Get<Notifications>().Schedule(1, "Come back", "<3", 1);
  client->Get<Notifications>().Schedule(2, "cancelled", "", 0);
  client->Get<Notifications>().Cancel(2);
  client->Get<Notifications>().Schedule(3, "too late", "", 8);
  client.reset();
  std::string told = Wait(desktop, 2.5);
  EXPECT_EQ(told, "Notify('Quarn', 0, '', 'Come back', '&lt;3', [], {}, -1)\n");
  client = StartClient();
  client->Get<Notifications>().CancelAll();
  EXPECT_EQ(Wait(desktop, 7), "");
}

TEST_F(DesktopTest, WhatTheDeviceHasSleptThroughIsNotRemindedOf) {
  Desktop desktop({"org.freedesktop.Notifications"});
  std::filesystem::path file = folder / "reminders.json";
  std::string now = std::to_string(time(nullptr));
  core::WriteFile(file, R"([{"time":1,"title":"Your game goes on"},{"time":)" + now + R"(,"title":"Come back"}])");
  ASSERT_EQ(std::system(("./reminder " + file.string()).c_str()), 0);
  EXPECT_EQ(Wait(desktop, 0.5), "Notify('', 0, '', 'Come back', '', [], {}, -1)\n");
}

class KeyringTest : public DesktopTest {
 protected:
  /// The word "secret", encrypted with the key that any client comes to if that of the keyring is 1.
  static constexpr const char* Secret =
      "({objectpath '/keyring/1': (objectpath '/session', [byte 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0], "
      "[byte 11, 186, 49, 115, 76, 237, 251, 237, 163, 74, 68, 164, 91, 240, 250, 70], 'text/plain')},)";

  /// It never ends, as it would wait for the connection that libsecret keeps.
  Desktop& StartDesktop(const char* state, const char* found = "(@ao [], @ao [])", const char* refused = "") {
    const std::map<std::string, const char*> answers = {{"GetAll", state},
                                                        {"OpenSession", "(<[byte 1]>, objectpath '/session')"},
                                                        {"ReadAlias", "(objectpath '/keyring',)"},
                                                        {"SearchItems", found},
                                                        {"GetSecrets", Secret},
                                                        {"CreateItem", "(objectpath '/keyring/1', objectpath '/')"},
                                                        {"Delete", "(objectpath '/',)"},
                                                        {"Unlock", "(@ao [], objectpath '/')"}};
    static auto& desktop = *new Desktop({"org.freedesktop.secrets"}, refused, answers);
    return desktop;
  }
};

TEST_F(KeyringTest, WhoLeavesItClosedIsAskedOnceAndStaysWhoHeIs) {
  Desktop& desktop = StartDesktop("({'Locked': <true>},)");
  StartClient()->Get<ProtectedStore>().Set("deviceId", "secret");
  StartClient()->Get<ProtectedStore>().Set("token", "secret");
  std::string told = desktop.Take();
  EXPECT_NE(told.find("Unlock"), std::string::npos) << told;
  EXPECT_EQ(told.find("Unlock"), told.rfind("Unlock")) << told;
  EXPECT_EQ(StartClient()->Get<ProtectedStore>().Get("deviceId"), "secret");
  EXPECT_TRUE(std::filesystem::exists(folder / "keyring-name")) << "by which it does not know him when it is open";
}

TEST_F(KeyringTest, WhoHasBegunWithoutItIsTheSameAlsoWhenItIsClosedAgain) {
  core::WriteFile(folder / "secrets.json", R"({"deviceId":"secret"})");
  StartDesktop("({'Locked': <false>},)");
  StartClient()->Get<ProtectedStore>().Set("token", "new");
  EXPECT_EQ(*core::ReadFile(folder / "secrets.json"), R"({"deviceId":"secret","token":"new"})");
}

TEST_F(KeyringTest, WhomItKnowsComesBeforeWhoHasPlayedWhileItWasClosed) {
  core::WriteFile(folder / "secrets.json", R"({"deviceId":"other"})");
  StartDesktop("({'Locked': <false>},)", "([objectpath '/keyring/1'], @ao [])");
  auto client = StartClient();
  EXPECT_EQ(client->Get<ProtectedStore>().Get("deviceId"), "secret");
  client->Get<ProtectedStore>().Set("token", "new");
  EXPECT_EQ(*core::ReadFile(folder / "secrets.json"), R"({"deviceId":"other"})");
}

/// Who finds none makes a new one, and with the old one a guest would lose his account.
TEST_F(KeyringTest, ASecretThatItFailsToTellIsNotReplaced) {
  Desktop& desktop = StartDesktop("({'Locked': <false>},)", "([objectpath '/keyring/1'], @ao [])", "GetSecrets");
  StartClient()->Get<ProtectedStore>().Set("deviceId", "new");
  StartClient()->Get<ProtectedStore>().Set("refreshToken", "");
  std::string told = desktop.Take();
  EXPECT_EQ(told.find("CreateItem"), std::string::npos) << told;
  EXPECT_EQ(told.find("Delete"), std::string::npos) << told;
  auto client = StartClient();
  EXPECT_EQ(client->Get<ProtectedStore>().Get("deviceId"), "new");
  client->Get<ProtectedStore>().Set("token", "new");
  client->Get<ProtectedStore>().Set("token", "");
  EXPECT_NE(desktop.Take().find("Delete"), std::string::npos) << "so who logs out is back once it works again";
}

TEST_F(KeyringTest, WhoCantBeginInItBeginsInTheFile) {
  StartDesktop("({'Locked': <false>},)", "(@ao [], @ao [])", "CreateItem");
  StartClient()->Get<ProtectedStore>().Set("deviceId", "secret");
  EXPECT_EQ(StartClient()->Get<ProtectedStore>().Get("deviceId"), "secret");
}

/// Else it would be taken for the one that was there before, or that lies elsewhere, and signed out.
TEST_F(KeyringTest, WhoBeginsInANewFolderIsAnotherOne) {
  Desktop& desktop = StartDesktop("({'Locked': <false>},)");
  auto ask = [&] {
    StartClient()->Get<ProtectedStore>().Get("token");
    std::string told = desktop.Take();
    return told.substr(told.find("SearchItems"));
  };
  std::filesystem::path path = folder;
  core::WriteFile(path / "save.json", "{}");
  EXPECT_NE(ask().find("'" + path.string() + "'"), std::string::npos) << "who was there before such names";
  std::filesystem::remove_all(path);
  std::string before = ask();
  core::WriteFile(path / "save.json", "{}");
  EXPECT_EQ(ask(), before);
  std::filesystem::remove_all(path);
  EXPECT_NE(ask(), before);
}

TEST_F(DesktopTest, PhonesVibrateInTheRhythmOfTheStyle) {
  Desktop phone({"org.sigxcpu.Feedback"});
  auto client = StartClient();
  client->Get<Vibration>().Vibrate(100, VibrationStyle::Success);
  EXPECT_EQ(Wait(phone, 0.5), "Vibrate('client', [(0.5, 30), (0.0, 20), (1.0, 50)])\n");
  client->Get<Vibration>().Pulse(VibrationStyle::Heavy);
  EXPECT_EQ(Wait(phone, 0.5), "Vibrate('client', [(1.0, 20)])\n");
}

TEST_F(DesktopTest, OlderPhonesVibrateAsForAButton) {
  Desktop phone({"org.sigxcpu.Feedback"}, "Vibrate");
  auto client = StartClient();
  client->Get<Vibration>().Vibrate(100, VibrationStyle::Heavy);
  EXPECT_EQ(Wait(phone, 0.5), "TriggerFeedback('client', 'button-pressed', {'profile': <'quiet'>}, -1)\n");
}

/// Or it writes that again with the next letter.
TEST_F(DesktopTest, AnInputMethodForgetsWhatThePlayerHasLeft) {
  if (!std::getenv("DISPLAY")) {
    GTEST_SKIP() << "no display";
  }
  setenv("SDL_IM_MODULE", "fcitx", 1);
  Desktop desktop({"org.freedesktop.portal.Fcitx"}, "", {{"CreateInputContext", "(objectpath '/field', [byte 1])"}});
  auto window = Screen::Window("Test", 200, 100);
  window->SetWriting(Writing());
  Wait(desktop, 0.5);
  window->EndComposition();
  EXPECT_TRUE(Wait(desktop, 0.5).starts_with("Reset()"));
}

}  // namespace

}  // namespace device
