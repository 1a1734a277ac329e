#pragma once

#include "game/room/room_data_model.h"

namespace client {

class DominoBaseGameActions;

/// A game in words, for a table that is a list.
class PlainGame : public Service {
 public:
  /// What the player can do now. The server may still refuse it.
  struct Move {
    std::string text;
    std::function<Task<bool>()> make;
  };

  virtual std::string Describe() const = 0;
  virtual std::vector<Move> FindMoves() const = 0;
};

class PlainDominoGame final : public PlainGame {
 public:
  std::string Describe() const override;
  std::vector<Move> FindMoves() const override;

 private:
  Inject<RoomDataModelOf<data::DominoGame>> _room;
  Inject<PresentedRoomDataModelOf<data::DominoGame>> _presentedRoom;
  Inject<DominoBaseGameActions> _actions;
};

}  // namespace client
