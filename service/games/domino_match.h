#pragma once

#include "data/games.h"
#include "domino_opponent.h"
#include "match.h"

namespace service {

/// Domino, round after round until somebody has the points agreed. Who can't lay a tile draws until he can, or passes
/// when nothing is left to draw. A round ends when somebody has laid his last tile, or when no tile fits any more.
///
/// In Classic and Goat the points of a round are what the losers hold. In All Fives they are also made by each tile
/// after which the sum of the open ends is a multiple of five, and who has enough then wins at once. Goat begins with
/// the lowest double, and keeps what nobody wins for the next round.
class DominoMatch final : public Match<data::DominoGame> {
 public:
  using Tile = data::DominoTileSchema;

  /// Shuffles and deals.
  DominoMatch(const data::DominoSettings& settings, core::Random& random);

  std::string Lead(int seat, const Tile& tile);
  std::string Attack(int seat, const Tile& tile, int tableIndex);
  std::string DrawBoneyard(int seat, int slot);

  data::DominoRoomGameData ShowTable(int receiver) const override;
  data::DominoRoomPlayerGameData ShowSeat(int seat, int receiver) const override;

  std::vector<int> Acting() const override;
  double Pause() const override { return _pause; }
  bool GoOn() override;

  /// Ends the game for all, and the others have won. A partner gets the stake back.
  void Leave(int seat, bool isTimeout) override;

  std::optional<std::vector<Outcome>> Result() const override { return _result; }
  data::GameOverOutcome HowItEnded() const override { return _howItEnded; }

  bool PlayFor(int seat, core::Random& random) override { return Play(seat, &DominoOpponent::Choose, random); }
  bool PlayCasually(int seat, core::Random& random) override {
    return Play(seat, &DominoOpponent::ChooseCasually, random);
  }
  double ThinkingTime(int seat, core::Random& random) const override;

 private:
  using PlayerState = data::DominoRoomPlayerGameplayState;

  void BeginRound();
  void Deal();
  void FindFirstLead();
  bool CanLead(const Tile& tile) const { return !_firstLead || tile == *_firstLead; }

  bool Play(int seat, DominoMove (DominoOpponent::*choose)(core::Random&) const, core::Random& random);
  std::string TryToLay(int seat, PlayerState state, const Tile& tile, std::optional<int> index);
  void Lay(int seat, const Tile& tile, std::optional<int> index);
  void AddPoints(data::DominoTeamSchema& team, int points);
  void GiveTurn(int seat);
  bool IsBlocked() const;

  void EndRound();
  void FreezePoints(bool isDraw);
  int FindLightestWinner() const;

  std::vector<Outcome> RankByPoints() const;
  void End(data::GameOverOutcome howItEnded, std::vector<Outcome> result);

  data::DominoSettings _settings;
  core::Random _random;  // of its own, so that the deals don't depend on what is played
  data::DominoRoomGameData _table;
  std::vector<data::DominoRoomPlayerGameData> _players;  // by seats, with their hands
  DominoLine _line;
  std::vector<Tile> _boneyard;     // in the order in which they will be drawn, whatever places are named
  std::vector<int> _missing;       // by seats, a bit for each number that the player is known not to have
  std::optional<Tile> _firstLead;  // of the game
  int _turn = 0;                   // whose it is, or was last
  double _pause = 0;
  std::optional<std::vector<Outcome>> _result;
  data::GameOverOutcome _howItEnded = data::GameOverOutcome::Normal;
};

}  // namespace service
