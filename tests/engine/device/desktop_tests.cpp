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
  static constexpr const char* NoSecret = "(@ao [], @ao [])";
  static constexpr const char* UnlockedSecret = "([objectpath '/keyring/1'], @ao [])";
  static constexpr const char* LockedSecret = "(@ao [], [objectpath '/keyring/1'])";

  /// The word "secret", encrypted with the key that every client derives if the public key of the keyring is 1.
  static constexpr const char* EncryptedSecret =
      "((objectpath '/session', [byte 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0], "
      "[byte 11, 186, 49, 115, 76, 237, 251, 237, 163, 74, 68, 164, 91, 240, 250, 70], 'text/plain'),)";

  /// `secret` is the device id in the keyring.
  void SetKeyring(const char* secret, bool isLocked = false) {
    desktop.SetResponse("SearchItems", secret);
    desktop.SetResponse("GetAll", isLocked ? "({'Locked': <true>, 'Attributes': <{'key': 'deviceId'}>},)"
                                           : "({'Locked': <false>, 'Attributes': <{'key': 'deviceId'}>},)");
    desktop.SetResponse("GetSecret", isLocked ? nullptr : EncryptedSecret);
  }

  /// Starts the client again, but doesn't open the store.
  ProtectedStore& Launch() {
    client.reset();
    client = core::Scope::Create("client", [this](core::Scope& client) {
      client.Singleton<ProtectedStore>(folder / "quarn", folder / "domino");
    });
    return client->Get<ProtectedStore>();
  }

  /// Starts the client again. Returns null if the player must decide whether to use the keyring.
  ProtectedStore* Start(std::optional<bool> useKeyring = {}) {
    ProtectedStore& store = Launch();
    core::Task<bool> opening = store.Open(useKeyring);
    RunUntil([&] { return opening.IsDone(); });
    return opening.Result() ? &store : nullptr;
  }

  /// Ends the client and returns all calls that the desktop has received.
  std::string End() {
    client.reset();
    return desktop.Take();
  }

  void RunUntil(const std::function<bool()>& isDone) {
    for (; !isDone(); loop.Step(0.1)) {
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
  }

  const std::filesystem::path file = folder / "quarn/secrets.json";
  core::Scope::Holder client;

  /// Never destroyed, because that would wait for the connection that libsecret keeps open.
  Desktop& desktop =
      *new Desktop({"org.freedesktop.secrets"}, {{"OpenSession", "(<[byte 1]>, objectpath '/session')"},
                                                 {"ReadAlias", "(objectpath '/keyring',)"},
                                                 {"CreateItem", "(objectpath '/keyring/1', objectpath '/')"},
                                                 {"Delete", "(objectpath '/',)"},
                                                 {"Unlock", "(@ao [], objectpath '/')"}});
};

TEST_F(KeyringTest, IsNotUnlockedForNewPlayers) {
  SetKeyring(NoSecret, true);
  Start()->Set("deviceId", "secret");
  std::string calls = End();
  EXPECT_EQ(calls.find("Unlock(['"), std::string::npos) << calls;
  EXPECT_TRUE(std::filesystem::exists(folder / "quarn/keyring-name"))
      << "the player needs a new name, or an unlocked keyring may find the secrets of an earlier player";
  SetKeyring(NoSecret);
  Start()->Set("token", "new");
  End();
  EXPECT_EQ(core::ReadFile(file), R"({"deviceId":"secret","token":"new"})");
}

/// Otherwise, the player would get a new account instead of the one in the keyring.
TEST_F(KeyringTest, IsIgnoredOnlyIfThePlayerWantsTo) {
  for (bool isLocked : {true, false}) {  // if it isn't locked, it fails
    SetKeyring(isLocked ? LockedSecret : UnlockedSecret, true);
    EXPECT_FALSE(Start());
    Start(/*useKeyring=*/false)->Set("deviceId", "new");
    std::string calls = End();
    EXPECT_EQ(calls.find("Unlock(['") != std::string::npos, isLocked) << calls;
    EXPECT_EQ(calls.find("CreateItem"), std::string::npos) << calls;
  }
  SetKeyring(LockedSecret, true);
  EXPECT_FALSE(Start());
  std::string calls = End();
  EXPECT_EQ(calls.find("Unlock(['"), std::string::npos) << "a password is no answer to which account to use: " << calls;
  SetKeyring(UnlockedSecret);
  EXPECT_FALSE(Start()) << "the account must not change by itself";
  EXPECT_EQ(Start(/*useKeyring=*/false)->Get("deviceId"), "new");
  Start(/*useKeyring=*/true)->Set("token", "new");
  EXPECT_EQ(client->Get<ProtectedStore>().Get("deviceId"), "secret");
  EXPECT_NE(End().find("CreateItem"), std::string::npos);
  EXPECT_EQ(Start()->Get("deviceId"), "secret") << "the player has chosen this account";
}

