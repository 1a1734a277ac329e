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

/// An open table in the list of the lobby. A tap sits down there.
class TableWidget : public Button {
 public:
  TableWidget();

  /// Shows the table at this place of the TablesPool.
  void Show(std::size_t place);

 private:
  void OnPlaceChanged(std::size_t place);
  void Fill(const LobbyTable& table);
  void Refresh() { OnPlaceChanged(_place); }
  Task<> Join();

  Inject<TablesPool> _pool;
  Inject<ConfigsKeeper> _configsKeeper;
  Inject<LocalizationService> _localization;
  Inject<TableSettings> _settings;
  Inject<GameSpecificPresetsService> _presets;
  Inject<IGameRoomActions> _roomActions;
  Child<Animator> _animator{"animator"};
  Child<Box> _felt{"felt"};
  Child<CurrencyContainer> _stake{"stake"};
  Child<Text> _rules{"rules"};
  Child<Node> _private{"private"};
  Child<Node> _debug{"debug"};
  Children<TableWidgetSeat> _seats{"seats"};
  Children<PlayerNameComponent> _names{"names"};
  std::size_t _place = 0;
  std::string _tableId;  // empty while the place is free
};

}  // namespace client
