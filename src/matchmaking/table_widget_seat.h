#pragma once

#include "engine/ui/controls.h"
#include "players/badge/avatar_component.h"
#include "players/badge/player_name_component.h"

namespace data {
struct LobbyPlayerPreview;
}  // namespace data

namespace client {

/// A seat at a table: a player, or a sign that it is free.
class TableWidgetSeat : public Component {
 public:
  /// The name may reach over as many `freeSeats` beside it.
  void Show(const data::LobbyPlayerPreview* player, int freeSeats);

 private:
  Child<Animator> _animator{"animator"};
  Child<AvatarComponent> _player{"player"};
  Child<PlayerNameComponent> _name{"name"};
};

}  // namespace client
