#pragma once

#include "data/games.h"
#include "data/replay.h"
#include "match.h"
#include "quarn_position.h"

namespace service {

/// The card game. Players are out when they have no cards left, and the last player with cards loses. The holder of the
/// lowest trump starts. At first, only the player who leads an attack can throw in more cards. Others can join when
/// that player has passed, or when the defender takes the cards. If a player gives up, that player loses and the game
/// is over for everybody.
class QuarnMatch final : public Match<data::QuarnGame> {
 public:
  /// The price, in tickets, of looking at the discard pile for the rest of the game.
  static constexpr int DiscardPilePrice = 5;

  QuarnMatch(const data::QuarnSettings& settings, core::Random& random);

  /// Deals these cards in this order. The last card determines the trump suit.
  QuarnMatch(const data::QuarnSettings& settings, std::vector<int> deck);

  std::string Attack(int seat, int card) { return MakeMove(seat, {QuarnMove::Attack, card}); }
  std::string ThrowIn(int seat, int card) { return MakeMove(seat, {QuarnMove::ThrowIn, card}); }
  std::string Transfer(int seat, int card) { return MakeMove(seat, {QuarnMove::Transfer, card}); }
  std::string Defend(int seat, int attackCard, int card) {
    return MakeMove(seat, {QuarnMove::Defend, card, attackCard});
  }
  std::string Take(int seat) { return MakeMove(seat, {QuarnMove::Take}); }
  std::string Pass(int seat) { return MakeMove(seat, {QuarnMove::Pass}); }
  std::string MakeMove(int seat, const QuarnMove& move);

  /// Lets a player see the discard pile for the rest of the game. The caller must charge them for it.
  void RevealDiscardPile(int seat) { _canSeeDiscardPile[seat] = true; }
  bool CanSeeDiscardPile(int seat) const { return _canSeeDiscardPile[seat]; }

  /// Returns true if the player went out in an earlier attack. The current one can still end in a draw.
  bool HasFinishedBeforeAttack(int seat) const;

  data::QuarnRoomGameData GetTableView(int viewer) const override;
  data::QuarnRoomPlayerGameData GetSeatView(int seat, int viewer) const override;

  /// Returns the current state, including all hidden cards. The caller adds the time and the players' names.
  data::GameReplayStep MakeReplayStep() const;

  std::vector<int> ActiveSeats() const override;
  double PauseSeconds() const override { return _pauseSeconds; }
  bool ContinueAfterPause() override;

  bool CanOnlyPass(int seat) const override;
  bool CanPass(int seat) const override { return _position.IsAllowed(seat, {QuarnMove::Pass}); }
  void PlayDefaultMove(int seat, core::Random& random) override;

  /// Does nothing if the player is already out. After a timeout, the player passes if possible, and loses otherwise.
  void Leave(int seat, bool isTimeout) override;

  std::optional<std::vector<Outcome>> Result() const override { return _result; }
  data::GameOverOutcome EndReason() const override { return _endReason; }

  bool PlayFor(int seat, core::Random& random) override;
  bool PlayCarelessly(int seat, core::Random& random) override;
  double ThinkingTime(int seat, core::Random& random) const override;

 private:
  using State = QuarnPosition::State;

  bool TryMove(int seat, const QuarnMove& move) { return MakeMove(seat, move).empty(); }
  bool IsActive(int seat) const;

  QuarnMatch CopyWithShuffledHiddenCards(int seat, core::Random& random) const;
  QuarnMove FindBestMove(int seat) const;
  int PlayOut(int seat, const QuarnMove& move) const;

  void DrawCard(int seat);
  int FindFirstLeader() const;
  bool ShouldLeadBefore(data::Card card, data::Card other) const;
  void StartAttack(int leader, int defender);
  void AllowThrowIns();
  void MakeForcedMoves();

  int PlayFromHand(int seat, int card);
  void LayAttack(int seat, int card);
  void LayDefence(int seat, int attackCard, int card);

  void EndAttack();
  void SweepTable();
  int RefillHands();
  void FinishOrPassIfHandIsEmpty(int seat);
  void End(std::size_t rankedCount, data::PlayerGameResultType othersResult, data::GameOverOutcome endReason);

  QuarnPosition _position;        // including all hidden cards
  std::vector<int> _deck;         // all cards, in the order in which they are dealt; the index is the card's ordinal
  std::vector<bool> _isRevealed;  // by ordinal; true if all players have seen the card
  std::vector<bool> _canSeeDiscardPile;
  std::vector<int> _finishedSeats;             // players without cards, in the order in which they went out
  std::size_t _finishedCountBeforeAttack = 0;  // size of _finishedSeats when the current attack started
  int _leader = 0;
  double _pauseSeconds = 0;
  std::optional<std::vector<Outcome>> _result;
  data::GameOverOutcome _endReason = data::GameOverOutcome::Normal;
};

}  // namespace service
