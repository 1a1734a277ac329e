#pragma once

#include "game_room_update_processor.h"

namespace client {

class ComponentLifecycleService;

/// Notified when a round starts or ends, and when a team scores.
class IDominoRoomStateActionsHandler {
 public:
  using Update = RoomUpdate<data::DominoGame>;

  virtual ~IDominoRoomStateActionsHandler() = default;

  virtual void OnRoundStarted(const Update&) {}
  virtual void OnRoundEnded(const Update&) {}

  /// Called when the animations of OnRoundEnded have finished.
  virtual void OnPostRoundEnded(const Update&) {}

  /// Called with the results of a round, before they are shown.
  virtual void OnScoreResultsUpdated(const Update&) {}

  /// Called when it is time to show the results of the round.
  virtual void OnScoreResultsShown() {}

  /// `syncScore` is the team's total score on the server. It is empty if this total already includes points that the
  /// table will show later.
  virtual void OnTeamScored(int /*score*/, int /*teamNumber*/, bool /*roundEnded*/, std::optional<int> /*syncScore*/) {}

  virtual void OnPlayerPassed(std::int64_t /*playerId*/) {}

  /// Return false from this method to delay the end of the round.
  virtual bool RoundEndStartAllowed() { return true; }
};

/// Notified when players play or draw tiles, one tile at a time.
class IDominoTilesActionsHandler {
 public:
  virtual ~IDominoTilesActionsHandler() = default;

  /// Called when a player plays a tile next to the one at `parentTileIndex` in the list of tiles on the table. The
  /// first tile of a round has no parent. `finalMove` is true if the player has no tiles left.
  virtual void OnTileMove(std::int64_t /*playerId*/, const data::DominoTileSchema&,
                          std::optional<int> /*parentTileIndex*/, bool /*finalMove*/) {}

  /// Called when it is the local player's turn. `leaderMove` is true for the first move of a round. `repeatedMove` is
  /// true if no other player has been able to play since the local player's last move.
  virtual void OnSelfPlayerMoveWaitingStarted(bool /*leaderMove*/, bool /*repeatedMove*/) {}

  /// Called when a player draws a tile. The tile is unknown unless the local player draws it.
  virtual void OnBoneyardDraw(std::int64_t /*playerId*/, int /*boneyardTileIndex*/,
                              const std::optional<data::DominoTileSchema>&, data::DominoRoomPlayerGameplayState) {}

  /// Called when the local player has to draw. `nextTiles` contains the tiles that they will get, in order.
  virtual void OnBoneyardShow(const std::vector<data::DominoTileSchema>& /*nextTiles*/) {}

  /// Called after all tile events of an update.
  virtual void OnPostTilesAction() {}
};

/// Compares the local player's unconfirmed move with the table on the server.
class IDominoStateCheckActionsHandler {
 public:
  virtual ~IDominoStateCheckActionsHandler() = default;

  virtual void OnValidatePendingMove(const std::vector<data::DominoTableTileSchema>& table,
                                     const std::vector<data::DominoTileSchema>& selfTiles) = 0;
};

/// Derives the events of a Domino game from room updates.
class DominoGameRoomUpdateProcessor final : public GameRoomUpdateProcessor<data::DominoGame> {
 public:
  using Update = RoomUpdate<data::DominoGame>;

  ActionHandlersContainer<IDominoStateCheckActionsHandler> StateCheckActionsHandlers;
  ActionHandlersContainer<IDominoTilesActionsHandler> TilesActionsHandlers;
  ActionHandlersContainer<IDominoRoomStateActionsHandler> DominoRoomStateActionsHandlers;

  void OnStart() override;

  void FindRoomUpdateStateDifference(const Update& newData, const Update& oldData) override;

 private:
  using RoundHandler = IDominoRoomStateActionsHandler;
  using TileHandler = IDominoTilesActionsHandler;

  void EnqueueChanges(const Update& newData, const Update& oldData);
  void EnqueueGameplayChanges(const Update& newData, const Update& oldData);
  void EnqueueMoves(const Update& newData, const Update& oldData);
  void EnqueuePass(const Update& newData, const Update& oldData);

  /// Call this after a move: the passes so far have not blocked the round, so EnqueueRoundEnd must not cut them short.
  void EndSeriesOfPasses() { _passDelayCancellation.reset(); }

  /// Returns the points that the winners of the round get for it. Only meaningful once the round has ended.
  int CalculateEndOfRoundScore(const Update& newData, const Update& oldData) const;
  bool IsAllFives() const;
  void EnqueueScoresForMove(const Update& newData, const Update& oldData, int endOfRoundScore);

  void EnqueueRoundEnd(const Update& newData, int endOfRoundScore);
  void EnqueueGameOver(const Update& newData);
  void EnqueueScoreResults(const Update& newData);
  void EnqueueSelfPlayerTurnIfAny(const Update& newData);
  void EnqueueTableReset(const Update& newData);
  void ResetState();
  Task<> SkipDelaysAfterPause();

  Inject<ComponentLifecycleService> _lifecycle;
  bool _lastMoveIsBySelf = false;
  bool _needToShowRoundScoreResults = false;                 // when the game is over
  std::optional<CancellationSource> _passDelayCancellation;  // shared by consecutive passes
};

}  // namespace client
