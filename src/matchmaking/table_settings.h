#pragma once

#include "engine/core/scope.h"
#include "services/configs/configs_keeper.h"
#include "services/saves/room_settings.h"
#include "table_setting.h"

namespace client {

class AnalService;
class DominoClientSettingsService;
class PlayerProfileService;

/// The bet and the rules that the player has chosen for the next table. Stored with the player's saved data as
/// RoomSettings.
class TableSettings : public Service {
 public:
  Event<> Changed;  // also raised when the lobby's configuration changes

  /// Returns null until the lobby configuration has loaded.
  virtual const data::LobbyConfig* Config() const = 0;
  virtual int Bet() const = 0;
  virtual void SetBet(int bet) = 0;
  virtual std::vector<TableSetting> All() const = 0;
  virtual void Choose(std::size_t settingIndex, int valueIndex) = 0;

  /// Returns true if the player still needs the hint that shows new Domino players how to start a game. They no longer
  /// need it once they have joined a table.
  virtual bool NeedsPlayHint() const = 0;
  virtual void DismissPlayHint() = 0;
};

template <class Game>
class TableSettingsOf : public TableSettings {
 public:
  using RoomSettings = data::RoomSettingsOf<Game>;

  void OnStart() override;

  const data::LobbyConfig* Config() const override { return _configsKeeper->LobbyConfig(); }
  int Bet() const override { return Settings().Bet; }
  void SetBet(int bet) override;
  std::vector<TableSetting> All() const override;
  void Choose(std::size_t settingIndex, int valueIndex) override;
  bool NeedsPlayHint() const override;
  void DismissPlayHint() override;

  /// Returns the default settings until the lobby configuration has loaded for the first time.
  RoomSettings Settings() const;

 private:
  void OnLobbyConfigLoaded();
  void AdjustAndSave(RoomSettings settings);

  Inject<ConfigsKeeperOf<Game>> _configsKeeper;
  Inject<PlayerStorageOf<Game>> _playerStorage;
  Inject<PlayerProfileService> _playerProfileService;
  Inject<AnalService> _analytics;
  InjectOptional<DominoClientSettingsService> _dominoSettings;
};

}  // namespace client
