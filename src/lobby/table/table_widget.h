#pragma once

#include "engine/ui/controls.h"
#include "profile/badge/avatar_component.h"
#include "profile/badge/player_name_component.h"
#include "ui/states/states.h"
#include "ui/widgets/currency_widgets.h"

namespace data {
struct LobbyPlayerPreview;
}  // namespace data

namespace client {

class ConfigsKeeper;
class GameSpecificPresetsService;
class IGameRoomActions;
class LocalizationService;
class TableSettings;
class TablesPool;
struct LobbyTable;

/// A seat at a table: a player, or a sign that it is free.
class TableSeat : public Component {
 public:
  void Show(const data::LobbyPlayerPreview* player);

 private:
  Child<Animator> _animator{"animator"};
  Child<AvatarComponent> _player{"player"};
  Child<PlayerNameComponent> _name{"name"};
};

/// An open table in the list of the lobby. A tap sits down there.
class TableWidget : public Button {
 public:
  TableWidget();

  /// A place of the pool.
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
  Children<TableSeat> _seats{"seats"};
  std::size_t _place = 0;
  std::string _tableId;  // empty while the place is free
};

}  // namespace client
