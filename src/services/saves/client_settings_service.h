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

/// Lets some of the player's choices follow the player to other devices, in groups: the records of
/// data/client_settings.h. Which choice is where, say the lists in client_settings_service.cpp.
class ClientSettingsService : public Service {
 public:
  ClientSettingsService();

  void OnStart() override;

  /// Uses what the server keeps under these keys, and asks until it has said that. Where it has not taken what the
  /// player chose last, it gets that again.
  Task<> LoadAndApplySettings(std::vector<std::string> keys, CancellationToken token = {});

  /// The group of what belongs to the game.
  virtual std::string GameKey() const = 0;

  /// Is told when the player has chosen something of a group. Nothing older is laid over it then, also after a new
  /// start, until the server has taken it.
  void Keep(const std::string& key);

  /// Sends what the player has chosen of a group. Tells whether the server has taken it.
  Task<bool> Save(std::string key);
  template <class Settings>
  Task<bool> SaveSettings() {
    return Save(Settings().Key);
  }

 protected:
  struct Group {
    std::string name;  // for the log
    std::function<std::string()> write;
    std::function<std::string(const std::string& json)> apply;  // tells what is wrong
  };

  /// `read` gives what the player has chosen, `apply` takes what the server has kept.
  template <class Settings, class Read, class Apply>
  void Add(const std::string& name, Read read, Apply apply);

  /// For a group whose members are all in the player's save.
  template <class Settings, class Storage, class... Choices>
  void AddChoices(const std::string& name, Storage& storage, Choices... choices);

 private:
  void Keep(const std::string& key, const std::string& json);
  Task<bool> Send(std::string name, std::string key, std::string json);

  std::map<std::string, Group> _groups;
  std::map<std::string, int> _choices;  // how often the player has chosen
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

  /// Sends what the player has learned so far.
  Task<bool> SaveTutorialProgress();

 private:
  Inject<DominoPlayerStorageService> _storage;
};

}  // namespace client