/// The file still has the other account, which must not come back by itself.
TEST_F(KeyringTest, IsNeededOnceThePlayerHasReturnedToIt) {
  const std::pair<const char*, std::function<void()>> returns[] = {
      {R"({"deviceId":"other"})", [&] { Start(); }},  // by an older client, which didn't ask
      {R"({"deviceId":"other","isInKeyring":"no"})", [&] { Start(/*useKeyring=*/true); }},
  };
  for (const auto& [secrets, returnToKeyring] : returns) {
    End();
    core::WriteFile(file, secrets);
    SetKeyring(UnlockedSecret);
    returnToKeyring();
    EXPECT_EQ(client->Get<ProtectedStore>().Get("deviceId"), "secret");
    SetKeyring(UnlockedSecret);
    ProtectedStore* store = Start();
    ASSERT_TRUE(store) << "the player has already decided";
    EXPECT_EQ(store->Get("deviceId"), "secret");
    desktop.SetResponse("SearchItems", nullptr);
    EXPECT_FALSE(Start()) << "the account must not change because the keyring fails";
    EXPECT_EQ(Start(/*useKeyring=*/false)->Get("deviceId"), "other");
  }
  SetKeyring(UnlockedSecret);
  Start(/*useKeyring=*/true);
  SetKeyring(NoSecret);  // the user has replaced the keyring, for example because they forgot its password
  Start()->Set("token", "new");
  SetKeyring(NoSecret, true);
  EXPECT_TRUE(Start()) << "only the file has an account";
}

TEST_F(KeyringTest, MustOpenIfItHasTheAccountOfEitherGame) {
  const std::string bus = std::getenv("DBUS_SESSION_BUS_ADDRESS");
  const std::pair<const char*, std::function<void()>> problems[] = {
      {"fails", [&] { desktop.SetResponse("SearchItems", nullptr); }},
      {"is locked, and hides what it has", [&] { SetKeyring(NoSecret, true); }},
      {"is missing", [] { unsetenv("DBUS_SESSION_BUS_ADDRESS"); }},
  };
  for (const auto& [problem, cause] : problems) {
    SetKeyring(NoSecret);
    cause();
    for (const char* game : {"domino", "quarn"}) {
      std::filesystem::remove_all(folder / "domino");
      std::filesystem::remove_all(folder / "quarn");
      EXPECT_TRUE(Start()) << problem;
      core::WriteFile(folder / game / "save.json", "{}");
      EXPECT_TRUE(Start()) << "the first start ended early, and " << game << "'s keyring " << problem;
      std::filesystem::remove(folder / game / "secrets.json");
      EXPECT_FALSE(Start()) << game << "'s keyring " << problem;
    }
  }
  setenv("DBUS_SESSION_BUS_ADDRESS", bus.c_str(), 1);
}

TEST_F(KeyringTest, AChoiceInOneGameDoesNotChangeTheAccountOfTheOther) {
  const std::string secrets = R"({"deviceId":"other","isInKeyring":"no"})";
  core::WriteFile(folder / "domino/secrets.json", secrets);
  SetKeyring(UnlockedSecret);
  desktop.SetResponse("GetAll", "({'Locked': <false>, 'Attributes': <{'key': 'token'}>},)");  // and no device id
  EXPECT_TRUE(Start(/*useKeyring=*/true));
  EXPECT_EQ(core::ReadFile(folder / "domino/secrets.json"), secrets);
}

/// It may have an account that can still be rescued.
TEST_F(KeyringTest, AnUnreadableFileIsKept) {
  core::WriteFile(file / "account", "old");  // a folder can't be read as a file, even by root
  SetKeyring(NoSecret, true);
  Start()->Set("deviceId", "new");
  EXPECT_EQ(Start()->Get("deviceId"), "new");
  EXPECT_EQ(core::ReadFile(folder / "quarn/secrets.json.broken/account"), "old");
}

TEST_F(KeyringTest, ADamagedFileIsKept) {
  core::WriteFile(file, R"({"deviceId":"old)");
  SetKeyring(NoSecret, true);
  Start()->Set("deviceId", "new");
  EXPECT_EQ(Start()->Get("deviceId"), "new");
  EXPECT_EQ(core::ReadFile(folder / "quarn/secrets.json.broken"), R"({"deviceId":"old)");
}

