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
  /// Waits for about `seconds`, and returns all calls that the desktop has received.
  std::string WaitForCalls(Desktop& desktop, double seconds) {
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
  std::string calls = WaitForCalls(desktop, 2.5);
  EXPECT_EQ(calls, "Notify('Quarn', 0, '', 'Come back', '&lt;3', [], {}, -1)\n");
  client = StartClient();
  client->Get<Notifications>().CancelAll();
  EXPECT_EQ(WaitForCalls(desktop, 7), "");
}

TEST_F(DesktopTest, RemindersMissedDuringSuspendAreDropped) {
  Desktop desktop({"org.freedesktop.Notifications"});
  std::filesystem::path file = folder / "reminders.json";
  std::string now = std::to_string(time(nullptr));
  core::WriteFile(file, R"([{"time":1,"title":"Your game is still on"},{"time":)" + now + R"(,"title":"Come back"}])");
  ASSERT_EQ(std::system(("./reminder " + file.string()).c_str()), 0);
  EXPECT_EQ(WaitForCalls(desktop, 0.5), "Notify('', 0, '', 'Come back', '', [], {}, -1)\n");
}

class KeyringTest : public DesktopTest {
 protected:
  /// The word "secret", encrypted with the key that every client derives if the public key of the keyring is 1.
  static constexpr const char* Secret =
      "({objectpath '/keyring/1': (objectpath '/session', [byte 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0], "
      "[byte 11, 186, 49, 115, 76, 237, 251, 237, 163, 74, 68, 164, 91, 240, 250, 70], 'text/plain')},)";

  /// The desktop is never destroyed, because that would wait for the connection that libsecret keeps open.
  Desktop& StartDesktop(const char* state, const char* searchResult = "(@ao [], @ao [])",
                        const char* rejectedMethod = "") {
    const std::map<std::string, const char*> responses = {{"GetAll", state},
                                                          {"OpenSession", "(<[byte 1]>, objectpath '/session')"},
                                                          {"ReadAlias", "(objectpath '/keyring',)"},
                                                          {"SearchItems", searchResult},
                                                          {"GetSecrets", Secret},
                                                          {"CreateItem", "(objectpath '/keyring/1', objectpath '/')"},
                                                          {"Delete", "(objectpath '/',)"},
                                                          {"Unlock", "(@ao [], objectpath '/')"}};
    static auto& desktop = *new Desktop({"org.freedesktop.secrets"}, rejectedMethod, responses);
    return desktop;
  }
};

TEST_F(KeyringTest, AsksToUnlockOnceAndElseUsesTheFile) {
  Desktop& desktop = StartDesktop("({'Locked': <true>},)");
  StartClient()->Get<ProtectedStore>().Set("deviceId", "secret");
  StartClient()->Get<ProtectedStore>().Set("token", "secret");
  std::string calls = desktop.Take();
  EXPECT_NE(calls.find("Unlock"), std::string::npos) << calls;
  EXPECT_EQ(calls.find("Unlock"), calls.rfind("Unlock")) << calls;
  EXPECT_EQ(StartClient()->Get<ProtectedStore>().Get("deviceId"), "secret");
  EXPECT_TRUE(std::filesystem::exists(folder / "keyring-name"))
      << "the player needs a new name, or an unlocked keyring may find the secrets of an earlier player";

  desktop.SetResponse("GetAll", "({'Locked': <false>},)");
  desktop.SetResponse("SearchItems", "([objectpath '/keyring/1'], @ao [])");
  StartClient()->Get<ProtectedStore>().Set("token", "");
  EXPECT_NE(desktop.Take().find("Delete"), std::string::npos)
      << "a token from before must be deleted, or it would sign the player in again later";
}

TEST_F(KeyringTest, KeepsUsingTheFileOfAnExistingPlayer) {
  core::WriteFile(folder / "secrets.json", R"({"deviceId":"secret"})");
  StartDesktop("({'Locked': <false>},)");
  StartClient()->Get<ProtectedStore>().Set("token", "new");
  EXPECT_EQ(*core::ReadFile(folder / "secrets.json"), R"({"deviceId":"secret","token":"new"})");
}

TEST_F(KeyringTest, TakesPrecedenceOverTheFile) {
  core::WriteFile(folder / "secrets.json", R"({"deviceId":"other"})");
  StartDesktop("({'Locked': <false>},)", "([objectpath '/keyring/1'], @ao [])");
  auto client = StartClient();
  EXPECT_EQ(client->Get<ProtectedStore>().Get("deviceId"), "secret");
  client->Get<ProtectedStore>().Set("token", "new");
  EXPECT_EQ(*core::ReadFile(folder / "secrets.json"), R"({"deviceId":"other"})");
}

