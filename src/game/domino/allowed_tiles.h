#pragma once

#include "room/domino_game_room_update_processor.h"

namespace client {

/// The tiles that the player is allowed to play now, according to the presented room. Does not check whether they fit
/// the line; see TableTilesZone::CheckMovePossible.
class AllowedTiles {
 public:
  /// Must be called whenever the presented room changes.
  void Update();

  bool Contains(const data::DominoTileSchema& tile) const;

 private:
  using PlayerState = data::DominoRoomPlayerGameplayState;

  Inject<PresentedRoomDataModelOf<data::DominoGame>> _presentedRoom;
  Inject<RoomDataModelOf<data::DominoGame>> _room;
  PlayerState _state = PlayerState::None;
  std::vector<data::DominoTileSchema> _possibleLeadTiles;
};

}  // namespace client
