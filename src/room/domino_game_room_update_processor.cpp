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

/// A player before an update and after it.
struct PlayerChange {
  std::int64_t id;
  const data::DominoRoomPlayerGameData& before;
  const data::DominoRoomPlayerGameData& after;
};

/// Leaves out who has only come with the new update.
std::vector<PlayerChange> FindPlayerChanges(const DominoRoomUpdate& newData, const DominoRoomUpdate& oldData) {
  std::vector<PlayerChange> changes;
  for (const DominoPlayer* player : newData.GetSpecificPlayers()) {
    const data::DominoRoomPlayerGameData* before = oldData.GetPlayerGameDataById(player->Id);
    if (before && player->GameData) {
      changes.push_back({player->Id, *before, *player->GameData});
    }
  }
  return changes;
}

std::optional<PlayerChange> FindPlayerWhoLaid(const DominoRoomUpdate& newData, const DominoRoomUpdate& oldData) {
  if (newData.GameData->Table.size() == oldData.GameData->Table.size() + 1) {
    for (const PlayerChange& player : FindPlayerChanges(newData, oldData)) {
      if (player.before.HandSize == player.after.HandSize + 1) {
        return player;
      }
    }
  }
  return {};
}

struct BoneyardDraw {
  std::int64_t playerId;
  int boneyardTileIndex;
  std::optional<DominoTileSchema> tile;
  data::DominoRoomPlayerGameplayState playerState;
};

std::optional<DominoTileSchema> FindNewTile(const PlayerChange& player) {
  std::vector<DominoTileSchema> before = player.before.Hand.value_or(std::vector<DominoTileSchema>());
  for (const DominoTileSchema& tile : player.after.Hand.value()) {
    if (std::ranges::find(before, tile) == before.end()) {
      return tile;
    }
  }
  return {};
}

std::optional<BoneyardDraw> FindBoneyardDraw(const DominoRoomUpdate& newData, const DominoRoomUpdate& oldData,
                                             std::optional<std::int64_t> selfPlayerId) {
  const std::vector<data::DominoBoneyardSlotSchema>& before = oldData.GameData->Boneyard;
  const std::vector<data::DominoBoneyardSlotSchema>& after = newData.GameData->Boneyard;
  for (std::size_t i = 0; before.size() == after.size() && i < after.size(); ++i) {
    if (before[i].IsEmpty || !after[i].IsEmpty) {
      continue;
    }
    for (const PlayerChange& player : FindPlayerChanges(newData, oldData)) {
      if (player.after.HandSize != player.before.HandSize + 1) {
        continue;
      }
      bool isSelf = player.id == selfPlayerId;
      std::optional<DominoTileSchema> tile = isSelf ? FindNewTile(player) : std::nullopt;
      if (tile || !isSelf) {
        return BoneyardDraw{player.id, static_cast<int>(i), tile, player.after.State};
      }
    }
  }
  return {};
}

/// What a team has won since the last update.
int Gain(const DominoTeamSchema& team, const DominoRoomUpdate& oldData) {
  const DominoTeamSchema* before = oldData.GameData->GetTeam(team.TeamNumber);
  return team.Score - (before ? before->Score : 0);
}

bool IsRoundWinner(const DominoTeamSchema& team) {
  return team.State == data::DominoRoomTeamGameplayState::RoundWinners;
}

const DominoTeamSchema* FindRoundWinners(const DominoRoomUpdate& data) {
  auto found = std::ranges::find_if(data.GameData->Teams, IsRoundWinner);
  return found == data.GameData->Teams.end() ? nullptr : &*found;
}

/// What the hands have brought to the winner of a round of All Fives, as far as they are known.
int HandScore(const DominoRoomUpdate& update) {
  std::vector<int> hands;
  bool hasEverybodyTiles = true;
  for (const DominoPlayer* player : update.GetSpecificPlayers()) {
    bool isKnown = player->GameData && player->GameData->Hand;
    hasEverybodyTiles = hasEverybodyTiles && isKnown && !player->GameData->Hand->empty();
    if (isKnown) {
      hands.push_back(data::CountPips(*player->GameData->Hand));
    }
  }
  if (hands.empty()) {
    throw std::runtime_error("No hand is known");
  }
  return data::CountHandsInFives(hands, !hasEverybodyTiles);
}

bool HasNobodyGoneOut(const DominoRoomUpdate& data) {
  return std::ranges::none_of(data.GetSpecificPlayers(), [](const DominoPlayer* player) {
    return player->GameData && player->GameData->IsHandEmpty();
  });
}

}  // namespace

void DominoGameRoomUpdateProcessor::OnStart() {
  _lifecycle->AppPaused.Add(this, [this](bool isPaused) {
    if (!isPaused) {
      Start(HurryAfterPause());
    }
  });
}

