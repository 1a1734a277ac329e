/*
 * Plays the opening as a coroutine: five tiles go to the own row, then seven fly from the opponent
 * to the chain, with short delays that set the pace.
 */
#include "domino_screen.h"

namespace table {

Task<> DominoScreen::Deal() {
  constexpr int own[][2] = {{3, 3}, {0, 4}, {5, 5}, {2, 6}, {1, 5}};
  constexpr int chain[][2] = {{6, 6}, {6, 5}, {4, 6}, {5, 2}, {1, 4}, {0, 2}, {1, 3}};
  for (auto [upper, lower] : own) {
    _opponent->Take();
    _table->AddToRow(_table->TakeFrom({1200, 700}, upper, lower));
    co_await Delay(0.09);
  }
  for (auto [upper, lower] : chain) {
    co_await Delay(0.22);
    _table->AddToChain(_table->TakeFrom(MiddleOf(*_opponent), upper, lower));
  }
}

}  // namespace table
