/*
 * Compares each room update with the previous one and turns the differences into queued steps, so
 * that the handlers show moves, draws, passes, points and results one after another. The free
 * functions work out what happened between two updates, and the Enqueue methods convert the
 * findings into steps. FindRoomUpdateStateDifference is the entry point; when two updates can't be
 * compared, the table is reset instead. Some fields carry over between updates: who played last,
 * whether round results are still to be shown, and the cancellation of the current passes. Updates
 * must therefore be processed in the order in which they arrive.
 */
#include "domino_game_room_update_processor.h"

#include "data/domino_rules.h"
#include "delayable_action_queue.h"
#include "runtime/component_lifecycle_service.h"
#include "services/analytics/anal_service.h"

namespace client {

namespace {

using data::DominoTeamSchema;
using data::DominoTileSchema;
using DominoRoomUpdate = data::RoomUpdateDataOf<data::DominoGame>;
using DominoPlayer = DominoRoomUpdate::Player;

/// A player's data before and after an update.
struct PlayerChange {
  std::int64_t id;
  // Both references point into the compared updates, so a PlayerChange must not outlive them.
  const data::DominoRoomPlayerGameData& before;
  const data::DominoRoomPlayerGameData& after;
};

/// Returns the changes of all players who were already in the previous update.
std::vector<PlayerChange> FindPlayerChanges(const DominoRoomUpdate& newData, const DominoRoomUpdate& oldData) {
  std::vector<PlayerChange> changes;
  for (const DominoPlayer* player : newData.GetSpecificPlayers()) {
    const data::DominoRoomPlayerGameData* before = oldData.GetPlayerGameDataById(player->Id);
    // Also skips players whose game data is missing now, so both references can be bound.
    if (before && player->GameData) {
      changes.push_back({player->Id, *before, *player->GameData});
    }
  }
  return changes;
}

// Recognizes a played tile by two counts: the table has grown by exactly one tile, and a hand has
// shrunk by one. If the table goes from 5 to 6 tiles and a hand from 4 to 3, that hand's player
// made the move. If the table has grown by two tiles, returns nullopt.
std::optional<PlayerChange> FindPlayerWhoPlayedTile(const DominoRoomUpdate& newData, const DominoRoomUpdate& oldData) {
  bool hasNewTile = newData.GameData->Table.size() == oldData.GameData->Table.size() + 1;
  if (!hasNewTile) {
    return {};
  }
  for (const PlayerChange& player : FindPlayerChanges(newData, oldData)) {
    if (player.after.HandSize == player.before.HandSize - 1) {
      return player;
    }
  }
  return {};
}

// A tile taken from the boneyard, as worked out from two updates.
struct BoneyardDraw {
  std::int64_t playerId;
  int boneyardTileIndex;
  // Empty if another player has drawn, because only the local player may see the tile.
  std::optional<DominoTileSchema> tile;
  data::DominoRoomPlayerGameplayState playerState;
};

// Returns the first tile of the current hand that wasn't in the previous one. The current hand
// must be known, because value() throws otherwise.
std::optional<DominoTileSchema> FindNewTile(const PlayerChange& player) {
  std::vector<DominoTileSchema> previousHand = player.before.Hand.value_or(std::vector<DominoTileSchema>());
  for (const DominoTileSchema& tile : player.after.Hand.value()) {
    if (std::ranges::find(previousHand, tile) == previousHand.end()) {
      return tile;
    }
  }
  return {};
}

// Returns the index of the first slot that was occupied before and is empty now. Slots are matched
// by index, so lists of different sizes can't be compared and give nullopt.
std::optional<int> FindEmptiedSlot(const std::vector<data::DominoBoneyardSlotSchema>& newSlots,
                                   const std::vector<data::DominoBoneyardSlotSchema>& oldSlots) {
  if (newSlots.size() != oldSlots.size()) {
    return {};
  }
  for (std::size_t i = 0; i < newSlots.size(); ++i) {
    if (newSlots[i].IsEmpty && !oldSlots[i].IsEmpty) {
      return static_cast<int>(i);
    }
  }
  return {};
}

// Pairs the emptied slot with the player whose hand has grown by one tile. If that is the local
// player, the new tile must also be found in the hand; otherwise the draw isn't reported.
std::optional<BoneyardDraw> FindBoneyardDraw(const DominoRoomUpdate& newData, const DominoRoomUpdate& oldData,
                                             std::optional<std::int64_t> selfPlayerId) {
  std::optional<int> slotIndex = FindEmptiedSlot(newData.GameData->Boneyard, oldData.GameData->Boneyard);
  if (!slotIndex) {
    return {};
  }
  for (const PlayerChange& player : FindPlayerChanges(newData, oldData)) {
    bool hasDrawn = player.after.HandSize == player.before.HandSize + 1;
    if (!hasDrawn) {
      continue;
    }
    // Without a local player every tile is hidden, because an empty optional never equals an id.
    bool isTileHidden = player.id != selfPlayerId;
    std::optional<DominoTileSchema> tile = isTileHidden ? std::nullopt : FindNewTile(player);
    if (isTileHidden || tile) {
      return BoneyardDraw{player.id, *slotIndex, tile, player.after.State};
    }
  }
  return {};
}

// A team that is missing from the old update starts at 0. A score of 25 is a gain of 15 if the
// team had 10 before, and of 25 if it had no entry.
int GetScoreGain(const DominoTeamSchema& team, const DominoRoomUpdate& oldData) {
  const DominoTeamSchema* oldTeam = oldData.GameData->GetTeam(team.TeamNumber);
  return team.Score - (oldTeam ? oldTeam->Score : 0);
}

bool HasAnyTeamScored(const DominoRoomUpdate& newData, const DominoRoomUpdate& oldData) {
  return std::ranges::any_of(newData.GameData->Teams,
                             [&](const DominoTeamSchema& team) { return GetScoreGain(team, oldData) > 0; });
}

bool IsRoundWinner(const DominoTeamSchema& team) {
  return team.State == data::DominoRoomTeamGameplayState::RoundWinners;
}

const DominoTeamSchema* FindRoundWinners(const DominoRoomUpdate& data) {
  auto found = std::ranges::find_if(data.GameData->Teams, IsRoundWinner);
  return found == data.GameData->Teams.end() ? nullptr : &*found;
}

/// Returns the points that the winner of an All Fives round gets for the remaining tiles. Only meaningful once the
/// round has ended, because earlier updates hide the hands of the other players.
int ScoreRemainingTiles(const DominoRoomUpdate& update) {
  std::vector<int> pipsByHand;
  bool hasPlayerPossiblyGoneOut = false;
  for (const DominoPlayer* player : update.GetSpecificPlayers()) {
    if (!player->GameData || !player->GameData->Hand) {
      // An unknown hand may be empty, so it sets the flag but adds no pips.
      hasPlayerPossiblyGoneOut = true;
      continue;
    }
    const std::vector<DominoTileSchema>& hand = *player->GameData->Hand;
    hasPlayerPossiblyGoneOut = hasPlayerPossiblyGoneOut || hand.empty();
    pipsByHand.push_back(data::CountPips(hand));
  }
  if (pipsByHand.empty()) {
    // FindRoomUpdateStateDifference catches this and resets the table.
    throw std::runtime_error("The hands of all players are unknown");
  }
  return data::ScoreRemainingHands(pipsByHand, hasPlayerPossiblyGoneOut);
}

// Players whose game data is missing don't count as having gone out.
bool HasPlayerGoneOut(const DominoRoomUpdate& data) {
  return std::ranges::any_of(data.GetSpecificPlayers(), [](const DominoPlayer* player) {
    return player->GameData && player->GameData->IsHandEmpty();
  });
}

/// Also true for the first round.
bool HasNewRoundStarted(const DominoRoomUpdate& newData, const DominoRoomUpdate& oldData) {
  if (oldData.IsCheckingPlayers()) {
    return true;
  }
  // The round number must rise by exactly one: going from 2 to 3 starts a new round here, but
  // going from 2 to 4 does not.
  return oldData.IsInGame() && newData.GameData.value().RoundNumber == oldData.GameData.value().RoundNumber + 1;
}

}  // namespace

void DominoGameRoomUpdateProcessor::OnStart() {
  _lifecycle->AppPaused.Add(this, [this](bool isPaused) {
    // Reacts to resuming only, since the steps to skip are those that pile up during the pause.
    if (!isPaused) {
      Start(SkipDelaysAfterPause());
    }
  });
}

/// Skips the animations of events that happened while the app was paused.
Task<> DominoGameRoomUpdateProcessor::SkipDelaysAfterPause() {
  co_await NextFrame();  // until the updates that arrived during the pause have been enqueued
  _queue->CancelDelays();
}

void DominoGameRoomUpdateProcessor::FindRoomUpdateStateDifference(const Update& newData, const Update& oldData) {
  // Enqueued before the comparison, so that the handlers receive the new data ahead of the steps
  // derived from it.
  Enqueue(&Handler::OnNewRoomUpdateData, newData);
  Update lastReceivedUpdate = ExchangeLastUpdate(newData);
  // Missing old data although an update has arrived earlier means that the player has been away in
  // between. On the very first update, both are missing.
  bool wasOffline = !oldData && lastReceivedUpdate;
  if (wasOffline && lastReceivedUpdate->GameOver && newData->GameOver) {
    return;  // a reset would bring the last tiles of the game back to the table
  }
  try {
    // The comparison may throw, for example when value() finds no data. Steps enqueued before the
    // exception stay in the queue, and the reset that follows them brings the table to the new
    // state.
    EnqueueChanges(newData, oldData);
    if (wasOffline && newData->GameOver) {
      EnqueueGameOver(newData);  // EnqueueChanges has only reset the table, which doesn't show the result
    }
  } catch (const std::exception& exception) {
    LogComparisonFailure(newData, oldData, exception);
    EnqueueTableReset(newData);
  }
  // This step and the validation come last, so that they run after the moves or the reset of this
  // update.
  _queue->Enqueue(MakeStep(TilesActionsHandlers, &TileHandler::OnPostTilesAction));
  Enqueue(&Handler::OnValidateRoomState, newData);
}

void DominoGameRoomUpdateProcessor::EnqueueChanges(const Update& newData, const Update& oldData) {
  if (ShouldResetTable(newData, oldData)) {  // always true without old data
    EnqueueTableReset(newData);
    return;
  }
  if (newData->GameData) {
    // An unknown hand is passed on as an empty one.
    auto selfTiles = GetSelfPlayerData(newData).Hand.value_or(std::vector<DominoTileSchema>());
    // Enqueued ahead of the moves, so the handlers can check a pending move against the server's
    // table and hand before those moves are shown.
    _queue->Enqueue(MakeStep(StateCheckActionsHandlers, &IDominoStateCheckActionsHandler::OnValidatePendingMove,
                             newData->GameData->Table, std::move(selfTiles)));
  }
  // Checks for the transition, so that a further update of a finished game doesn't announce the
  // result again.
  if (!oldData->GameOver && newData->GameOver) {
    EnqueueGameOver(newData);
  } else if (!oldData->IsWaitingForPlayers() && newData->IsWaitingForPlayers()) {
    EnqueueTableReset(newData);
  } else if (newData->IsInGame()) {
    EnqueueGameplayChanges(newData, oldData);
  }
}

void DominoGameRoomUpdateProcessor::EnqueueGameplayChanges(const Update& newData, const Update& oldData) {
  // Must be checked before the table sizes. A new round normally starts with fewer tiles than the
  // last one ended with, which the next branch would take for updates that can't be compared.
  if (HasNewRoundStarted(*newData, *oldData)) {
    ResetState();
    _queue->Enqueue(MakeStep(DominoRoomStateActionsHandlers, &RoundHandler::OnRoundStarted, newData));
    EnqueueSelfPlayerTurnIfAny(newData);
  } else if (newData->GameData.value().Table.size() < oldData->GameData.value().Table.size()) {
    EnqueueTableReset(newData);  // no move takes tiles off the table, so the updates can't be compared
  } else {
    constexpr auto Finished = data::DominoRoomGameplayState::RoundFinished;
    // True only for the update in which the round ends, so later updates in the same state don't
    // announce the end again.
    bool hasRoundEnded = newData->GameData->State == Finished && oldData->GameData->State != Finished;
    // The order of these calls is the order in which the handlers show the events. EnqueueMoves
    // also has to come first because it updates the state that the others read: the last mover for
    // the turn, and the series of passes for EnqueuePass.
    EnqueueMoves(newData, oldData);
    int endOfRoundScore = CalculateEndOfRoundScore(newData, oldData);
    if (IsAllFives() && HasAnyTeamScored(*newData, *oldData)) {
      EnqueueScoresForMove(newData, oldData, endOfRoundScore);
    }
    EnqueuePass(newData, oldData);
    EnqueueSelfPlayerTurnIfAny(newData);
    if (hasRoundEnded) {
      EnqueueRoundEnd(newData, endOfRoundScore);
    }
  }
}

void DominoGameRoomUpdateProcessor::EnqueueMoves(const Update& newData, const Update& oldData) {
  // This check and the next are independent, because one update can contain a move by one player
  // and a draw by another.
  if (auto player = FindPlayerWhoPlayedTile(*newData, *oldData)) {
    const data::DominoTableTileSchema& tile = newData->GameData->Table.back();
    _queue->Enqueue(MakeStep(TilesActionsHandlers, &TileHandler::OnTileMove, player->id, tile.Tile,
                             tile.ConnectedToIndex, player->after.IsHandEmpty()));
    // Draws and passes leave this unchanged, so the next turn can tell whether the local player
    // also played the latest tile.
    _lastMoveIsBySelf = player->id == _room->SelfPlayerId();
    EndSeriesOfPasses();
  }
  if (auto draw = FindBoneyardDraw(*newData, *oldData, _room->SelfPlayerId())) {
    _queue->Enqueue(MakeStep(TilesActionsHandlers, &TileHandler::OnBoneyardDraw, draw->playerId,
                             draw->boneyardTileIndex, draw->tile, draw->playerState));
    EndSeriesOfPasses();
  }
}

// Returns the points for winning the round, without those for the last move. Outside All Fives,
// this is the whole gain of the winning team, or 0 if there is no winner.
int DominoGameRoomUpdateProcessor::CalculateEndOfRoundScore(const Update& newData, const Update& oldData) const {
  if (!HasAnyTeamScored(*newData, *oldData)) {
    return 0;
  }
  if (IsAllFives()) {
    return ScoreRemainingTiles(*newData);  // GetScoreGain would include the points for the last move
  }
  const DominoTeamSchema* winners = FindRoundWinners(*newData);
  return winners ? GetScoreGain(*winners, *oldData) : 0;
}

bool DominoGameRoomUpdateProcessor::IsAllFives() const {
  const data::DominoSettings* settings = _room->GameSettings();
  return settings && settings->Mode == data::DominoGameMode::AllFives;
}

/// In All Fives, teams can score points with each move. Enqueues these points, but not the points for winning the
/// round.
void DominoGameRoomUpdateProcessor::EnqueueScoresForMove(const Update& newData, const Update& oldData,
                                                         int endOfRoundScore) {
  constexpr bool IsForRound = false;
  for (const DominoTeamSchema& team : newData->GameData->Teams) {
    int totalGain = GetScoreGain(team, *oldData);
    if (totalGain <= 0) {
      continue;
    }
    bool isRoundWinner = IsRoundWinner(team);
    // Only the winners' gain contains points for the round. If their score rises from 100 to 125
    // and endOfRoundScore is 15, the move itself earned 10. For other teams endOfRoundScore is
    // ignored, which matters in the middle of a round, when it is calculated from incomplete
    // hands.
    int roundGain = isRoundWinner ? endOfRoundScore : 0;
    int moveGain = totalGain - roundGain;
    std::optional<int> serverTotal;
    if (!isRoundWinner) {  // otherwise, the total already includes the points for the round
      serverTotal = team.Score;
    }
    if (moveGain > 0) {
      _queue->Enqueue(MakeStep(DominoRoomStateActionsHandlers, &RoundHandler::OnTeamScored, moveGain, team.TeamNumber,
                               IsForRound, serverTotal));
    }
  }
  // Reaching the target score in the middle of a round ends the game, so EnqueueRoundEnd won't enqueue the results.
  auto hasEndedGameWithMove = [&](const DominoTeamSchema& team) {
    // The settings can't be null here, because this method is called only if IsAllFives() is true,
    // and that requires settings.
    return !IsRoundWinner(team) && team.Score >= _room->GameSettings()->TargetScore;
  };
  if (std::ranges::any_of(newData->GameData->Teams, hasEndedGameWithMove)) {
    EnqueueScoreResults(newData);
  }
}

// Detects a pass by the change of state, so a player who stays in the Passer state isn't announced
// twice.
void DominoGameRoomUpdateProcessor::EnqueuePass(const Update& newData, const Update& oldData) {
  constexpr auto Passer = data::DominoRoomPlayerGameplayState::Passer;
  for (const PlayerChange& player : FindPlayerChanges(*newData, *oldData)) {
    bool hasPassed = player.after.State == Passer && player.before.State != Passer;
    if (hasPassed) {
      // Passes in a row share one source, so that EnqueueRoundEnd can cut all their delays short
      // with a single call. A played or drawn tile ends the series.
      if (!_passDelayCancellation) {
        _passDelayCancellation.emplace();
      }
      _queue->Enqueue(MakeStep(DominoRoomStateActionsHandlers, &RoundHandler::OnPlayerPassed, player.id),
                      /*condition=*/nullptr, *_passDelayCancellation);
      // At most one pass is announced for each update.
      return;
    }
  }
}

void DominoGameRoomUpdateProcessor::EnqueueRoundEnd(const Update& newData, int endOfRoundScore) {
  // The round also counts as blocked if hands are unknown, because only a hand known to be empty
  // shows that a player has gone out.
  bool isBlocked = !HasPlayerGoneOut(*newData);
  if (isBlocked && _passDelayCancellation) {
    _passDelayCancellation->Cancel();  // nobody can play any more, so the last passes need no time
    // A cancelled source stays cancelled, so the next series of passes needs a new one.
    _passDelayCancellation.reset();
  }
  // While the handlers don't allow this step, the points and results enqueued below wait as well.
  _queue->Enqueue(MakeStep(DominoRoomStateActionsHandlers, &RoundHandler::OnRoundEnded, newData),
                  MakeCondition(DominoRoomStateActionsHandlers, &RoundHandler::RoundEndStartAllowed));
  // A separate step, so that it waits for the animations that OnRoundEnded starts.
  _queue->Enqueue(MakeStep(DominoRoomStateActionsHandlers, &RoundHandler::OnPostRoundEnded, newData));
  // Reported when the update is processed, not when the queue reaches the end of the round.
  _analytics->LogRoundEnded(newData->GameData->RoundNumber);
  const DominoTeamSchema* winners = FindRoundWinners(*newData);
  int score = winners ? std::max(endOfRoundScore, 0) : 0;  // 0 points are announced without a team
  int teamNumber = winners ? winners->TeamNumber : 0;
  std::optional<int> serverTotal = winners ? std::optional(winners->Score) : std::nullopt;
  constexpr bool IsForRound = true;
  _queue->Enqueue(MakeStep(DominoRoomStateActionsHandlers, &RoundHandler::OnTeamScored, score, teamNumber, IsForRound,
                           serverTotal));
  EnqueueScoreResults(newData);
}

/// Enqueues the results of a round. The results of the last round are shown only when the game is over.
void DominoGameRoomUpdateProcessor::EnqueueScoreResults(const Update& newData) {
  _queue->Enqueue(MakeStep(DominoRoomStateActionsHandlers, &RoundHandler::OnScoreResultsUpdated, newData));
  if (newData->GameData->IsLastRound) {
    // EnqueueGameOver reads this flag to show the results. ResetState clears it, so a table reset
    // before the end of the game drops them.
    _needToShowRoundScoreResults = true;
  } else {
    _queue->Enqueue(MakeStep(DominoRoomStateActionsHandlers, &RoundHandler::OnScoreResultsShown));
  }
}

void DominoGameRoomUpdateProcessor::EnqueueGameOver(const Update& newData) {
  // Has to come before ResetState, which clears the flag.
  if (_needToShowRoundScoreResults) {
    _queue->Enqueue(MakeStep(DominoRoomStateActionsHandlers, &RoundHandler::OnScoreResultsShown));
  }
  ResetState();
  EnqueueSelfPlayerTurnIfAny(newData);  // normally none, because the server ends all turns with the game
  Enqueue(&Handler::OnGameOver, newData, &Handler::GameOverStartAllowed);
  // Analytics expects both events, even if EnqueueRoundEnd has already reported the round.
  _analytics->LogRoundEnded(newData->GameData.value().RoundNumber);
  _analytics->LogGameEnded();
  // Has its own condition, so the handlers can hold back the results after the game-over step has
  // run.
  Enqueue(&Handler::OnGameResults, newData, &Handler::GameResultsStartAllowed);
}

// Clears what was remembered from earlier updates. It applies to a new round, a table reset and
// the end of the game, after which the old moves and passes no longer matter.
void DominoGameRoomUpdateProcessor::ResetState() {
  _lastMoveIsBySelf = false;
  _needToShowRoundScoreResults = false;
  EndSeriesOfPasses();
}

void DominoGameRoomUpdateProcessor::EnqueueTableReset(const Update& newData) {
  // Comes before the turn is enqueued, so that a move from before the reset isn't reported as the
  // local player's last one.
  ResetState();
  Enqueue(&Handler::OnTableCreatedOrReset, newData);
  EnqueueSelfPlayerTurnIfAny(newData);
}

/// Notifies the handlers if the local player has to play or draw a tile.
void DominoGameRoomUpdateProcessor::EnqueueSelfPlayerTurnIfAny(const Update& newData) {
  using enum data::DominoRoomPlayerGameplayState;
  const data::DominoRoomPlayerGameData* player = newData->GetPlayerGameDataById(_room->SelfPlayerId());
  // Without game data for the local player there is no turn to announce.
  if (!player) {
    return;
  }
  if (player->State == Leader || player->State == Attacker) {
    _queue->Enqueue(MakeStep(TilesActionsHandlers, &TileHandler::OnSelfPlayerMoveWaitingStarted,
                             player->State == Leader, _lastMoveIsBySelf));
  } else if (player->State == BoneyardDrawer) {
    const std::vector<DominoTileSchema>& nextTiles = newData->GameData.value().BoneyardFate;
    _queue->Enqueue(MakeStep(TilesActionsHandlers, &TileHandler::OnBoneyardShow, nextTiles));
  }
}

}  // namespace client
