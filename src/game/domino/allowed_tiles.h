#pragma once

#include "room/domino_game_room_update_processor.h"

namespace client {

/// The tiles that the local player may play now, according to the game state shown on the screen. Does not check
/// whether the tiles match the line; see TableTilesZone::CheckMovePossible.
class AllowedTiles {
 public:
  /// Must be called whenever the game state on the screen changes.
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
