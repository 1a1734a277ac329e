#pragma once

#include "data/games.h"
#include "data/replay.h"
#include "match.h"
#include "quarn_position.h"

namespace service {

/// The card game: who has got rid of all cards is out, and who holds some at last has lost. The holder of the lowest
/// trump begins. Who leads the attack throws in first; when he has passed, or the cards are to be taken, the others may
/// too. Whoever gives up loses, and ends the game for all.
class QuarnMatch final : public Match<data::QuarnGame> {
 public:
  /// What a player pays to see the discard pile for the rest of the game, in tickets.
  static constexpr int ReleasePrice = 5;

  QuarnMatch(const data::QuarnSettings& settings, core::Random& random);

  /// Deals these cards in this order. The last one is the trump.
  QuarnMatch(const data::QuarnSettings& settings, std::vector<int> deck);

  std::string Attack(int seat, int card) { return Make(seat, {QuarnMove::Attack, card}); }
  std::string ThrowIn(int seat, int card) { return Make(seat, {QuarnMove::ThrowIn, card}); }
  std::string Transfer(int seat, int card) { return Make(seat, {QuarnMove::Transfer, card}); }
  std::string Defend(int seat, int attacked, int card) { return Make(seat, {QuarnMove::Defend, card, attacked}); }
  std::string Take(int seat) { return Make(seat, {QuarnMove::Take}); }
  std::string Pass(int seat) { return Make(seat, {QuarnMove::Pass}); }
  std::string Make(int seat, const QuarnMove& move);

  /// Shows the discard pile to a player who has paid for it. Until when he may look while his time runs is for the room
  /// to say, which has the clock.
  void ShowRelease(int seat) { _seesRelease[seat] = true; }
  bool SeesRelease(int seat) const { return _seesRelease[seat]; }

  data::QuarnRoomGameData ShowTable(int receiver) const override;
  data::QuarnRoomPlayerGameData ShowSeat(int seat, int receiver) const override;

  /// How it stands, with all that is hidden from players. Their names and the time are for the room to add.
  data::GameReplayStep Write() const;

  std::vector<int> Acting() const override;
  double Pause() const override { return _pause; }
  bool GoOn() override;

  bool HasChoice(int seat) const override;
  bool Skip(int seat, core::Random& random) override;

  /// Who is out of time when he could only have thrown in, passes. Who has no cards to play any more leaves freely.
  void Leave(int seat, bool isTimeout) override;

  std::optional<std::vector<Outcome>> Result() const override { return _result; }
  data::GameOverOutcome HowItEnded() const override { return _howItEnded; }

  bool PlayFor(int seat, core::Random& random) override;
  bool PlayCasually(int seat, core::Random& random) override;
  double ThinkingTime(int seat, core::Random& random) const override;

 private:
  using State = QuarnPosition::State;

  QuarnMatch Imagine(int seat, core::Random& random) const;
  QuarnMove ThinkAhead(int seat) const;
  int PlayOut(int seat, const QuarnMove& move) const;

  void Deal(int seat);
  int FindFirstLeader() const;
  void StartAttack(int leader, int defender);
  void LetAllAttack();
  void SpeakForTheIdle();

  int PutDown(int seat, int card);
  void LayAttack(int seat, int card);
  void LayDefence(int seat, int attacked, int card);

  void EndBout();
  void SweepTable();
  int Refill();
  void NoteIfOut(int seat);
  void End(std::size_t ranked, data::PlayerGameResultType others, data::GameOverOutcome howItEnded);

  QuarnPosition _now;          // with all that is hidden from players
  std::vector<int> _deck;      // all cards by their ordinals
  std::vector<bool> _isKnown;  // likewise: has lain open for all
  std::vector<bool> _seesRelease;
  std::vector<int> _out;       // who has got rid of all cards, in this order
  std::size_t _outBefore = 0;  // this bout
  int _leader = 0;
  double _pause = 0;
  std::optional<std::vector<Outcome>> _result;
  data::GameOverOutcome _howItEnded = data::GameOverOutcome::Normal;
};

}  // namespace service
