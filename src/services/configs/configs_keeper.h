#pragma once

#include "client.h"
#include "data/configs.h"
#include "data/games.h"
#include "engine/core/scope.h"
#include "services/saves/room_settings.h"

namespace client {

class ConfigsServerMethods;
class LocalizationService;
class TarselDeviceInfo;

/// Loads and caches the configuration from the server. The getter for each part returns null until that part has been
/// loaded.
class ConfigsKeeper : public Service {
 public:
  const data::AppConfig* AppConfig() const { return Get(_appConfig); }
  const data::ProfileConfig* ProfileConfig() const { return Get(_profileConfig); }
  const data::FeaturesConfig* FeaturesConfig() const { return Get(_featuresConfig); }
  const data::LocalNotificationsConfig* LocalNotificationsConfig() const { return Get(_localNotificationsConfig); }
  virtual const data::LobbyConfig* LobbyConfig() const = 0;

  // These methods load one part of the configuration, unless it is already cached. They return false if loading fails.
  Task<bool> LoadAppConfig(CancellationToken token = {});
  Task<bool> LoadProfileConfig(CancellationToken token = {});
  Task<bool> LoadFeaturesConfig(CancellationToken token = {});
  Task<bool> LoadLocalNotificationsConfig(CancellationToken token = {});

  /// Loads the lobby configuration even if it is cached. Returns false if loading fails.
  virtual Task<bool> UpdateLobbyConfig() = 0;

  /// Raised when the lobby configuration has loaded for the first time, and when a reload has changed it. A reload
  /// without changes raises no event, so that players are not disturbed while they choose a table.
  Event<> LobbyConfigLoaded;

  /// Returns the links to the legal documents in the player's language, or else in `fallbackLanguage`. If that is
  /// empty, uses the first available language. Returns null if no documents are found.
  const data::LegalDocumentsConfig* GetLegalDocumentsConfig(std::string_view fallbackLanguage = "") const;

 protected:
  template <class T>
  static const T* Get(const std::optional<T>& value) {
    return value ? &*value : nullptr;
  }

  Inject<ConfigsServerMethods> _server;

 private:
  Inject<LocalizationService> _localization;
  std::optional<data::AppConfig> _appConfig;
  std::optional<data::ProfileConfig> _profileConfig;
  std::optional<data::FeaturesConfig> _featuresConfig;
  std::optional<data::LocalNotificationsConfig> _localNotificationsConfig;
};

/// The ConfigsKeeper for a certain game. Also caches the lobby configuration, whose type depends on the game.
template <class Game>
class ConfigsKeeperOf : public ConfigsKeeper {
 public:
  using SpecificConfig = typename Game::LobbyConfig;

  const data::LobbyConfig* LobbyConfig() const override { return Get(_lobbyConfig); }
  const SpecificConfig* SpecificLobbyConfig() const { return Get(_lobbyConfig); }

  /// The first time, also initializes the player's room settings.
  Task<bool> UpdateLobbyConfig() override;

 private:
  Inject<PlayerStorageOf<Game>> _playerStorage;
  Inject<TarselDeviceInfo> _deviceInfo;
  std::optional<SpecificConfig> _lobbyConfig;
};

using QuarnConfigsKeeper = ConfigsKeeperOf<data::QuarnGame>;
using DominoConfigsKeeper = ConfigsKeeperOf<data::DominoGame>;

}  // namespace client