/// What has happened while nobody looked is not played slowly.
Task<> DominoGameRoomUpdateProcessor::HurryAfterPause() {
  co_await NextFrame();
  _queue->CancelDelays();
}

void DominoGameRoomUpdateProcessor::FindRoomUpdateStateDifference(const Update& newData, const Update& oldData) {
  Enqueue(&Handler::OnNewRoomUpdateData, newData);
  Update last = FindLastOfGame(newData);
  try {
    FindDifference(newData, oldData);
    if (!oldData && last && !last->GameOver && newData->GameOver) {
      EndGame(newData);  // which happened while the line was down
    }
  } catch (const std::exception& failure) {
    LogFailure(newData, oldData, failure);
    ResetTable(newData);
  }
  _queue->Enqueue(Call(TilesActionsHandlers, &ITiles::OnPostTilesAction));
  Enqueue(&Handler::OnValidateRoomState, newData);
}

void DominoGameRoomUpdateProcessor::FindDifference(const Update& newData, const Update& oldData) {
  if (!oldData || (!oldData->GameId.empty() && newData->GameId.empty())) {
    ResetTable(newData);
    return;
  }
  if (newData->GameData) {
    _queue->Enqueue(Call(StateCheckActionsHandlers, &IDominoStateCheckActionsHandler::OnValidatePendingMove,
                         newData->GameData->Table, SelfPlayer(newData).Hand.value_or(std::vector<DominoTileSchema>())));
  }
  if (!oldData->GameOver && newData->GameOver) {
    EndGame(newData);
  } else if (!oldData->IsWaitingForPlayers() && newData->IsWaitingForPlayers()) {
    ResetTable(newData);
  } else if (newData->IsInGame()) {
    FindGameplayDifference(newData, oldData);
  }
}

void DominoGameRoomUpdateProcessor::FindGameplayDifference(const Update& newData, const Update& oldData) {
  bool isNewRound =
      oldData->IsCheckingPlayers() ||
      (oldData->IsInGame() && newData->GameData.value().RoundNumber == oldData->GameData.value().RoundNumber + 1);
  if (isNewRound) {
    ResetState();
    _queue->Enqueue(Call(DominoRoomStateActionsHandlers, &IRounds::OnRoundStarted, newData));
    TellSelfPlayerState(newData);
  } else if (newData->GameData.value().Table.size() < oldData->GameData.value().Table.size()) {
    ResetTable(newData);
  } else {
    FindMoves(newData, oldData);
    int endOfRoundScore = CalculateScore(newData, oldData);
    FindPass(newData, oldData);
    TellSelfPlayerState(newData);
    constexpr auto Finished = data::DominoRoomGameplayState::RoundFinished;
    if (newData->GameData->State == Finished && oldData->GameData->State != Finished) {
      EndRound(newData, endOfRoundScore);
    }
  }
}

void DominoGameRoomUpdateProcessor::FindMoves(const Update& newData, const Update& oldData) {
  if (auto player = FindPlayerWhoLaid(*newData, *oldData)) {
    const data::DominoTableTileSchema& tile = newData->GameData->Table.back();
    _queue->Enqueue(Call(TilesActionsHandlers, &ITiles::OnTileMove, player->id, tile.Tile, tile.ConnectedToIndex,
                         player->after.IsHandEmpty()));
    _lastMoveIsBySelf = player->id == _room->SelfPlayerId();
    _passes.reset();
  }
  if (auto draw = FindBoneyardDraw(*newData, *oldData, _room->SelfPlayerId())) {
    _queue->Enqueue(Call(TilesActionsHandlers, &ITiles::OnBoneyardDraw, draw->playerId, draw->boneyardTileIndex,
                         draw->tile, draw->playerState));
    _passes.reset();
  }
}

int DominoGameRoomUpdateProcessor::CalculateScore(const Update& newData, const Update& oldData) {
  auto hasWon = [&](const DominoTeamSchema& team) { return Gain(team, *oldData) > 0; };
  if (std::ranges::none_of(newData->GameData->Teams, hasWon)) {
    return 0;
  }
  const data::DominoSettings* settings = _room->GameSettings();
  if (!settings || settings->Mode != data::DominoGameMode::AllFives) {
    const DominoTeamSchema* winners = FindRoundWinners(*newData);
    return winners ? Gain(*winners, *oldData) : 0;
  }
  int endOfRoundScore = HandScore(*newData);
  bool isTargetReached = false;
  for (const DominoTeamSchema& team : newData->GameData->Teams) {
    bool isRoundWinner = IsRoundWinner(team);
    int gain = Gain(team, *oldData) - (isRoundWinner ? endOfRoundScore : 0);
    if (gain > 0 && hasWon(team)) {
      std::optional<int> syncScore = isRoundWinner ? std::nullopt : std::optional(team.Score);
      _queue->Enqueue(
          Call(DominoRoomStateActionsHandlers, &IRounds::OnTeamScored, gain, team.TeamNumber, false, syncScore));
    }
    isTargetReached = isTargetReached || (!isRoundWinner && team.Score >= settings->TargetScore);
  }
  if (isTargetReached) {
    ShowScoreResults(newData);
  }
  return endOfRoundScore;
}

