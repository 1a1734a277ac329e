/*
 * Plays rounds: each deals up to six cards, then one player, the next in turn each round, puts two
 * in the middle. A click on the button clears the middle and starts another.
 */
#include "table_screen.h"

namespace table {

void TableScreen::OnStart() {
  _done->Clicked.Add(this, [this] {
    _table->Middle().Leave();
    Start(PlayRound());
  });
  GetStage().LayOut();  // cards fly to where the players are
  Start(PlayRound());
}

Task<> TableScreen::PlayRound() {
  // Blocks the button until both cards are played, so that a click can't start a second round
  // during the deal.
  _done->SetInteractable(false);
  co_await Deal();
  Player& attacker = *_players[_round++ % _players.size()];
  Motion clock = attacker.Think(10);
  for (int i = 0; i < 2; ++i) {
    co_await Delay(0.35);
    _table->Middle().Take(_table->TakeFrom(MiddleOf(attacker), attacker.Give()));
  }
  _done->SetInteractable(true);
  co_await attacker.Say("Beat it!");
  clock.Complete();
}

/// Everybody gets one card after the other until all have enough.
Task<> TableScreen::Deal() {
  constexpr std::size_t enough = 6;
  constexpr double pause = 0.07;
  // The target grows by one, so a hand that still has four cards gets its first when count is 5.
  for (std::size_t count = 1; count <= enough; ++count) {
    for (Player* player : _players) {
      if (player->Cards().size() < count) {
        Card& card = _table->TakeFromDeck();
        player->Take(card.GetFace());
        _table->Give(card, MiddleOf(*player));
        co_await Delay(pause);
      }
    }
    if (_table->OwnHand().Cards().size() < count) {
      _table->OwnHand().Take(_table->TakeFromDeck());
      co_await Delay(pause);
    }
  }
}

}  // namespace table
