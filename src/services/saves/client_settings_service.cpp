/*
 * Moves groups of settings, as JSON, between the server and the player's save or the services that
 * own them. Constructors add the groups to a map by key, each with one function that writes its
 * current values and one that applies received values. LoadAndApplySettings downloads groups and
 * applies them, while Save writes one group and sends it. Local changes stay in the save as
 * unsaved JSON until the server confirms them, and _changeCounts reveals changes made during a
 * download, so that a slow response doesn't undo a newer choice.
 */
#include "client_settings_service.h"

#include "data/client_settings.h"
#include "net/rest/methods/player_server_methods.h"
#include "player_storage_service.h"
#include "runtime/gameplay_events.h"
#include "services/sounds/sounds_and_vibrations.h"
#include "services/texts/localization_service.h"
#include "util/task_helper.h"

namespace client {

namespace {

// AddGroup uses these options both to write and to read. Enums are stored by name, so renaming an
// enumerator changes the format of settings that are already saved.
constexpr json::Options SettingsOptions{.enumFormat = json::EnumFormat::Names};

/// Connects a member of the player's local save to the corresponding setting in a synced settings group.
template <class Save, class SaveValue, class Settings, class SettingsValue>
struct MemberMapping {
  SaveValue Save::* saveMember;
  SettingsValue Settings::* settingsMember;

  void CopyToSettings(const Save& save, Settings& settings) const {
    if constexpr (std::same_as<SaveValue, SettingsValue>) {
      settings.*settingsMember = save.*saveMember;
    } else {
      // The types differ when the save member is optional. If it is empty, the setting keeps the
      // default that `settings` was constructed with.
      settings.*settingsMember = (save.*saveMember).value_or(settings.*settingsMember);
    }
  }

  void CopyToSave(auto& storage, const Settings& settings) const { storage.Set(saveMember, settings.*settingsMember); }
};

/// Like MemberMapping, but for the card sorting settings, which are nested in one member of the save.
template <class Mode>
struct SortingMapping {
  Mode data::PlayerSortSettings::* saveMember;
  Mode data::QuarnGameClientSettings::* settingsMember;

  void CopyToSettings(const data::QuarnPlayerSave& save, data::QuarnGameClientSettings& settings) const {
    settings.*settingsMember = save.PlayerSortSettings.value_or(data::PlayerSortSettings()).*saveMember;
  }

