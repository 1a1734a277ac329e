#pragma once

#include "engine/core/scope.h"
#include "services/configs/configs_keeper.h"
#include "services/saves/room_settings.h"
#include "table_setting.h"

namespace client {

class AnalService;
class DominoClientSettingsService;
class PlayerProfileService;

/// For how much and by which rules the player wants to play at the next table. Each rule is a TableSetting to choose.
/// All of them are kept in the player's save, as RoomSettings.
class TableSettings : public Service {
 public:
  Event<> Changed;  // also when the lobby offers something else

  /// Null until the lobby's configuration has come.
  virtual const data::LobbyConfig* Config() const = 0;
  virtual int Bet() const = 0;
  virtual void SetBet(int bet) = 0;
  virtual std::vector<TableSetting> All() const = 0;
  virtual void Choose(std::size_t setting, int value) = 0;

  /// Whether the player still has to find out how to play, and that this has happened.
  virtual bool NeedsPlayHint() const = 0;
  virtual void LearnToPlay() = 0;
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
  void Choose(std::size_t setting, int value) override;
  bool NeedsPlayHint() const override;
  void LearnToPlay() override;

  /// Those of a new save while there is no configuration.
  RoomSettings Settings() const;

 private:
  void OnConfig();

  /// Each mode of Domino has the size of table that was last chosen for it.
  void RecallTable(RoomSettings& settings);

  Inject<ConfigsKeeperOf<Game>> _configsKeeper;
  Inject<PlayerStorageOf<Game>> _storage;
  Inject<PlayerProfileService> _playerProfileService;
  Inject<AnalService> _analService;
  InjectIfAny<DominoClientSettingsService> _dominoSettings;
};

}  // namespace client
