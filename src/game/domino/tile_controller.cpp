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
  _table->TileTakenBack.Add(this, [this](Tile& tile) { _hand->AddTile(tile); });
}

void TileController::OnLateUpdate() {
  _table->KeepPlace();
  _hand->KeepPlace();
  _boneyard->KeepPlace();
  std::ranges::for_each(_opponents, &PlayerTilesZone::KeepPlace);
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

// The whole table.

void TileController::ResetZones(const Update& update) {
  _table->CancelMovePending();
  _table->Clear(false, true);
  _table->Init(_room->GameSettings() ? _room->GameSettings()->Mode : data::DominoGameMode::Classic);
  if (update->GameData) {
    for (const data::DominoTableTileSchema& laid : update->GameData->Table) {
      _table->AddTile(SpawnTile(laid.Tile), laid.ConnectedToIndex.value_or(-1),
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

/// In the same round the player keeps what he has drawn, as far as the server does not show it yet.
void TileController::ResetPicks(const Update& update) {
  std::optional<int> roundNumber;
  if (update->GameData) {
    roundNumber = update->GameData->RoundNumber;
  }
  std::pair round{update->GameId, roundNumber};
  if (std::exchange(_savedRound, round) != round) {
    _unconfirmedPicks.clear();
  }
  _boneyardTilesToPick.clear();
  while (!_unconfirmedPicks.empty() && IsShownBy(update, _unconfirmedPicks.front().Tile)) {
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
    emptySlots.at(static_cast<std::size_t>(pick.Index)) = true;  // the tile is in the hand
  }
  _boneyard->Init(emptySlots);
  auto* self = update->GetPlayerGameDataById(_room->SelfPlayerId().value_or(0));
  if (!self || self->State != data::DominoRoomPlayerGameplayState::BoneyardDrawer) {
    _boneyard->Close();  // the last draw may not have been told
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
  PlayDealing(_hand->GetTileCount());
  for (PlayerTilesZone* zone : _opponents) {
    seconds = std::max(seconds, zone->AnimateDealing());
  }
  RoundAnnounced.Raise(update->GameData->RoundNumber);
  AddPlayersDelay(seconds);
}

/// One hears each tile of the player's own.
void TileController::PlayDealing(int count) {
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
  ForgetPicks();
  _table->CancelMovePending();
  float clearing = _table->Clear(true, false);
  AddTableDelay(clearing);
  float stagger = _presets->TilesMovementPresets.DelayBetweenPlayersReveal;
  float delay = clearing;
  float longest = 0;
  for (const Player* player : update->GetSpecificPlayers()) {
    if (player->GameData && player->GameData->Hand) {
      longest = std::max(longest, RevealHand(update, *player, delay));
    }
    delay += stagger;
  }
  AddPlayersDelay(longest + stagger * static_cast<float>(_room->GameSettings()->Seats - 1));
}

float TileController::RevealHand(const Update& update, const Player& player, float delay) {
  Colour colour = SumColorOf(update, player);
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

/// Points that go to the winners are good news for some, and bad for others.
Colour TileController::SumColorOf(const Update& update, const Player& player) const {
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
  ForgetPicks();
  _table->CancelMovePending();
  ClearTiles(_table->Clear(true, false), false, true);
}

void TileController::ClearTiles(float clearAnimDuration, bool skipAnimDelays, bool addDelay) {
  const TilesClearing& clearing = _presets->TilesMovementPresets.Clearing;
  int most = _hand->GetTileCount();
  clearAnimDuration = std::max(clearAnimDuration, _hand->Clear(true, skipAnimDelays));
  for (PlayerTilesZone* zone : _opponents) {
    most = std::max(most, zone->GetTileCount());
    clearAnimDuration = std::max(clearAnimDuration, zone->Clear(true, skipAnimDelays));
  }
  for (int i = 0; i < most; ++i) {
    _sounds->PlayDelayedSound(SoundType::DominoOnTileDiscard, (skipAnimDelays ? 0 : clearing.StartDelay) +
                                                                  clearing.DelayPerTile * static_cast<float>(i));
  }
  AddPlayersDelay(addDelay ? clearAnimDuration : 0);
}

// Moves.

/// What somebody else lays was not known before.
Tile& TileController::TakeTileOf(std::int64_t playerId) {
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
    Tile& tile = TakeTileOf(playerId);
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

// Draws.

void TileController::ForgetPicks() {
  _boneyardTilesToPick.clear();
  _unconfirmedPicks.clear();
}

bool TileController::IsShownBy(const Update& update, const data::DominoTileSchema& tile) const {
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
      ForgetPicks();
      ResetZones(_presentedRoom->RoomUpdateData());  // the hand shows tiles that the player does not have
    }
    return;
  }
  Tile* drawn = _boneyard->PickTile(boneyardTileIndex);
  Tile& tile = drawn ? *drawn : SpawnTile();
  if (values) {
    tile.SetValues(*values);
  }
  if (isSelf) {
    std::erase(_boneyardTilesToPick, tile.Values());  // drawn for the player, as his time was over
    _hand->AddTileFromBoneyard(tile);
  } else if (PlayerTilesZone* zone = FindOpponentZone(playerId)) {
    zone->AddTile(tile);
  } else {
    tile.Destroy();
  }
}

}  // namespace client
