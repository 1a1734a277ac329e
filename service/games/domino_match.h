#pragma once

#include <set>

#include "data/games.h"
#include "domino_bot.h"
#include "match.h"

namespace service {

/// A game of Domino, played in rounds until somebody reaches the target score. Players who have no tile that fits draw
/// until they get one, or pass if the boneyard is empty. A round ends when a player has laid all tiles, or when no tile
/// fits any more.
///
/// In Classic and Goat mode, the winner of a round scores the pips in the losers' hands. In Goat mode, the points of a
/// drawn round go to the winner of the next one. In All Fives mode, players also score whenever the open ends add up to
/// a multiple of five, and reaching the target score ends the game immediately.
class DominoMatch final : public Match<data::DominoGame> {
 public:
  using Tile = data::DominoTileSchema;

  /// Shuffles and deals.
  DominoMatch(const data::DominoSettings& settings, core::Random& random);

  std::string Lead(int seat, const Tile& tile);
  std::string LayTile(int seat, const Tile& tile, int tableIndex);
  std::string DrawBoneyard(int seat, int slot);

  data::DominoRoomGameData GetTableView(int viewer) const override;
  data::DominoRoomPlayerGameData GetSeatView(int seat, int viewer) const override;

  std::vector<int> ActiveSeats() const override;
  double PauseSeconds() const override { return _pauseSeconds; }
  bool ContinueAfterPause() override;

  /// Ends the game for everybody: the opponents win, and the partner, if there is one, gets their bet back. Does
  /// nothing if the game has already been decided.
  void Leave(int seat, bool isTimeout) override;

  std::optional<std::vector<Outcome>> Result() const override { return _result; }
  data::GameOverOutcome EndReason() const override { return _endReason; }

  bool PlayFor(int seat, core::Random& random) override { return PlayAsBot(seat, /*isCareless=*/false, random); }
  bool PlayCarelessly(int seat, core::Random& random) override { return PlayAsBot(seat, /*isCareless=*/true, random); }
  double ThinkingTime(int seat, core::Random& random) const override;

 private:
  using PlayerState = data::DominoRoomPlayerGameplayState;

  static constexpr PlayerState WaitingState = PlayerState::Cuckold;

  void BeginRound();
  void Deal();
  void ChooseFirstLeader();
  bool CanLead(const Tile& tile) const { return !_openingTile || tile == *_openingTile; }

  bool PlayAsBot(int seat, bool isCareless, core::Random& random);
  int PickBoneyardSlot(core::Random& random) const;
  std::string TryToLay(int seat, PlayerState requiredState, Tile tile, std::optional<int> index);
  void Lay(int seat, const Tile& tile, std::optional<int> index);
  static void AddPoints(data::DominoTeamSchema& team, int points);
  void StartTurn(int seat);
  void EndTurn(int seat);
  void FinishPlayers();
  bool IsBlocked() const;

  void EndRound();
  void UpdateFrozenScores(bool isDraw);
  int FindLeaderAfterBlock(const std::set<int>& winners) const;
  std::vector<Tile> GetTilesToDraw() const;

  std::vector<Outcome> RankByPoints() const;
  void End(data::GameOverOutcome endReason, std::vector<Outcome> result);

  data::DominoSettings _settings;
  core::Random _random;  // used only for dealing, so that the deals don't depend on the moves
  data::DominoRoomGameData _table;
  std::vector<data::DominoRoomPlayerGameData> _players;  // by seat, including their hands
  DominoLine _line;
  std::vector<Tile> _boneyard;                // in draw order, regardless of the slot that the player selects
  std::vector<PipNumbers> _numbersNotInHand;  // by seat; the numbers that the player is known not to have
  std::optional<Tile> _openingTile;           // the tile that has to start the game; reset by the first move
  int _turnSeat = 0;                          // whose turn it is, or was last
  double _pauseSeconds = 0;
  std::optional<std::vector<Outcome>> _result;
  data::GameOverOutcome _endReason = data::GameOverOutcome::Normal;
};

}  // namespace service
