#pragma once

#include "game/table/table_player_seats_controller.h"
#include "tile_controller.h"

namespace client {

/// A player and the number of his tiles.
class DominoTablePlayerSeat : public TablePlayerSeat {
 public:
  /// Where his tiles are.
  void SetTilesZone(PlayerTilesZone& zone);
  void SetState(const data::RoomUpdatePlayerData* player) override;

 private:
  void ShowCount(std::optional<int> count);

  Setting<std::string> _handEnd{"handEnd", "cardFanAlign"};  // the node above which his tiles lie
  Child<Node> _count{"count"};
  Child<Text> _countText{"countText"};
  Ref<PlayerTilesZone> _zone;
};

}  // namespace client
