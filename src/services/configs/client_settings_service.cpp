/*
 * Keeps groups of settings in step between the local save and the server. The constructors
 * register, under each group's key, a function that puts received settings into effect, and
 * LoadAndApplySettings feeds it the JSON from the server. In the other direction, SaveGameSettings
 * and SaveTutorialProgress build a group from the save and pass it to Save. The two directions
 * share the UnsavedSettings map: Save leaves a group there until the server accepts it, and the
 * next load sends it again.
 */
#include "client_settings_service.h"

#include "net/rest/methods/player_server_methods.h"
#include "services/saves/player_storage_service.h"
#include "services/sounds/sounds_and_vibrations.h"
#include "services/texts/localization_service.h"

namespace client {

ClientSettingsService::ClientSettingsService() {
  On<data::SoundClientSettings>([this](const auto& settings) {
    _sounds->SetVolume(settings.SoundVolume);
    _playerStorage->Set(&data::PlayerSave::SoundVolume, settings.SoundVolume);
  });
  On<data::RecentCollectionsSettings>([this](const auto& settings) {
    _playerStorage->Set(&data::PlayerSave::RecentSmiles, settings.RecentSmiles);
    _playerStorage->Set(&data::PlayerSave::RecentPhrases, settings.RecentPhrases);
  });
  On<data::AppearanceClientSettings>([this](const auto& settings) { _localization->SetLanguage(settings.Language); });
}

Task<> ClientSettingsService::LoadAndApplySettings(std::vector<std::string> keys, CancellationToken token) {
  // Iterates over a copy, because Save replaces UnsavedSettings in the storage while this loop
  // runs. A pending group is taken out of `keys`, so that an older value from the server can't
  // overwrite the player's newer choice. Pending groups that the caller did not ask for stay
  // pending.
  for (const auto& [key, json] : std::map(_playerStorage->Saved().UnsavedSettings)) {
    if (std::erase(keys, key) > 0) {
      Start(Save(key, key, json));
    }
  }
  auto all = co_await _serverMethods->GetClientSettingsBatch(keys, token);
  if (!all) {
    LogWarning("Failed to load client settings");
    co_return;
  }
  for (const std::string& key : keys) {
    auto kept = all->find(key);
    auto apply = _applicators.find(key);
    // A key is skipped if the server has nothing under it, if its text is empty, or if no
    // constructor has registered it. The local values then stay as they are. A group that can't be
    // read is only logged, so the others still apply.
    if (kept == all->end() || apply == _applicators.end() || kept->second.Data.empty()) {
      continue;
    }
    if (std::string error = apply->second(kept->second.Data); !error.empty()) {
      LogError("The settings {0} can't be read: {1}", key, error);
    }
  }
}

Task<bool> ClientSettingsService::Save(std::string name, std::string key, std::string json) {
  // Recorded before the request, so that the choice is still known if the request fails.
  auto unsaved = _playerStorage->Saved().UnsavedSettings;
  unsaved[key] = json;
  _playerStorage->Set(&data::PlayerSave::UnsavedSettings, unsaved);
  bool isSaved = (co_await _serverMethods->UpdateClientSettings(key, json)).Success();
  if (!isSaved) {
    LogError("Failed to save " + name + " settings");
    co_return false;
  }
  // Reads the map again, because another Save may have changed it during the request. For example,
  // if "A" is sent and then "B" under the same key, the map holds "B" when the reply for "A"
  // arrives, so the entry stays until "B" is accepted.
  unsaved = _playerStorage->Saved().UnsavedSettings;
  if (unsaved[key] == json) {  // else something newer is on its way
    unsaved.erase(key);
    _playerStorage->Set(&data::PlayerSave::UnsavedSettings, unsaved);
  }
  co_return true;
}

QuarnClientSettingsService::QuarnClientSettingsService() {
  On<data::QuarnGameClientSettings>([this](const auto& settings) {
    // The initializers are positional: trump position, hand sorting, sequence sorting.
    // SaveGameSettings maps the same three fields back by name, so a change to one mapping needs
    // the same change in the other.
    _storage->Set(&data::QuarnPlayerSave::PlayerSortSettings,
                  data::PlayerSortSettings{settings.HandTrumpCardsPos, settings.HandSorting, settings.SequenceSorting});
    _storage->Set(&data::PlayerSave::PlayerInputTapSettings, settings.TapSettings);
    _storage->Set(&data::QuarnPlayerSave::ReleaseVisibilityMode, settings.ReleaseCardsVisibilityMode);
  });
}

Task<bool> QuarnClientSettingsService::SaveGameSettings() {
  const data::QuarnPlayerSave& save = _storage->Value();
  // A player who has never chosen a sorting sends the default one.
  auto sorting = save.PlayerSortSettings.value_or(data::PlayerSortSettings());
  data::QuarnGameClientSettings settings{.HandSorting = sorting.GenericSortMode,
                                         .HandTrumpCardsPos = sorting.TrumpSortingMode,
                                         .TapSettings = save.PlayerInputTapSettings,
                                         .SequenceSorting = sorting.SequenceSortMode,
                                         .ReleaseCardsVisibilityMode = save.ReleaseVisibilityMode};
  // The settings become text here and Save takes its arguments by value, so the returned task
  // doesn't depend on these locals.
  return Save("client game", settings.Key, json::ToText(settings, Stored));
}

DominoClientSettingsService::DominoClientSettingsService() {
  On<data::DominoGameClientSettings>([this](const auto& settings) {
    _storage->Set(&data::PlayerSave::PlayerInputTapSettings, settings.TapSettings);
    _storage->Set(&data::DominoPlayerSave::TilesColor, settings.TilesColor);
  });
  On<data::TutorialClientSettings>([this](const auto& settings) {
    _storage->Set(&data::PlayerSave::UsedLobbyPlayButton, settings.UsedLobbyPlayButton);
    _storage->Set(&data::PlayerSave::UsedReadyButton, settings.UsedReadyButton);
    _storage->Set(&data::PlayerSave::MadeFirstTurn, settings.MadeFirstTurn);
  });
}

Task<bool> DominoClientSettingsService::SaveGameSettings() {
  const data::DominoPlayerSave& save = _storage->Value();
  // The save can lack a tile colour, but the group can't, so a missing colour is sent as an empty
  // string.
  data::DominoGameClientSettings settings{.TapSettings = save.PlayerInputTapSettings,
                                          .TilesColor = save.TilesColor.value_or("")};
  return Save("client game", settings.Key, json::ToText(settings, Stored));
}

Task<bool> DominoClientSettingsService::SaveTutorialProgress() {
  const data::DominoPlayerSave& save = _storage->Value();
  data::TutorialClientSettings settings{.UsedLobbyPlayButton = save.UsedLobbyPlayButton,
                                        .UsedReadyButton = save.UsedReadyButton,
                                        .MadeFirstTurn = save.MadeFirstTurn};
  return Save("client tutorial", settings.Key, json::ToText(settings, Stored));
}

}  // namespace client
