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

/// Keeps what the server sets for all clients. Each part is null until it has been loaded, and then stays.
class ConfigsKeeper : public Service {
 public:
  const data::AppConfig* AppConfig() const { return Get(_appConfig); }
  const data::ProfileConfig* ProfileConfig() const { return Get(_profileConfig); }
  const data::FeaturesConfig* FeaturesConfig() const { return Get(_featuresConfig); }
  const data::LocalNotificationsConfig* LocalNotificationsConfig() const { return Get(_localNotificationsConfig); }
  virtual const data::LobbyConfig* LobbyConfig() const = 0;

  // These tell whether it is there, and ask the server only if it was not.
  Task<bool> LoadAppConfig(CancellationToken token = {});
  Task<bool> LoadProfileConfig(CancellationToken token = {});
  Task<bool> LoadFeaturesConfig(CancellationToken token = {});
  Task<bool> LoadLocalNotificationsConfig(CancellationToken token = {});
  virtual Task<bool> LoadLobbyConfig(CancellationToken token = {}) = 0;

  /// Takes the lobby's configuration anew.
  virtual Task<> UpdateLobbyConfig() = 0;

  /// There is another one than before. As long as it is the same, nobody is disturbed who chooses his table.
  Event<> LobbyConfigLoaded;

  /// In the language of the player if there are such, else in the other one or, where none is given, the first. Null if
  /// there are none.
  const data::LegalDocumentsConfig* GetLegalDocumentsConfig(std::string_view otherLanguage = "") const;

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

/// Keeps also the configuration of the lobby, which is different in each game.
template <class Game>
class ConfigsKeeperOf : public ConfigsKeeper {
 public:
  using SpecificConfig = typename Game::LobbyConfig;

  const data::LobbyConfig* LobbyConfig() const override { return Get(_lobbyConfig); }
  const SpecificConfig* SpecificLobbyConfig() const { return Get(_lobbyConfig); }

  Task<bool> LoadLobbyConfig(CancellationToken token = {}) override;
  Task<> UpdateLobbyConfig() override { return AskForLobbyConfig({}); }

 private:
  /// The first one also chooses how a new player begins.
  Task<> AskForLobbyConfig(CancellationToken token);

  Inject<PlayerStorageOf<Game>> _storage;
  Inject<TarselDeviceInfo> _deviceInfo;
  std::optional<SpecificConfig> _lobbyConfig;
};

using QuarnConfigsKeeper = ConfigsKeeperOf<data::QuarnGame>;
using DominoConfigsKeeper = ConfigsKeeperOf<data::DominoGame>;

}  // namespace client
