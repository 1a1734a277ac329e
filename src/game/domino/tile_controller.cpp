#include "tile_controller.h"

#include "domino_presets_service.h"
#include "room/delayable_action_queue.h"
#include "services/sounds/sound_type.h"
#include "services/sounds/sounds_and_vibrations.h"

namespace client {

void TileController::OnCreate() {
  _processor->TilesActionsHandlers.Add(this);
  _processor->RoomStateActionsHandlers.Add(this);
  _processor->DominoRoomStateActionsHandlers.Add(this);
  _table->TileRolledBack.Add(this, [this](Tile& tile) { _hand->AddTile(tile); });
}

void TileController::OnLateUpdate() {
  _table->UpdatePosition();
  _hand->UpdatePosition();
  _boneyard->UpdatePosition();
  std::ranges::for_each(_opponents, &PlayerTilesZone::UpdatePosition);
}

void TileController::FastForwardPlayersAnimation() {
  RoundAnnouncementCancelled.Raise();
  _hand->FastForwardAnimation();
  std::ranges::for_each(_opponents, &PlayerTilesZone::FastForwardAnimation);
}

void TileController::AddPlayersDelay(float seconds) {
  _queue->AccumulateDelay(seconds, this, [this] { FastForwardPlayersAnimation(); });
}

void TileController::AddTableDelay(float seconds) {
  _queue->AccumulateDelay(seconds, this, [this] { _table->FastForwardAnimation(); });
}

Tile& TileController::SpawnTile(const data::DominoTileSchema& values) {
  auto& tile = Make<Tile>(GetNode());
  tile.SetValues(values);
  return tile;
}

PlayerTilesZone* TileController::FindOpponentZone(std::int64_t playerId) const {
  auto zone = std::ranges::find(_opponents, std::optional(playerId), &PlayerTilesZone::PlayerId);
  if (zone != _opponents.end()) {
    return *zone;
  }
  LogError("Unable to find player tile zone for {0}", playerId);
  return nullptr;
}

// Table reset.

void TileController::ResetZones(const Update& update) {
  _table->CancelMovePending();
  _table->Clear(false, true);
  _table->Init(_room->GameSettings() ? _room->GameSettings()->Mode : data::DominoGameMode::Classic);
  if (update->GameData) {
    for (const data::DominoTableTileSchema& tableTile : update->GameData->Table) {
      _table->AddTile(SpawnTile(tableTile.Tile), tableTile.ConnectedToIndex.value_or(-1),
                      TableTilesZone::TileAdditionAnimationType::None, false);
    }
  }
  ResetPicks(update);
  ResetBoneyard(update);
  _hand->Clear(false, true);
  for (PlayerTilesZone* zone : _opponents) {
    zone->Clear(false, true);
  }
  for (const Player* player : update->GetSpecificPlayers()) {
    if (player->GameData) {
      FillHand(*player);
    }
  }
}

/// Keeps the unconfirmed picks if the round is still the same.
void TileController::ResetPicks(const Update& update) {
  std::optional<int> roundNumber;
  if (update->GameData) {
    roundNumber = update->GameData->RoundNumber;
  }
  std::pair round{update->GameId, roundNumber};
  if (std::exchange(_lastResetRound, round) != round) {
    _unconfirmedPicks.clear();
  }
  _boneyardTilesToPick.clear();
  while (!_unconfirmedPicks.empty() && ContainsTile(update, _unconfirmedPicks.front().Tile)) {
    _unconfirmedPicks.pop_front();
  }
}

void TileController::ResetBoneyard(const Update& update) {
  std::vector<bool> emptySlots;
  if (update->GameData) {
    std::ranges::transform(update->GameData->Boneyard, std::back_inserter(emptySlots),
                           &data::DominoBoneyardSlotSchema::IsEmpty);
  }
  for (const UnconfirmedBoneyardPickInfo& pick : _unconfirmedPicks) {
    emptySlots.at(static_cast<std::size_t>(pick.Index)) = true;  // the tile is already in the hand
  }
  _boneyard->Init(emptySlots);
  auto* self = update->GetPlayerGameDataById(_room->SelfPlayerId().value_or(0));
  if (!self || self->State != data::DominoRoomPlayerGameplayState::BoneyardDrawer) {
    _boneyard->Close();  // the update with the last draw may have been missed
  }
}

void TileController::FillHand(const Player& player) {
  std::vector<Tile*> tiles;
  if (player.Id != _room->SelfPlayerId()) {
    if (PlayerTilesZone* zone = FindOpponentZone(player.Id)) {
      for (int i = 0; i < player.GameData->HandSize; ++i) {
        tiles.push_back(&SpawnTile());
      }
      zone->AddTiles(tiles);
    }
  } else if (player.GameData->Hand) {
    for (const data::DominoTileSchema& values : *player.GameData->Hand) {
      tiles.push_back(&SpawnTile(values));
    }
    for (const UnconfirmedBoneyardPickInfo& pick : _unconfirmedPicks) {
      tiles.push_back(&SpawnTile(pick.Tile));
    }
    _hand->AddTiles(tiles);
  }
}

// Rounds.

void TileController::OnRoundStarted(const Update& update) {
  ResetZones(update);
  float seconds = _hand->AnimateDealing();
  PlayDealingSounds(_hand->GetTileCount());
  for (PlayerTilesZone* zone : _opponents) {
    seconds = std::max(seconds, zone->AnimateDealing());
  }
  RoundAnnounced.Raise(update->GameData->RoundNumber);
  AddPlayersDelay(seconds);
}

void TileController::PlayDealingSounds(int count) {
  const TilesDealing& dealing = _presets->TilesMovementPresets.Dealing;
  for (int i = 0; i < count; ++i) {
    _sounds->PlayDelayedSound(SoundType::DominoOnTileDealt,
                              dealing.SoundDelay + dealing.PosYDelayPerTile * static_cast<float>(i));
  }
}

bool TileController::RoundEndStartAllowed() {
  return Loop::Current().GameTime.Now() - _lastMoveTime >=
         _presets->TilesMovementPresets.DominoMinTimeBetweenMoveAndRoundEnd;
}

void TileController::OnPostRoundEnded(const Update& update) {
  ClearPicks();
  _table->CancelMovePending();
  float clearSeconds = _table->Clear(true, false);
  AddTableDelay(clearSeconds);
  float stagger = _presets->TilesMovementPresets.DelayBetweenPlayersReveal;
  float delay = clearSeconds;
  float maxRevealSeconds = 0;
  for (const Player* player : update->GetSpecificPlayers()) {
    if (player->GameData && player->GameData->Hand) {
      maxRevealSeconds = std::max(maxRevealSeconds, RevealHand(update, *player, delay));
    }
    delay += stagger;
  }
  AddPlayersDelay(maxRevealSeconds + stagger * static_cast<float>(_room->GameSettings()->Seats - 1));
}

float TileController::RevealHand(const Update& update, const Player& player, float delay) {
  Colour colour = PipSumColourOf(update, player);
  if (player.Id == _room->SelfPlayerId()) {
    return _hand->RevealTiles(colour, delay);
  }
  PlayerTilesZone* zone = FindOpponentZone(player.Id);
  if (!zone) {
    return 0;
  }
  zone->SetValues(*player.GameData->Hand);
  return zone->RevealTiles(colour, delay);
}

/// Returns the background colour of a hand's pip sums. The losers' pips count for the winners, so the colour shows
/// whether this player's team gets the points.
Colour TileController::PipSumColourOf(const Update& update, const Player& player) const {
  const RevealedTileSumColorPresets& colours = _presets->RevealedTileSumColorPresets;
  const std::vector<data::DominoTeamSchema>& teams = update->GameData->Teams;
  auto hasWon = [](const data::DominoTeamSchema& team) {
    return team.State == data::DominoRoomTeamGameplayState::RoundWinners;
  };
  auto winner = std::ranges::find_if(teams, hasWon);
  if (std::ranges::count_if(teams, hasWon) != 1 || player.GameData->TeamNumber == winner->TeamNumber) {
    return colours.NonScoredPointsColor;
  }
  auto* self = update->GetPlayerGameDataById(_room->SelfPlayerId().value_or(0));
  return self && self->TeamNumber == winner->TeamNumber ? colours.ScoredPointsColorOnWin
                                                        : colours.ScoredPointsColorOnLose;
}

void TileController::OnScoreResultsShown() { ClearTiles(_table->Clear(true, true), true, false); }

void TileController::OnGameOver(const Update&) {
  ClearPicks();
  _table->CancelMovePending();
  ClearTiles(_table->Clear(true, false), false, true);
}

void TileController::ClearTiles(float clearAnimDuration, bool skipAnimDelays, bool addDelay) {
  const TilesClearing& clearing = _presets->TilesMovementPresets.Clearing;
  int maxTileCount = _hand->GetTileCount();
  clearAnimDuration = std::max(clearAnimDuration, _hand->Clear(true, skipAnimDelays));
  for (PlayerTilesZone* zone : _opponents) {
    maxTileCount = std::max(maxTileCount, zone->GetTileCount());
    clearAnimDuration = std::max(clearAnimDuration, zone->Clear(true, skipAnimDelays));
  }
  for (int i = 0; i < maxTileCount; ++i) {
    _sounds->PlayDelayedSound(SoundType::DominoOnTileDiscard, (skipAnimDelays ? 0 : clearing.StartDelay) +
                                                                  clearing.DelayPerTile * static_cast<float>(i));
  }
  AddPlayersDelay(addDelay ? clearAnimDuration : 0);
}

// Moves.

/// Takes any tile from the opponent's hand, because all of them are face down.
Tile& TileController::TakeOpponentTile(std::int64_t playerId) {
  PlayerTilesZone* zone = FindOpponentZone(playerId);
  if (!zone || zone->Tiles().empty()) {
    return SpawnTile();
  }
  Tile& tile = *zone->Tiles().front();
  zone->RemoveTile(tile);
  return tile;
}

void TileController::OnTileMove(std::int64_t playerId, const data::DominoTileSchema& values,
                                std::optional<int> parentTileIndex, bool finalMove) {
  using enum TableTilesZone::TileAdditionAnimationType;
  const TilesMovementPresets& presets = _presets->TilesMovementPresets;
  int parent = parentTileIndex.value_or(-1);
  if (playerId != _room->SelfPlayerId()) {
    Tile& tile = TakeOpponentTile(playerId);
    tile.SetValues(values);
    AddTableDelay(_table->AddTile(tile, parent, FromOpponentHand, finalMove));
  } else if (Tile* tile = _hand->TryGetTile(values)) {
    _hand->RemoveTile(*tile);
    AddTableDelay(_table->AddTile(*tile, parent, FromSelfHand, finalMove));
  } else {
    LogInfo("Skipping self player tile move");
    _queue->AccumulateDelay(presets.DelayAfterTileMove);
  }
  if (_table->GetTileCount() == 1) {
    _queue->AccumulateDelay(presets.FirstMoveAdditionalDelay);
  }
  _lastMoveTime = Loop::Current().GameTime.Now();
}

// Drawing tiles.

void TileController::ClearPicks() {
  _boneyardTilesToPick.clear();
  _unconfirmedPicks.clear();
}

bool TileController::ContainsTile(const Update& update, const data::DominoTileSchema& tile) const {
  auto* self = update->GetPlayerGameDataById(_room->SelfPlayerId().value_or(0));
  if (!update->GameData || !self || !self->Hand) {
    return false;
  }
  const std::vector<data::DominoTableTileSchema>& table = update->GameData->Table;
  return std::ranges::find(table, tile, &data::DominoTableTileSchema::Tile) != table.end() ||
         std::ranges::find(*self->Hand, tile) != self->Hand->end();
}

void TileController::OnBoneyardShow(const std::vector<data::DominoTileSchema>& boneyardFate) {
  for (const data::DominoTileSchema& tile : boneyardFate) {
    bool isPicked =
        std::ranges::find(_unconfirmedPicks, tile, &UnconfirmedBoneyardPickInfo::Tile) != _unconfirmedPicks.end();
    if (!isPicked && std::ranges::find(_boneyardTilesToPick, tile) == _boneyardTilesToPick.end()) {
      _boneyardTilesToPick.push_back(tile);
    }
  }
}

bool TileController::TrySpeculativeBoneyardPick(int index) {
  bool isPicked =
      std::ranges::find(_unconfirmedPicks, index, &UnconfirmedBoneyardPickInfo::Index) != _unconfirmedPicks.end();
  Tile* tile = isPicked || _boneyardTilesToPick.empty() ? nullptr : _boneyard->PickTile(index);
  if (!tile) {
    return false;
  }
  tile->SetValues(_boneyardTilesToPick.front());
  _boneyardTilesToPick.pop_front();
  _unconfirmedPicks.push_back({tile->Values(), index});
  _hand->AddTileFromBoneyard(*tile);
  return true;
}

std::optional<int> TileController::PeekNextUnconfirmedUnsentBoneyardPickedTile() const {
  bool hasNext = !_unconfirmedPicks.empty() && !_unconfirmedPicks.front().Sent;
  return hasNext ? std::optional(_unconfirmedPicks.front().Index) : std::nullopt;
}

void TileController::MarkSpeculativeBoneyardPickSent(int index) {
  if (!_unconfirmedPicks.empty() && _unconfirmedPicks.front().Index == index) {
    _unconfirmedPicks.front().Sent = true;
  }
}

void TileController::OnBoneyardDraw(std::int64_t playerId, int boneyardTileIndex,
                                    const std::optional<data::DominoTileSchema>& values,
                                    data::DominoRoomPlayerGameplayState) {
  bool isSelf = playerId == _room->SelfPlayerId();
  if (isSelf && !_unconfirmedPicks.empty()) {
    UnconfirmedBoneyardPickInfo pick = _unconfirmedPicks.front();
    _unconfirmedPicks.pop_front();
    if (values != pick.Tile || boneyardTileIndex != pick.Index) {
      LogError("Speculative boneyard pick mismatch! Expected tile {0} at index {1}, got tile {2} at index {3}",
               pick.Tile.ToText(), pick.Index, values ? values->ToText() : "|", boneyardTileIndex);
      ClearPicks();
      ResetZones(_presentedRoom->RoomUpdateData());  // the hand shows tiles that the player does not have
    }
    return;
  }
  Tile* drawnTile = _boneyard->PickTile(boneyardTileIndex);
  Tile& tile = drawnTile ? *drawnTile : SpawnTile();
  if (values) {
    tile.SetValues(*values);
  }
  if (isSelf) {
    std::erase(_boneyardTilesToPick, tile.Values());  // the server has drawn it, because the player's time ran out
    _hand->AddTileFromBoneyard(tile);
  } else if (PlayerTilesZone* zone = FindOpponentZone(playerId)) {
    zone->AddTile(tile);
  } else {
    tile.Destroy();
  }
}

}  // namespace client
