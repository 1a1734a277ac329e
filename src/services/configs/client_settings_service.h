#pragma once

#include <functional>
#include <map>

#include "client.h"
#include "data/client_settings.h"
#include "engine/core/scope.h"

namespace client {

class DominoPlayerStorageService;
class IPlayerStorageService;
class LocalizationService;
class PlayerServerMethods;
class QuarnPlayerStorageService;
class SoundsAndVibrations;

/// Lets some of the player's choices follow the player to other devices, in groups: the records of
/// data/client_settings.h.
class ClientSettingsService : public Service {
 public:
  ClientSettingsService();

  /// Uses what the server keeps under these keys. Where it has not taken what the player chose last, it gets that
  /// again.
  Task<> LoadAndApplySettings(std::vector<std::string> keys, CancellationToken token = {});

  /// Sends what the save says of the game now, as SaveSettings does.
  virtual Task<bool> SaveGameSettings() = 0;

  /// Tells whether the server has taken them.
  template <class Settings>
  Task<bool> SaveSettings(Settings settings) {
    std::string_view name = NameOf<Settings>();
    return Save(std::string(name.substr(name.rfind(':') + 1)), settings.Key, json::ToText(settings, Stored));
  }

 protected:
  static constexpr json::Rule Stored{.enumerations = json::Enumerations::Names};

  /// Says what becomes of a group that the server has kept.
  template <class Settings>
  void On(std::function<void(const Settings& settings)> apply) {
    _applicators[Settings().Key] = [apply = std::move(apply)](const std::string& json) {
      auto settings = json::FromText<std::optional<Settings>>(json, Stored);
      if (settings && *settings) {
        apply(**settings);
      }
      return settings.error;
    };
  }

  /// `name` is for the log.
  Task<bool> Save(std::string name, std::string key, std::string json);

 private:
  std::map<std::string, std::function<std::string(const std::string& json)>> _applicators;  // tell what is wrong
  Inject<IPlayerStorageService> _playerStorage;
  Inject<PlayerServerMethods> _serverMethods;
  Inject<SoundsAndVibrations> _sounds;
  Inject<LocalizationService> _localization;
};

class QuarnClientSettingsService : public ClientSettingsService {
 public:
  QuarnClientSettingsService();

  Task<bool> SaveGameSettings() override;

 private:
  Inject<QuarnPlayerStorageService> _storage;
};

class DominoClientSettingsService : public ClientSettingsService {
 public:
  DominoClientSettingsService();

  Task<bool> SaveGameSettings() override;

  /// Sends what the player has learned so far.
  Task<bool> SaveTutorialProgress();

 private:
  Inject<DominoPlayerStorageService> _storage;
};

}  // namespace client
