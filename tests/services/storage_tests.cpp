/*
 * Runs the player and device storage services against a real temporary folder and checks the JSON
 * files they leave there. Each test opens the services through the fixture, which builds a fresh
 * scope around the same folder, so that opening a second time shows what survives a restart.
 * Changes are made in memory first; a test then runs the loop until nothing is unsaved, or
 * destroys the scope, before it reads the files.
 */
#include "data/configs.h"
#include "engine/core/file.h"
#include "engine/device/folders.h"
#include "engine/device/protected_store.h"
#include "one_thread_test.h"
#include "services/saves/device_storage_service.h"
#include "services/saves/player_storage_service.h"
#include "temporary_folder.h"

namespace client {

namespace {

class StorageTest : public OneThreadTest {
 protected:
  StorageTest() { unsetenv("DBUS_SESSION_BUS_ADDRESS"); }  // so that there is no keyring

  /// Creates the storage again, as if the client had restarted.
  template <class Storage>
  Storage& Open() {
    // The assignment below would destroy the old scope only after the new one exists. Resetting
    // first keeps two sets of services from using the same files at once.
    scope.reset();
    scope = Scope::Create("test", [this](Scope& test) {
      test.Existing(folders);
      test.Singleton<device::ProtectedStore>(folders.data);
      test.Singleton<DeviceStorageService>();
      test.Singleton<Storage>();
    });
    Task<bool> opening = scope->Get<device::ProtectedStore>().Open();
    auto& storage = scope->Get<Storage>();
    // Waits for both: the protected store must be open, and whatever the storage changed while
    // loading must be on disk before a test looks at it.
    RunUntil([&] { return opening.IsDone() && !storage.HasUnsavedChanges(); });
    return storage;
  }

  // A file that cannot be read gives "none", which contains none of the expected parts and shows
  // up clearly in a failure message.
  std::string Read(const char* name) { return ReadFile(folders.data / name).value_or("none"); }

  // Must stay above `folders`, whose initializer uses it.
  TemporaryFolder folder;
  device::Folders folders = device::Folders::CreateIn(folder);
};

TEST_F(StorageTest, NewSavesHaveTheirDefaults) {
  Open<QuarnPlayerStorageService>();
  scope.reset();
  std::string save = Read("save.json");
  for (const char* part :
       {R"("playerSortSettings":{"TrumpSortingMode":1,"GenericSortMode":0,"SequenceSortMode":1})",
        R"("playerInputTapSettings":1)", R"("soundVolume":70)", R"("usedLegacyAccessTokenUserId":"-1")",
        R"("lastRoomSetting":null)", R"("recentSmiles":null)"}) {
    EXPECT_NE(save.find(part), std::string::npos) << part << " is missing in " << save;
  }
  EXPECT_EQ(Read("device.json"),
            R"({"tutorialCompleted":false,"lobbyPlayAdviceShown":true,"gameTableExitTutorialCompleted":true,)"
            R"("fontsVersion":1,"firstLaunch":true})");

  WriteFile(folders.data / "device.json", R"({"fontsVersion":0})");  // written by an older client
  Open<QuarnPlayerStorageService>();
  scope.reset();
  EXPECT_NE(Read("device.json").find(R"("fontsVersion":1)"), std::string::npos);
}

TEST_F(StorageTest, WritesOncePerFrameAndNoSecrets) {
  auto& storage = Open<QuarnPlayerStorageService>();
  IPlayerStorageService& common = storage;
  std::string before = Read("save.json");
  common.SetTokens("secret1", "secret2");
  common.Set(&data::PlayerSave::SoundVolume, 5);
  // The loop does not run between these calls, so all of them fall into one frame: 40 replaces 5
  // before anything is written, and one save is expected.
  common.Set(&data::PlayerSave::SoundVolume, 40);
  common.UpdateBet(500);  // there are no settings yet
  int saveCount = 0;
  {
    // The listener lives only in this block, so that saves made by the reopening below are not
    // counted.
    LogListener log([&](LogLevel, std::string_view line) { saveCount += line.starts_with("Saved storage"); });
    RunUntil([&] { return !storage.HasUnsavedChanges(); });
  }
  EXPECT_EQ(saveCount, 1);
  EXPECT_NE(Read("save.json").find(R"("soundVolume":40)"), std::string::npos);
  // Both tokens contain this word, so one search covers them. The refresh token must still be
  // there after reopening, so it has to be kept outside save.json.
  EXPECT_EQ(Read("save.json").find("secret"), std::string::npos);

  auto& reopened = Open<QuarnPlayerStorageService>();
  EXPECT_EQ(reopened.RefreshToken(), "secret2");
  EXPECT_EQ(reopened.PlayerSave().SoundVolume, 40);
  reopened.Clear();
  scope.reset();
  EXPECT_EQ(Read("save.json"), before);
}

TEST_F(StorageTest, RetriesOnAFullDisk) {
  exceptionCheck.reset();
  auto& storage = Open<QuarnPlayerStorageService>();
  std::filesystem::remove_all(folders.data);
  // With a plain file in place of the folder, no file can be created beneath that path, so saving
  // fails until the file is removed.
  WriteFile(folders.data, "no folder");
  std::atomic<int> errors = 0;
  LogListener listener([&](LogLevel level, std::string_view) { errors += level >= LogLevel::Error; });
  storage.Set(&data::PlayerSave::SoundVolume, 40);
  RunUntil([] { return false; }, 5);
  // However often the save is tried in this time, the failure may be logged only once.
  EXPECT_EQ(errors, 1);
  // The folder itself is not put back, so the next successful save has to create it.
  std::filesystem::remove(folders.data);
  RunUntil([&] { return !storage.HasUnsavedChanges(); });
  EXPECT_NE(Read("save.json").find(R"("soundVolume":40)"), std::string::npos);
}

TEST_F(StorageTest, DominoRemembersTheSettingsOfEachMode) {
  WriteFile(folders.data / "save.json",
            R"({"lastRoomSetting":{"bet":500,"isPrivate":true,"gameSetting":{"seats":4,"teamSize":"Duo"}}})");
  auto& storage = Open<DominoPlayerStorageService>();
  EXPECT_FALSE(storage.SpecificLastRoomSettings()->IsPrivate);
  EXPECT_EQ(storage.PlayerSave().SoundVolume, 0);  // not in the file
  // The file has no settings for this mode, so the seats and team size must come from its last
  // room.
  auto settings = storage.GetModeSpecificSettings(data::DominoGameMode::Goat, {});
  EXPECT_EQ(settings.Seats, 4);
  EXPECT_EQ(settings.TeamSize, data::TeamSize::Duo);
  storage.SetModeSpecificSettings({data::DominoGameMode::Goat, data::TeamSize::Solo, 2});
  EXPECT_EQ(storage.GetModeSpecificSettings(data::DominoGameMode::Goat, {}).Seats, 2);
  EXPECT_EQ(storage.Value().ModeSettings.size(), 1u);
}

}  // namespace

}  // namespace client
