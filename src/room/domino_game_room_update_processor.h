#pragma once

#include "game_room_update_processor.h"

namespace client {

class ComponentLifecycleService;

/// Hears how the rounds and the scores go.
class IDominoRoomStateActionsHandler {
 public:
  using Update = RoomUpdate<data::DominoGame>;

  virtual ~IDominoRoomStateActionsHandler() = default;

  virtual void OnRoundStarted(const Update&) {}
  virtual void OnRoundEnded(const Update&) {}
  virtual void OnPostRoundEnded(const Update&) {}
  virtual void OnScoreResultsUpdated(const Update&) {}
  virtual void OnScoreResultsShown() {}

  /// `syncScore` is what the team has now, if that is to be shown.
  virtual void OnTeamScored(int /*score*/, int /*teamNumber*/, bool /*roundEnded*/, std::optional<int> /*syncScore*/) {}

  virtual void OnPlayerPassed(std::int64_t /*playerId*/) {}

  /// Holds the end of the round back.
  virtual bool RoundEndStartAllowed() { return true; }
};

/// Hears how the tiles go, one move after the other.
class IDominoTilesActionsHandler {
 public:
  virtual ~IDominoTilesActionsHandler() = default;

  /// A player joins a tile to the one with `parentTileIndex` in the list of the table. The first of a round has none,
  /// with a final move the player has no more tiles.
  virtual void OnTileMove(std::int64_t /*playerId*/, const data::DominoTileSchema&,
                          std::optional<int> /*parentTileIndex*/, bool /*finalMove*/) {}

  /// It is this player's turn: as the first of a round, or once more as nobody else could play.
  virtual void OnSelfPlayerMoveWaitingStarted(bool /*leaderMove*/, bool /*repeatedMove*/) {}

  /// A player draws. The tile is known if it is this one.
  virtual void OnBoneyardDraw(std::int64_t /*playerId*/, int /*boneyardTileIndex*/,
                              const std::optional<data::DominoTileSchema>&, data::DominoRoomPlayerGameplayState) {}

  /// This player has to draw, and will get these tiles.
  virtual void OnBoneyardShow(const std::vector<data::DominoTileSchema>& /*boneyardFate*/) {}

  /// All that an update has to tell of the tiles was told.
  virtual void OnPostTilesAction() {}
};

/// Holds the move that the player has made himself against what the server says of it.
class IDominoStateCheckActionsHandler {
 public:
  virtual ~IDominoStateCheckActionsHandler() = default;

  virtual void OnValidatePendingMove(const std::vector<data::DominoTableTileSchema>& table,
                                     const std::vector<data::DominoTileSchema>& selfTiles) = 0;
};

/// Finds what has happened in Domino.
class DominoGameRoomUpdateProcessor final : public GameRoomUpdateProcessor<data::DominoGame> {
 public:
  using Update = RoomUpdate<data::DominoGame>;

  ActionHandlersContainer<IDominoStateCheckActionsHandler> StateCheckActionsHandlers;
  ActionHandlersContainer<IDominoTilesActionsHandler> TilesActionsHandlers;
  ActionHandlersContainer<IDominoRoomStateActionsHandler> DominoRoomStateActionsHandlers;

  void OnStart() override;

  void FindRoomUpdateStateDifference(const Update& newData, const Update& oldData) override;

 private:
  using IRounds = IDominoRoomStateActionsHandler;
  using ITiles = IDominoTilesActionsHandler;

  void FindDifference(const Update& newData, const Update& oldData);
  void FindGameplayDifference(const Update& newData, const Update& oldData);
  void FindMoves(const Update& newData, const Update& oldData);
  void FindPass(const Update& newData, const Update& oldData);

  /// Gives what the end of a round would bring to its winners. What is won during a round is told here.
  int CalculateScore(const Update& newData, const Update& oldData);

  void EndRound(const Update& newData, int endOfRoundScore);
  void EndGame(const Update& newData);
  void ShowScoreResults(const Update& newData);
  void TellSelfPlayerState(const Update& newData);
  void ResetTable(const Update& newData);
  void ResetState();
  Task<> HurryAfterPause();

  Inject<ComponentLifecycleService> _lifecycle;
  bool _lastMoveIsBySelf = false;
  bool _needToShowRoundScoreResults = false;  // when the game is over
  std::optional<CancellationSource> _passes;  // that follow each other
};

}  // namespace client
