#pragma once

#include "ui_driver.h"

namespace client {

class GameCardsController;
class TileController;

/// Plays at a table through its UI: drags or taps cards and tiles that can be played, and taps the buttons.
class TableDriver {
 public:
  TableDriver(Application& app, UiDriver& driver) : _app(app), _driver(driver) {}

  bool IsGameOver() const;

  /// Makes one move if it is the player's turn.
  void PlayTurn();

 private:
  void PlayCard(GameCardsController& cards);
  void TapActionButton();
  void PlayTile(TileController& tiles);
  void Drag(Point from, Point to);

  Application& _app;
  UiDriver& _driver;
  std::size_t _nextHint = 0;  // grows with each tap
};

}  // namespace client