TEST_F(KeyringTest, IsReplacedByTheFileOnlyIfItCannotStore) {
  SetKeyring(NoSecret);
  Start()->Set("deviceId", "secret");
  std::string calls = End();
  EXPECT_NE(calls.find("CreateItem"), std::string::npos) << calls;
  EXPECT_FALSE(std::filesystem::exists(file));
  desktop.SetResponse("CreateItem", nullptr);
  Start()->Set("deviceId", "secret");
  EXPECT_EQ(Start()->Get("deviceId"), "secret");
}

/// Some keyrings are locked together with the screen. Writing would then wait until the player unlocks them, and
/// deleting would have no effect, so that a player who has logged out would be signed in again.
TEST_F(KeyringTest, WaitsUntilItIsUnlockedAgain) {
  SetKeyring(UnlockedSecret);
  ProtectedStore& store = *Start();
  for (const auto& [value, expectedCall] : {std::pair("new", "CreateItem"), {"", "Delete"}}) {
    SetKeyring(LockedSecret, true);
    store.Set("deviceId", value);
    EXPECT_THROW(store.Save(), std::runtime_error);
    std::string calls = desktop.Take();
    EXPECT_EQ(calls.find(expectedCall), std::string::npos) << calls;
    SetKeyring(UnlockedSecret);
    RunUntil([&] { return !store.HasUnsavedChanges(); });
    EXPECT_NE(desktop.Take().find(expectedCall), std::string::npos);
  }
}

/// The client opens the store again if it is reset, even while the keyring still waits for its password.
TEST_F(KeyringTest, IsReadOnlyOnce) {
  SetKeyring(UnlockedSecret);
  ProtectedStore& store = Launch();
  auto opening = core::WhenAll(store.Open(), store.Open());
  RunUntil([&] { return opening.IsDone(); });
  EXPECT_EQ(opening.Result(), std::tuple(true, true));
  std::string calls = End();
  EXPECT_EQ(calls.find("SearchItems"), calls.rfind("SearchItems")) << calls;
}

TEST_F(KeyringTest, StoresSecretsAfterItsServiceHasRestarted) {
  SetKeyring(UnlockedSecret);
  ProtectedStore& store = *Start();
  desktop.RestartServices();
  store.Set("token", "new");
  store.Save();
  EXPECT_NE(desktop.Take().find("CreateItem"), std::string::npos);
}

/// Each call would time out after 25 s.
TEST_F(KeyringTest, DelaysTheClientOnlyBrieflyWhenItHangs) {
  auto measureSeconds = [start = std::chrono::steady_clock::now()]() mutable {
    auto end = std::chrono::steady_clock::now();
    return std::chrono::duration<double>(end - std::exchange(start, end)).count();
  };
  SetKeyring(NoSecret);
  ProtectedStore& store = *Start();
  auto hang = desktop.Hang();
  measureSeconds();
  store.Set("deviceId", "secret");
  for (int i = 0; i < 10; ++i) {
    loop.Step(0.1);
  }
  EXPECT_LT(measureSeconds(), 1);
  client.reset();
  EXPECT_LT(measureSeconds(), 5);
  EXPECT_EQ(Start()->Get("deviceId"), "secret") << "a guest would lose their account";
  EXPECT_LT(measureSeconds(), 5);
}

TEST_F(KeyringTest, StopsAskingForItsPasswordWhenTheClientEnds) {
  SetKeyring(LockedSecret, true);
  desktop.SetResponse("Unlock", "(@ao [], objectpath '/prompt')");
  core::Task<bool> opening = Launch().Open();
  std::string calls;
  RunUntil([&] { return (calls += desktop.Take()).find("Prompt(") != std::string::npos; });
  client.reset();
  RunUntil([&] { return desktop.Take().find("Dismiss") != std::string::npos; });
}

/// With a shared entry, a client would find the token of another or a deleted folder, and sign out that player.
TEST_F(KeyringTest, SeparatesPlayersByDataFolder) {
  SetKeyring(NoSecret);
  auto getSearchCall = [&] {
    Start();
    std::string calls = End();
    return calls.substr(calls.find("SearchItems"));
  };
  std::filesystem::path path = folder / "quarn";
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
  Desktop phone({"org.sigxcpu.Feedback"}, {{"Vibrate", nullptr}});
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
  Desktop desktop({"org.freedesktop.portal.Fcitx"}, {{"CreateInputContext", "(objectpath '/field', [byte 1])"}});
  auto window = Screen::OpenWindow("Test", 200, 100);
  window->SetTextInput(TextInput());
  WaitForCalls(desktop, 0.5);
  window->EndComposition();
  EXPECT_TRUE(WaitForCalls(desktop, 0.5).starts_with("Reset()"));
}

}  // namespace

}  // namespace device