void DominoGameRoomUpdateProcessor::FindPass(const Update& newData, const Update& oldData) {
  constexpr auto Passer = data::DominoRoomPlayerGameplayState::Passer;
  for (const PlayerChange& player : FindPlayerChanges(*newData, *oldData)) {
    if (player.after.State == Passer && player.before.State != Passer) {
      if (!_passes) {
        _passes.emplace();
      }
      _queue->Enqueue(Call(DominoRoomStateActionsHandlers, &IRounds::OnPlayerPassed, player.id), nullptr, *_passes);
      return;
    }
  }
}

void DominoGameRoomUpdateProcessor::EndRound(const Update& newData, int endOfRoundScore) {
  if (_passes && HasNobodyGoneOut(*newData)) {
    _passes->Cancel();
    _passes.reset();
  }
  _queue->Enqueue(Call(DominoRoomStateActionsHandlers, &IRounds::OnRoundEnded, newData),
                  AskAll(DominoRoomStateActionsHandlers, &IRounds::RoundEndStartAllowed));
  _queue->Enqueue(Call(DominoRoomStateActionsHandlers, &IRounds::OnPostRoundEnded, newData));
  _analService->LogRoundEnded(newData->GameData->RoundNumber);
  const DominoTeamSchema* winners = FindRoundWinners(*newData);
  int score = winners ? std::max(endOfRoundScore, 0) : 0;
  std::optional<int> syncScore = winners ? std::optional(winners->Score) : std::nullopt;
  _queue->Enqueue(Call(DominoRoomStateActionsHandlers, &IRounds::OnTeamScored, score, winners ? winners->TeamNumber : 0,
                       true, syncScore));
  ShowScoreResults(newData);
}

/// Those of the last round wait until the game is over.
void DominoGameRoomUpdateProcessor::ShowScoreResults(const Update& newData) {
  _queue->Enqueue(Call(DominoRoomStateActionsHandlers, &IRounds::OnScoreResultsUpdated, newData));
  if (newData->GameData->IsLastRound) {
    _needToShowRoundScoreResults = true;
  } else {
    _queue->Enqueue(Call(DominoRoomStateActionsHandlers, &IRounds::OnScoreResultsShown));
  }
}

void DominoGameRoomUpdateProcessor::EndGame(const Update& newData) {
  if (_needToShowRoundScoreResults) {
    _queue->Enqueue(Call(DominoRoomStateActionsHandlers, &IRounds::OnScoreResultsShown));
  }
  ResetState();
  TellSelfPlayerState(newData);
  Enqueue(&Handler::OnGameOver, newData, &Handler::GameOverStartAllowed);
  _analService->LogRoundEnded(newData->GameData.value().RoundNumber);
  _analService->LogGameEnded();
  Enqueue(&Handler::OnGameResults, newData, &Handler::GameResultsStartAllowed);
}

/// Passes that are still to be shown take their time.
void DominoGameRoomUpdateProcessor::ResetState() {
  _lastMoveIsBySelf = false;
  _needToShowRoundScoreResults = false;
  _passes.reset();
}

void DominoGameRoomUpdateProcessor::ResetTable(const Update& newData) {
  ResetState();
  Enqueue(&Handler::OnTableCreatedOrReset, newData);
  TellSelfPlayerState(newData);
}

/// Tells the player whose turn it is that he has to lay or to draw.
void DominoGameRoomUpdateProcessor::TellSelfPlayerState(const Update& newData) {
  using enum data::DominoRoomPlayerGameplayState;
  std::optional<std::int64_t> id = _room->SelfPlayerId();
  const data::DominoRoomPlayerGameData* player = id ? newData->GetPlayerGameDataById(*id) : nullptr;
  if (!player) {
    return;
  }
  if (player->State == Leader || player->State == Attacker) {
    _queue->Enqueue(Call(TilesActionsHandlers, &ITiles::OnSelfPlayerMoveWaitingStarted, player->State == Leader,
                         _lastMoveIsBySelf));
  } else if (player->State == BoneyardDrawer) {
    _queue->Enqueue(Call(TilesActionsHandlers, &ITiles::OnBoneyardShow, newData->GameData.value().BoneyardFate));
  }
}

}  // namespace client
