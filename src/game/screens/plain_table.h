#pragma once

#include "engine/ui/controls.h"
#include "engine/ui/list.h"
#include "game/table/game_table.h"
#include "plain_game.h"

namespace client {

class PlainMoveButton : public Button {
 public:
  PlainMoveButton() {
    Clicked.Add(this, [this] { core::Start(_make()); });
  }

  void Show(const PlainGame::Move& move) {
    SetText(move.text);
    _make = move.make;
  }

 private:
  std::function<Task<bool>()> _make;
};

/// Lets a game be played that has no table yet: says what lies there, and lists the moves.
class PlainTable : public GameTable {
 public:
  std::optional<Point> GetPlayerPosition(std::int64_t) const override { return {}; }

  void OnCreate() override;

 private:
  void Refresh();

  Inject<PresentedRoomDataModel> _presentedRoom;
  Inject<PlainGame> _game;
  Child<Text> _state{"state"};
  Child<List> _moves{"moves"};
};

}  // namespace client