  void CopyToSave(QuarnPlayerStorageService& storage, const data::QuarnGameClientSettings& settings) const {
    // Reads the whole nested value, changes one mode and stores it back, so that the three sorting
    // mappings can run in turn without undoing each other. This relies on each Set being visible
    // to the next Value call.
    auto sorting = storage.Value().PlayerSortSettings.value_or(data::PlayerSortSettings());
    sorting.*saveMember = settings.*settingsMember;
    storage.Set(&data::QuarnPlayerSave::PlayerSortSettings, sorting);
  }
};

// These overloads give AddMappedGroup the type of save that its mappings expect. They must be
// declared above it, because argument-dependent lookup doesn't search an unnamed namespace.
const data::PlayerSave& GetSave(const IPlayerStorageService& storage) { return storage.PlayerSave(); }
const data::QuarnPlayerSave& GetSave(const QuarnPlayerStorageService& storage) { return storage.Value(); }
const data::DominoPlayerSave& GetSave(const DominoPlayerStorageService& storage) { return storage.Value(); }

}  // namespace

// Wraps the typed functions in ones that take and return text, so that groups with different
// Settings types fit into one map. The key comes from a default-constructed Settings, and a second
// group with the same key would replace the first.
template <class Settings, class Read, class Apply>
void ClientSettingsService::AddGroup(const std::string& nameInLog, Read read, Apply apply) {
  auto writeJson = [read] { return json::ToText(read(), SettingsOptions); };
  auto applyJson = [apply](const std::string& json) {
    auto parsed = json::FromText<std::optional<Settings>>(json, SettingsOptions);
    // Nothing is applied unless the text was parsed and contains settings. The parser's error goes
    // back to ApplySettings, which logs it.
    bool hasSettings = parsed && parsed->has_value();
    if (hasSettings) {
      apply(parsed->value());
    }
    return parsed.error;
  };
  _groups[Settings().Key] = {.nameInLog = nameInLog, .write = writeJson, .apply = applyJson};
}

template <class Settings, class Storage, class... Mappings>
void ClientSettingsService::AddMappedGroup(const std::string& nameInLog, Storage& storage, Mappings... mappings) {
  // The mappings are copied into both lambdas, but the storage is held by reference, so it must
  // live as long as the group. The mappings run in the order in which they were passed.
  auto read = [&storage, mappings...] {
    Settings settings;
    (mappings.CopyToSettings(GetSave(storage), settings), ...);
    return settings;
  };
  auto apply = [&storage, mappings...](const Settings& settings) { (mappings.CopyToSave(storage, settings), ...); };
  AddGroup<Settings>(nameInLog, read, apply);
}

// Adds the groups that both games share; the derived constructors run afterwards and add their
// own. Sound and appearance use AddGroup directly, because applying them must reach another
// service and not just the save.
ClientSettingsService::ClientSettingsService() {
  using Save = data::PlayerSave;
  using Recent = data::RecentCollectionsSettings;
  AddMappedGroup<Recent>("RecentCollectionsSettings", *_playerStorage,
                         MemberMapping{&Save::RecentSmiles, &Recent::RecentSmiles},
                         MemberMapping{&Save::RecentPhrases, &Recent::RecentPhrases});
  AddGroup<data::SoundClientSettings>(
      "SoundClientSettings", [this] { return data::SoundClientSettings{_playerStorage->PlayerSave().SoundVolume}; },
      [this](const data::SoundClientSettings& settings) {
        // The volume goes to both places, because the group's read function takes it from the save
        // and not from _sounds.
        _sounds->SetVolume(settings.SoundVolume);
        _playerStorage->Set(&Save::SoundVolume, settings.SoundVolume);
      });
  AddGroup<data::AppearanceClientSettings>(
      "AppearanceClientSettings",
      [this] { return data::AppearanceClientSettings{_localization->GetCurrentLanguageCode()}; },
      [this](const data::AppearanceClientSettings& settings) { _localization->SetLanguage(settings.Language); });
}

/// Loads the settings groups after sign-in. Recently used emojis and phrases are not included, because they are loaded
/// later, with the player's collections.
void ClientSettingsService::OnStart() {
  _events->SignedIn.Add(this, [this] {
    // The list covers both games. In the Quarn client, for example, the domino and tutorial keys
    // are requested too, but ApplySettings finds no group for them.
    return LoadAndApplySettings({data::QuarnGameClientSettings().Key, data::DominoGameClientSettings().Key,
                                 data::SoundClientSettings().Key, data::AppearanceClientSettings().Key,
                                 data::TutorialClientSettings().Key});
  });
}

Task<> ClientSettingsService::LoadAndApplySettings(std::vector<std::string> keys, CancellationToken token) {
  std::map unsavedSettings = _playerStorage->PlayerSave().UnsavedSettings;  // copied, because Send changes the original
  for (const auto& [key, json] : unsavedSettings) {
    // The number of erased elements shows whether the key was requested, and erasing it also keeps
    // it out of the download. If sound and appearance are requested while sound and tutorial are
    // unsaved, sound is sent, appearance is loaded and tutorial stays unsaved.
    bool isRequested = std::erase(keys, key) > 0;
    if (isRequested) {
      Start(Send(/*nameInLog=*/key, key, json));  // the player's change is newer than the server's settings
    }
  }
  // Copied after the sends above have been started, because Send raises the counts too. Counts are
  // compared instead of unsaved entries, since a change that is made and saved during the download
  // leaves no entry, although the response may be older than it.
  auto previousChangeCounts = _changeCounts;
  auto response = co_await RetryUntilSuccess(
      *this, [this, keys, token] { return _server->GetClientSettingsBatch(keys, token); }, token);
  if (!response.Item) {
    LogWarning("Failed to load client settings");
    co_return;
  }
  for (const std::string& key : keys) {
    // If the count was 2 before the download and is 3 now, the response for this key is dropped. A
    // key that has never changed counts as 0 on both sides.
    bool wasChangedWhileLoading = _changeCounts[key] != previousChangeCounts[key];
    auto setting = response.Item->find(key);
    if (!wasChangedWhileLoading && setting != response.Item->end() && !setting->second.Data.empty()) {
      ApplySettings(key, setting->second.Data);
    }
  }
}

void ClientSettingsService::ApplySettings(const std::string& key, const std::string& json) {
  auto group = _groups.find(key);
  if (group == _groups.end()) {
    return;  // the group belongs to another game
  }
  // An error is only logged, so LoadAndApplySettings goes on to the next group.
  std::string error = group->second.apply(json);
  if (!error.empty()) {
    LogError("Can't read the settings {0}: {1}", key, error);
  }
}

// Captures the values as they are now, so the setting must be changed before this call. A key
// without a group makes `at` throw.
void ClientSettingsService::MarkUnsaved(const std::string& key) { StoreUnsavedSettings(key, _groups.at(key).write()); }

void ClientSettingsService::StoreUnsavedSettings(const std::string& key, const std::string& json) {
  // Goes up even if the JSON is the same as before, so a download notices any change or save that
  // overlaps with it.
  ++_changeCounts[key];
  auto unsavedSettings = _playerStorage->PlayerSave().UnsavedSettings;
  unsavedSettings[key] = json;
  _playerStorage->Set(&data::PlayerSave::UnsavedSettings, unsavedSettings);
}

Task<bool> ClientSettingsService::Save(std::string key) {
  const Group& group = _groups.at(key);
  // The JSON is written before Send starts, so later changes to the settings don't affect what
  // this call sends.
  return Send(group.nameInLog, std::move(key), group.write());
}

// Takes the strings by value, because the coroutine still needs them after co_await, when the
// caller's strings may be gone.
Task<bool> ClientSettingsService::Send(std::string nameInLog, std::string key, std::string json) {
  // Stored before the request, so that a failed request leaves the change in the save and a later
  // LoadAndApplySettings can send it again.
  StoreUnsavedSettings(key, json);
  bool isSaved = (co_await _server->UpdateClientSettings(key, json)).Success();
  if (!isSaved) {
    LogError("Failed to save {0} settings", nameInLog);
    co_return false;
  }
  // Read again after the wait, because entries may have changed meanwhile. If volume 5 was sent
  // and the player has since chosen 7, the entry with 7 must stay.
  auto unsavedSettings = _playerStorage->PlayerSave().UnsavedSettings;
  if (unsavedSettings[key] == json) {  // otherwise, there is a newer value that is still unsaved
    unsavedSettings.erase(key);
    _playerStorage->Set(&data::PlayerSave::UnsavedSettings, unsavedSettings);
  }
  co_return true;
}

// The three sorting modes share one optional member of the save, so they need SortingMapping; the
// other two settings are direct members.
QuarnClientSettingsService::QuarnClientSettingsService() {
  using Save = data::QuarnPlayerSave;
  using Sorting = data::PlayerSortSettings;
  using Group = data::QuarnGameClientSettings;
  AddMappedGroup<Group>(/*nameInLog=*/"client game", *_storage,
                        SortingMapping{&Sorting::GenericSortMode, &Group::HandSorting},
                        SortingMapping{&Sorting::TrumpSortingMode, &Group::HandTrumpCardsPos},
                        SortingMapping{&Sorting::SequenceSortMode, &Group::SequenceSorting},
                        MemberMapping{&Save::PlayerInputTapSettings, &Group::TapSettings},
                        MemberMapping{&Save::ReleaseVisibilityMode, &Group::ReleaseCardsVisibilityMode});
}

std::string QuarnClientSettingsService::GameKey() const { return data::QuarnGameClientSettings().Key; }

// The tutorial flags form their own group, so SaveTutorialProgress can send them without the game
// settings.
DominoClientSettingsService::DominoClientSettingsService() {
  using Save = data::DominoPlayerSave;
  using Group = data::DominoGameClientSettings;
  using Tutorial = data::TutorialClientSettings;
  AddMappedGroup<Group>(/*nameInLog=*/"client game", *_storage,
                        MemberMapping{&Save::PlayerInputTapSettings, &Group::TapSettings},
                        MemberMapping{&Save::TilesColor, &Group::TilesColor});
  AddMappedGroup<Tutorial>(/*nameInLog=*/"client tutorial", *_storage,
                           MemberMapping{&Save::UsedLobbyPlayButton, &Tutorial::UsedLobbyPlayButton},
                           MemberMapping{&Save::UsedReadyButton, &Tutorial::UsedReadyButton},
                           MemberMapping{&Save::MadeFirstTurn, &Tutorial::MadeFirstTurn});
}

std::string DominoClientSettingsService::GameKey() const { return data::DominoGameClientSettings().Key; }

// Sends the whole group, so all three tutorial flags go to the server even if only one has
// changed.
Task<bool> DominoClientSettingsService::SaveTutorialProgress() { return SaveSettings<data::TutorialClientSettings>(); }

}  // namespace client
