#pragma once

#include "engine/ui/controls.h"
#include "players/badge/avatar_component.h"

namespace data {
struct LobbyPlayerPreview;
}  // namespace data

namespace client {

/// A seat at a table: a player, or a sign that it is free.
class TableWidgetSeat : public Component {
 public:
  void Show(const data::LobbyPlayerPreview* player);

  /// Frees it at once, as it belongs to another table now.
  void Clear() { _animator->Reset(); }

 private:
  Child<Animator> _animator{"animator"};
  Child<AvatarComponent> _player{"player"};
};

}  // namespace client
