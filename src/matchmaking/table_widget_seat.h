#pragma once

#include "engine/ui/controls.h"
#include "players/badge/avatar_component.h"

namespace data {
struct LobbyPlayerPreview;
}  // namespace data

namespace client {

/// Shows a seat at a table, and the player who sits there, if any.
class TableWidgetSeat : public Component {
 public:
  /// If `player` is null, the previous player fades out.
  void Show(const data::LobbyPlayerPreview* player);

  /// Clears the seat without an animation, because it now belongs to another table.
  void Clear() { _animator->Reset(); }

 private:
  Child<Animator> _animator{"animator"};
  Child<AvatarComponent> _player{"player"};
};

}  // namespace client