/// If a failed read counted as a missing device id, the client would create a new one, and a guest would lose their
/// account.
TEST_F(KeyringTest, DoesNotOverwriteASecretItFailsToRead) {
  Desktop& desktop = StartDesktop("({'Locked': <false>},)", "([objectpath '/keyring/1'], @ao [])", "GetSecrets");
  StartClient()->Get<ProtectedStore>().Set("deviceId", "new");
  StartClient()->Get<ProtectedStore>().Set("refreshToken", "");
  std::string calls = desktop.Take();
  EXPECT_EQ(calls.find("CreateItem"), std::string::npos) << calls;
  EXPECT_EQ(calls.find("Delete"), std::string::npos) << calls;
  auto client = StartClient();
  EXPECT_EQ(client->Get<ProtectedStore>().Get("deviceId"), "new");
  client->Get<ProtectedStore>().Set("token", "new");
  client->Get<ProtectedStore>().Set("token", "");
  EXPECT_NE(desktop.Take().find("Delete"), std::string::npos)
      << "the old token must be deleted, or it would sign the player in again later";
}

TEST_F(KeyringTest, FallsBackToTheFileIfItCannotStore) {
  StartDesktop("({'Locked': <false>},)", "(@ao [], @ao [])", "CreateItem");
  StartClient()->Get<ProtectedStore>().Set("deviceId", "secret");
  EXPECT_EQ(StartClient()->Get<ProtectedStore>().Get("deviceId"), "secret");
}

/// Some keyrings are locked together with the screen. Writing would then wait until the player unlocks them, and
/// deleting would have no effect, so that a player who has logged out would be signed in again.
TEST_F(KeyringTest, WaitsUntilItIsUnlockedAgain) {
  constexpr const char* UnlockedSecret = "([objectpath '/keyring/1'], @ao [])";
  constexpr const char* LockedSecret = "(@ao [], [objectpath '/keyring/1'])";
  Desktop& desktop = StartDesktop("({'Locked': <false>},)", UnlockedSecret);
  auto client = StartClient();
  client->Get<ProtectedStore>().Get("token");
  for (const auto& [token, expectedCall] : {std::pair("new", "CreateItem"), {"", "Delete"}}) {
    desktop.SetResponse("GetAll", "({'Locked': <true>},)");
    desktop.SetResponse("SearchItems", LockedSecret);
    client->Get<ProtectedStore>().Set("token", token);
    std::string calls = desktop.Take();
    EXPECT_EQ(calls.find(expectedCall), std::string::npos) << calls;
    desktop.SetResponse("GetAll", "({'Locked': <false>},)");
    desktop.SetResponse("SearchItems", UnlockedSecret);
    loop.Step(20);
    EXPECT_NE(desktop.Take().find(expectedCall), std::string::npos);
  }
}

/// With a shared entry, a client would find the token of another or a deleted folder, and sign out that player.
TEST_F(KeyringTest, SeparatesPlayersByDataFolder) {
  Desktop& desktop = StartDesktop("({'Locked': <false>},)");
  auto getSearchCall = [&] {
    StartClient()->Get<ProtectedStore>().Get("token");
    std::string calls = desktop.Take();
    return calls.substr(calls.find("SearchItems"));
  };
  std::filesystem::path path = folder;
  core::WriteFile(path / "save.json", "{}");
  EXPECT_NE(getSearchCall().find("'" + path.string() + "'"), std::string::npos)
      << "players from before keyring names must be found by the path of their folder";
  std::filesystem::remove_all(path);
  std::string before = getSearchCall();
  core::WriteFile(path / "save.json", "{}");
  EXPECT_EQ(getSearchCall(), before);
  std::filesystem::remove_all(path);
  EXPECT_NE(getSearchCall(), before);
}

TEST_F(DesktopTest, PhonesVibrateInThePatternOfTheStyle) {
  Desktop phone({"org.sigxcpu.Feedback"});
  auto client = StartClient();
  client->Get<Vibration>().Vibrate(100, VibrationStyle::Success);
  EXPECT_EQ(WaitForCalls(phone, 0.5), "Vibrate('client', [(0.5, 30), (0.0, 20), (1.0, 50)])\n");
  client->Get<Vibration>().VibrateBriefly(VibrationStyle::Heavy);
  EXPECT_EQ(WaitForCalls(phone, 0.5), "Vibrate('client', [(1.0, 20)])\n");
}

TEST_F(DesktopTest, OlderPhonesFallBackToTheButtonVibration) {
  Desktop phone({"org.sigxcpu.Feedback"}, "Vibrate");
  auto client = StartClient();
  client->Get<Vibration>().Vibrate(100, VibrationStyle::Heavy);
  EXPECT_EQ(WaitForCalls(phone, 0.5), "TriggerFeedback('client', 'button-pressed', {'profile': <'quiet'>}, -1)\n");
}

/// Without the reset, the input method would write the same text again with the next letter.
TEST_F(DesktopTest, EndingACompositionResetsTheInputMethod) {
  if (!std::getenv("DISPLAY")) {
    GTEST_SKIP() << "no display";
  }
  setenv("SDL_IM_MODULE", "fcitx", 1);
  Desktop desktop({"org.freedesktop.portal.Fcitx"}, "", {{"CreateInputContext", "(objectpath '/field', [byte 1])"}});
  auto window = Screen::OpenWindow("Test", 200, 100);
  window->SetTextInput(TextInput());
  WaitForCalls(desktop, 0.5);
  window->EndComposition();
  EXPECT_TRUE(WaitForCalls(desktop, 0.5).starts_with("Reset()"));
}

}  // namespace

}  // namespace device
