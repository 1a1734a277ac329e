#pragma once

#include "room/domino_game_room_update_processor.h"

namespace client {

/// Which tiles the player may lay now, by what the table shows of the room. Whether they fit there is another question.
class AllowedTiles {
 public:
  /// Is called when the table shows something new.
  void Update();

  bool Contain(const data::DominoTileSchema& tile) const;

 private:
  using PlayerState = data::DominoRoomPlayerGameplayState;

  Inject<PresentedRoomDataModelOf<data::DominoGame>> _presentedRoom;
  Inject<RoomDataModelOf<data::DominoGame>> _room;
  PlayerState _state = PlayerState::None;
  std::vector<data::DominoTileSchema> _possibleLeadTiles;
};

}  // namespace client
