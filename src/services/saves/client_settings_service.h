#pragma once

#include <functional>
#include <map>

#include "client.h"
#include "engine/core/scope.h"

namespace client {

class DominoPlayerStorageService;
class GameplayEvents;
class IPlayerStorageService;
class LocalizationService;
class PlayerServerMethods;
class QuarnPlayerStorageService;
class SoundsAndVibrations;

/// Syncs groups of settings between the player's devices. The groups are declared in data/client_settings.h, and
/// client_settings_service.cpp maps them to the settings in the player's save.
class ClientSettingsService : public Service {
 public:
  ClientSettingsService();

  void OnStart() override;

  /// Loads these groups of settings from the server, with retries, and applies them. If a group has local changes that
  /// the server hasn't saved yet, sends it to the server instead.
  Task<> LoadAndApplySettings(std::vector<std::string> keys, CancellationToken token = {});

  /// Returns the key of the group that contains the settings for the current game.
  virtual std::string GameKey() const = 0;

  /// Must be called when the player changes a setting in this group. Prevents LoadAndApplySettings from overwriting the
  /// change before the server has saved it, even after a restart.
  void MarkUnsaved(const std::string& key);

  /// Sends the current settings of a group to the server. Returns true if the server has saved them.
  Task<bool> Save(std::string key);
  template <class Settings>
  Task<bool> SaveSettings() {
    return Save(Settings().Key);
  }

 protected:
  struct Group {
    std::string nameInLog;
    std::function<std::string()> write;
    std::function<std::string(const std::string& json)> apply;  // returns an error or an empty string
  };

  /// Adds a group of settings. `read` returns its current settings, and `apply` applies settings from the server.
  template <class Settings, class Read, class Apply>
  void AddGroup(const std::string& nameInLog, Read read, Apply apply);

  /// Adds a group whose settings are all stored in the player's save.
  template <class Settings, class Storage, class... Mappings>
  void AddMappedGroup(const std::string& nameInLog, Storage& storage, Mappings... mappings);

 private:
  void ApplySettings(const std::string& key, const std::string& json);
  void StoreUnsavedSettings(const std::string& key, const std::string& json);
  Task<bool> Send(std::string nameInLog, std::string key, std::string json);

  std::map<std::string, Group> _groups;
  std::map<std::string, int> _changeCounts;  // by key, to detect changes while settings are loading
  Inject<GameplayEvents> _events;
  Inject<IPlayerStorageService> _playerStorage;
  Inject<PlayerServerMethods> _server;
  Inject<SoundsAndVibrations> _sounds;
  Inject<LocalizationService> _localization;
};

class QuarnClientSettingsService : public ClientSettingsService {
 public:
  QuarnClientSettingsService();

  std::string GameKey() const override;

 private:
  Inject<QuarnPlayerStorageService> _storage;
};

class DominoClientSettingsService : public ClientSettingsService {
 public:
  DominoClientSettingsService();

  std::string GameKey() const override;

  Task<bool> SaveTutorialProgress();

 private:
  Inject<DominoPlayerStorageService> _storage;
};

}  // namespace client
