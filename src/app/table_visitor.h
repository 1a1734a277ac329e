#pragma once

#include "visitor.h"

namespace client {

class GameCardsController;
class TileController;

/// Plays at a table as a player does: takes cards and tiles to where they can go, and presses what there is to press.
class TableVisitor {
 public:
  TableVisitor(Application& app, Visitor& visitor) : _app(app), _visitor(visitor) {}

  bool IsGameOver() const;

  /// Does the next thing, if it is the player's turn.
  void Act();

 private:
  void PlayCards(GameCardsController& cards);
  void PlayTiles(TileController& tiles);
  void Carry(Point from, Point to);

  Application& _app;
  Visitor& _visitor;
  std::size_t _taps = 0;
};

}  // namespace client
