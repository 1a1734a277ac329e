/*
 * Fetches each part of the configuration from the server and keeps it in an optional member, which
 * stays empty after a failure so that the next call tries again. The lobby part differs: it is
 * fetched on every call, and a new version replaces the old one and raises an event.
 */
#include "configs_keeper.h"

#include <algorithm>

#include "net/rest/methods/configs_server_methods.h"
#include "runtime/tarsel_device_info.h"
#include "services/saves/player_storage_service.h"
#include "services/texts/localization_service.h"

namespace client {

Task<bool> ConfigsKeeper::LoadAppConfig(CancellationToken token) {
  if (!_appConfig) {
    _appConfig = co_await _server->GetAppConfig(token);
    // The language list is handed over only when the config has just arrived, not on calls
    // answered from the cache.
    if (_appConfig) {
      _localization->UpdateAvailableLanguages(_appConfig->Languages);
    }
  }
  co_return _appConfig.has_value();
}

Task<bool> ConfigsKeeper::LoadProfileConfig(CancellationToken token) {
  if (!_profileConfig) {
    _profileConfig = co_await _server->GetProfileConfig(token);
  }
  co_return _profileConfig.has_value();
}

Task<bool> ConfigsKeeper::LoadFeaturesConfig(CancellationToken token) {
  if (!_featuresConfig) {
    _featuresConfig = co_await _server->GetFeaturesConfig(token);
  }
  LogInfo(json::ToText(_featuresConfig, {.enumFormat = json::EnumFormat::Names, .isIndented = true}));
  co_return _featuresConfig.has_value();
}

Task<bool> ConfigsKeeper::LoadLocalNotificationsConfig(CancellationToken token) {
  if (!_localNotificationsConfig) {
    _localNotificationsConfig = co_await _server->GetLocalNotificationsConfig(token);
  }
  co_return _localNotificationsConfig.has_value();
}

// The returned pointer leads into the cached app config, which the keeper owns.
const data::LegalDocumentsConfig* ConfigsKeeper::GetLegalDocumentsConfig(std::string_view fallbackLanguage) const {
  if (!_appConfig) {
    return nullptr;
  }
  const auto& documents = _appConfig->LegalDocuments;
  auto findLanguage = [&](std::string_view language) {
    return std::ranges::find_if(documents, [&](const auto& entry) { return entry.first == language; });
  };
  const std::string& playerLanguage = _localization->GetCurrentLanguageCode();
  auto found = findLanguage(playerLanguage);
  if (found == documents.end()) {
    LogWarning("Legal documents config for language {0} is not found", playerLanguage);
    // With documents for "en" and "de" and a player who uses "fr", the fallback "de" finds "de",
    // and an empty fallback takes whichever entry comes first. A fallback that is itself missing
    // gives null, not the first entry.
    found = fallbackLanguage.empty() ? documents.begin() : findLanguage(fallbackLanguage);
  }
  if (found == documents.end()) {
    LogError("Legal documents config is not found");
    return nullptr;
  }
  return &found->second;
}

template <class Game>
Task<bool> ConfigsKeeperOf<Game>::UpdateLobbyConfig() {
  auto config = co_await _server->GetLobbyConfig<Game>(_deviceInfo->RegionCode());
  // After a failure, the previous lobby config stays in use and no event is raised.
  if (!config) {
    co_return false;
  }
  bool isFirstLoad = !_lobbyConfig;
  // Compares the two configs by their JSON text, so a difference counts only if it is visible
  // there.
  if (!isFirstLoad && json::ToText(*config, json::Plain) == json::ToText(*_lobbyConfig, json::Plain)) {
    co_return true;  // nothing has changed
  }
  // The order matters: `isFirstLoad` is worked out before this assignment, and the event comes
  // last, so that its handlers see the new config and the initialized room settings.
  _lobbyConfig = std::move(config);
  if (isFirstLoad) {
    GetRoomSettings(*_lobbyConfig, *_playerStorage);  // saves the default settings if the player has none yet
  }
  LobbyConfigLoaded.Raise();
  co_return true;
}

// The template's body is in this source file, so each game needs an instantiation here, or its
// users won't link.
template class ConfigsKeeperOf<data::QuarnGame>;
template class ConfigsKeeperOf<data::DominoGame>;

}  // namespace client
