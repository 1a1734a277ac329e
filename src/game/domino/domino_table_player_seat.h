#pragma once

#include "game/table/table_player_seats_controller.h"
#include "tile_controller.h"

namespace client {

/// A seat at the Domino table that also shows how many tiles the player holds.
class DominoTablePlayerSeat : public TablePlayerSeat {
 public:
  void SetTilesZone(PlayerTilesZone& zone);
  void SetState(const data::RoomUpdatePlayerData* player) override;

 private:
  void ShowCount(std::optional<int> count);

  Setting<std::string> _bottomNodeName{"bottomNode", "cardFanAlign"};  // the player's tiles stay above this node
  Child<Node> _countContainer{"count"};
  Child<Text> _countText{"countText"};
  WeakRef<PlayerTilesZone> _zone;
};

}  // namespace client
