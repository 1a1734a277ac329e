#pragma once

#include "engine/ui/controls.h"
#include "players/badge/player_name_component.h"
#include "table_widget_seat.h"
#include "ui/widgets/currency_widgets.h"

namespace client {

class ConfigsKeeper;
class GameSpecificPresetsService;
class IGameRoomActions;
class LocalizationService;
class TableSettings;
class TablesPool;
struct LobbyTable;

/// An open table in the lobby's list. A tap joins the table.
class TableWidget : public Button {
 public:
  TableWidget();

  /// Shows the table that is in this slot of the TablesPool.
  void Show(std::size_t slotIndex);

 private:
  void Refresh();
  void Fill(const LobbyTable& table);
  void ShowPlayers(const LobbyTable& table);
  Task<> Join();

  Inject<TablesPool> _pool;
  Inject<ConfigsKeeper> _configsKeeper;
  Inject<LocalizationService> _localization;
  Inject<TableSettings> _settings;
  Inject<GameSpecificPresetsService> _presets;
  Inject<IGameRoomActions> _roomActions;
  Child<Animator> _animator{"animator"};
  Child<Box> _felt{"felt"};
  Child<CurrencyContainer> _bet{"bet"};
  Child<Text> _rules{"rules"};
  Child<Node> _privateIcon{"private"};
  Child<Node> _debugLabel{"debug"};
  Children<TableWidgetSeat> _seats{"seats"};
  Children<PlayerNameComponent> _names{"names"};
  std::size_t _slotIndex = 0;
  std::string _tableId;  // empty if the slot is free
};

}  // namespace client
