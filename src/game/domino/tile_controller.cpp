/*
 * Turns the room's game events into tile movements between the boneyard, the hands and the table.
 * Each handler changes the zones at once and then adds the length of the animation to the action
 * queue, along with a callback that fast-forwards it if it is skipped. The local player can be
 * ahead of the server, with a tile already played on the table or drawn from the boneyard, so
 * handlers for that player's events first check whether the step has been shown. A full reset
 * rebuilds the zones from a room update and adds the draws that are still unconfirmed.
 */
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
  // The same tile object goes back to the hand, so a rejected move needs no new tile.
  _table->TileRolledBack.Add(this, [this](Tile& tile) { _ownHand->AddTile(tile); });
}

void TileController::OnLateUpdate() {
  _table->UpdatePosition();
  _ownHand->UpdatePosition();
  _boneyard->UpdatePosition();
  std::ranges::for_each(_opponents, &PlayerTilesZone::UpdatePosition);
}

void TileController::FastForwardPlayersAnimation() {
  RoundAnnouncementCancelled.Raise();
  _ownHand->FastForwardAnimation();
  std::ranges::for_each(_opponents, &PlayerTilesZone::FastForwardAnimation);
}

void TileController::AddDelayForHandAnimations(float seconds) {
  _queue->AccumulateDelay(seconds, this, /*skip=*/[this] { FastForwardPlayersAnimation(); });
}

void TileController::AddDelayForTableAnimation(float seconds) {
  _queue->AccumulateDelay(seconds, this, /*skip=*/[this] { _table->FastForwardAnimation(); });
}

Tile& TileController::SpawnTile(const data::DominoTileSchema& values) {
  auto& tile = Make<Tile>(GetNode());
  tile.SetValues(values);
  return tile;
}

// Returns null after logging if no opponent zone has this player, so each caller needs a fallback.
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
  // The pending state refers to a tile that is about to be cleared, so it ends first.
  _table->CancelMovePending();
  _table->Clear(ClearAnimation::None);
  _table->Init(_room->GameSettings() ? _room->GameSettings()->Mode : data::DominoGameMode::Classic);
  if (update->GameData) {
    // Tiles are added in table order, because each one names its parent by index; a tile without a
    // parent gets -1.
    for (const data::DominoTableTileSchema& tableTile : update->GameData->Table) {
      _table->AddTile(SpawnTile(tableTile.Tile), tableTile.ConnectedToIndex.value_or(-1),
                      TableTilesZone::TileAdditionAnimationType::None, /*finalMove=*/false);
    }
  }
  // Has to come before the boneyard and the hand are filled, since both read the unconfirmed
  // picks.
  _picks.SyncWith(*update, _room->SelfPlayerId());
  ResetBoneyard(update);
  _ownHand->Clear(ClearAnimation::None);
  for (PlayerTilesZone* zone : _opponents) {
    zone->Clear(ClearAnimation::None);
  }
  for (const Player* player : update->GetSpecificPlayers()) {
    if (player->GameData) {
      FillHand(*player);
    }
  }
}

void TileController::ResetBoneyard(const Update& update) {
  std::vector<bool> emptySlots;
  if (update->GameData) {
    std::ranges::transform(update->GameData->Boneyard, std::back_inserter(emptySlots),
                           &data::DominoBoneyardSlotSchema::IsEmpty);
  }
  // The boneyard and FillOwnHand treat these picks alike: the slot becomes empty here and the tile
  // is added to the hand there, so no tile appears twice or gets lost.
  for (const SpeculativePicks::Pick& pick : _picks.Unconfirmed()) {
    emptySlots.at(static_cast<std::size_t>(pick.slot)) = true;  // the tile is already in the hand
  }
  _boneyard->Init(emptySlots);
  const data::DominoRoomPlayerGameData* self = update->GetPlayerGameDataById(_room->SelfPlayerId());
  bool hasToDraw = self && self->State == data::DominoRoomPlayerGameplayState::BoneyardDrawer;
  if (!hasToDraw) {
    _boneyard->Close();  // the update with the last draw may have been missed
  }
}

void TileController::FillHand(const Player& player) {
  if (player.Id == _room->SelfPlayerId()) {
    FillOwnHand(player);
    return;
  }
  PlayerTilesZone* zone = FindOpponentZone(player.Id);
  if (!zone) {
    return;
  }
  std::vector<Tile*> tiles;
  // Only the number of tiles is used for an opponent, so they are spawned with default values.
  // RevealHand sets the real ones at the end of the round.
  for (int i = 0; i < player.GameData->HandSize; ++i) {
    tiles.push_back(&SpawnTile());
  }
  zone->AddTiles(tiles);
}

void TileController::FillOwnHand(const Player& self) {
  if (!self.GameData->Hand) {
    return;
  }
  std::vector<Tile*> tiles;
  for (const data::DominoTileSchema& values : *self.GameData->Hand) {
    tiles.push_back(&SpawnTile(values));
  }
  // Drawn locally but not yet confirmed, so they are added to the hand from the update.
  for (const SpeculativePicks::Pick& pick : _picks.Unconfirmed()) {
    tiles.push_back(&SpawnTile(pick.tile));
  }
  _ownHand->AddTiles(tiles);
}

// Rounds.

void TileController::OnRoundStarted(const Update& update) {
  ResetZones(update);
  // All hands are dealt at the same time, so the queue waits for the longest animation, not for
  // the sum.
  float seconds = _ownHand->AnimateDealing();
  PlayDealingSounds(_ownHand->GetTileCount());
  for (PlayerTilesZone* zone : _opponents) {
    seconds = std::max(seconds, zone->AnimateDealing());
  }
  RoundAnnounced.Raise(update->GameData->RoundNumber);
  AddDelayForHandAnimations(seconds);
}

void TileController::PlayDealingSounds(int count) {
  const DealingPresets& dealing = _presets->TilesMovementPresets.Dealing;
  // One sound for each tile in the local player's hand: for seven tiles, the last comes 6 *
  // PosYDelayPerTile after the first.
  for (int i = 0; i < count; ++i) {
    _sounds->PlayDelayedSound(SoundType::DominoOnTileDealt,
                              dealing.SoundDelay + dealing.PosYDelayPerTile * static_cast<float>(i));
  }
}

bool TileController::RoundEndStartAllowed() {
  // OnTileMove sets the time for moves of all players, so the round end waits until the last tile
  // has been visible for the minimum time.
  double secondsSinceMove = Loop::Current().GameTime.Now() - _lastMoveTime;
  return secondsSinceMove >= _presets->TilesMovementPresets.DominoMinTimeBetweenMoveAndRoundEnd;
}

void TileController::OnPostRoundEnded(const Update& update) {
  _picks.Clear();
  _table->CancelMovePending();
  float clearSeconds = _table->Clear(ClearAnimation::WithDelay);
  AddDelayForTableAnimation(clearSeconds);
  float delayBetweenPlayers = _presets->TilesMovementPresets.DelayBetweenPlayersReveal;
  // Hands are revealed one after another once the table has been cleared. With 0.5 s between
  // players, they start 0, 0.5, 1 and 1.5 s after that.
  float revealDelay = clearSeconds;
  float maxRevealSeconds = 0;
  for (const Player* player : update->GetSpecificPlayers()) {
    if (player->GameData && player->GameData->Hand) {
      maxRevealSeconds = std::max(maxRevealSeconds, RevealHand(update, *player, revealDelay));
    }
    // Also grows for a player without a hand to show, so the others keep their places in the
    // sequence.
    revealDelay += delayBetweenPlayers;
  }
  // Four seats have three gaps, hence the minus one: with 0.5 s between players, this is 1.5 s.
  float secondsFromFirstToLastReveal = delayBetweenPlayers * static_cast<float>(_room->GameSettings()->Seats - 1);
  AddDelayForHandAnimations(secondsFromFirstToLastReveal + maxRevealSeconds);  // in addition to `clearSeconds`
}

float TileController::RevealHand(const Update& update, const Player& player, float delay) {
  Colour colour = GetPipSumColour(update, player);
  if (player.Id == _room->SelfPlayerId()) {
    return _ownHand->RevealTiles(colour, delay);
  }
  PlayerTilesZone* zone = FindOpponentZone(player.Id);
  if (!zone) {
    return 0;
  }
  // An opponent's tiles have had no real values so far; they must be set before the tiles are
  // revealed.
  zone->SetValues(*player.GameData->Hand);
  return zone->RevealTiles(colour, delay);
}

/// Returns the background colour of the pip sums in a player's hand. The winning team scores the pips in all other
/// hands, so the colour shows whether the local player's team gets these points.
Colour TileController::GetPipSumColour(const Update& update, const Player& player) const {
  const RevealedTileSumColorPresets& colours = _presets->RevealedTileSumColorPresets;
  const std::vector<data::DominoTeamSchema>& teams = update->GameData->Teams;
  auto hasWon = [](const data::DominoTeamSchema& team) {
    return team.State == data::DominoRoomTeamGameplayState::RoundWinners;
  };
  auto winner = std::ranges::find_if(teams, hasWon);
  bool hasOneWinner = std::ranges::count_if(teams, hasWon) == 1;
  // `winner` may be the end iterator, so it is read only after the check for exactly one winner.
  // With no winner or several, nobody's pips count as scored.
  bool isScored = hasOneWinner && player.GameData->TeamNumber != winner->TeamNumber;
  if (!isScored) {
    return colours.NonScoredPointsColor;
  }
  const data::DominoRoomPlayerGameData* self = update->GetPlayerGameDataById(_room->SelfPlayerId());
  // If the local player is not in the update, the colour for a loss is used.
  bool hasSelfWon = self && self->TeamNumber == winner->TeamNumber;
  return hasSelfWon ? colours.ScoredPointsColorOnWin : colours.ScoredPointsColorOnLose;
}

void TileController::OnScoreResultsShown() {
  // The returned duration is ignored, so clearing the tiles adds no wait to the queue.
  ClearTiles(ClearAnimation::WithoutDelay);
  AddDelayForHandAnimations(0);  // if the player skips the results, the animation ends, too
}

void TileController::OnGameOver(const Update&) {
  _picks.Clear();
  _table->CancelMovePending();
  AddDelayForHandAnimations(ClearTiles(ClearAnimation::WithDelay));
}

/// Clears the table and all hands. Returns the duration in seconds.
float TileController::ClearTiles(ClearAnimation animation) {
  float seconds = _table->Clear(animation);
  // Tile counts are read before each hand is cleared. Hands are discarded in parallel, so the
  // largest one sets the number of sounds: hands of 3, 5 and 2 tiles give five sounds, not ten.
  int maxTileCount = _ownHand->GetTileCount();
  seconds = std::max(seconds, _ownHand->Clear(animation));
  for (PlayerTilesZone* zone : _opponents) {
    maxTileCount = std::max(maxTileCount, zone->GetTileCount());
    seconds = std::max(seconds, zone->Clear(animation));
  }
  for (int i = 0; i < maxTileCount; ++i) {
    float delay = _presets->TilesMovementPresets.Clearing.DelayOf(i, animation);
    _sounds->PlayDelayedSound(SoundType::DominoOnTileDiscard, delay);
  }
  return seconds;
}

// Moves.

/// Removes a tile from an opponent's hand. Any tile will do, because all of them are face down.
Tile& TileController::TakeOpponentTile(std::int64_t playerId) {
  PlayerTilesZone* zone = FindOpponentZone(playerId);
  // If the zone is unknown or empty, a new tile stands in, so that the move can still be shown on
  // the table.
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
    // The values must be set before the tile joins the table, because AddTile throws if they don't
    // match the parent's.
    tile.SetValues(values);
    float flightSeconds = _table->AddTile(tile, parent, FromOpponentHand, finalMove);
    AddDelayForTableAnimation(flightSeconds);
  } else if (Tile* tile = _ownHand->TryGetTile(values)) {
    _ownHand->RemoveTile(*tile);
    float flightSeconds = _table->AddTile(*tile, parent, FromSelfHand, finalMove);
    AddDelayForTableAnimation(flightSeconds);
  } else {  // the tile is already on the table, because the player has played it there
    LogInfo("Skipping self player tile move");
    // Nothing flies here, so a fixed delay takes the place of the flight time.
    _queue->AccumulateDelay(presets.DelayAfterTileMove);
  }
  // The tile is already counted, so 1 means that this was the first move of the round.
  if (_table->GetTileCount() == 1) {
    _queue->AccumulateDelay(presets.FirstMoveAdditionalDelay);
  }
  _lastMoveTime = Loop::Current().GameTime.Now();
}

// Drawing tiles.

bool TileController::TrySpeculativeBoneyardPick(int slot) {
  // The upcoming values are checked first, because PickTile takes the tile out of its slot. When
  // this returns false, no tile has moved.
  Tile* tile = _picks.HasUpcomingTile() ? _boneyard->PickTile(slot) : nullptr;
  if (!tile) {
    return false;
  }
  tile->SetValues(_picks.PickUpcomingTile(slot));
  _ownHand->AddTileFromBoneyard(*tile);
  return true;
}

void TileController::OnBoneyardDraw(std::int64_t playerId, int boneyardTileIndex,
                                    const std::optional<data::DominoTileSchema>& values,
                                    data::DominoRoomPlayerGameplayState) {
  bool isSelf = playerId == _room->SelfPlayerId();
  // The tile is already in the hand, so a confirmed draw needs no animation; only the slot and
  // values are compared with the pick.
  if (isSelf && !_picks.Unconfirmed().empty()) {
    if (!_picks.Confirm(boneyardTileIndex, values)) {
      // Cleared before the reset, which would otherwise put the unconfirmed picks back into the
      // hand.
      _picks.Clear();
      ResetZones(_presentedRoom->RoomUpdateData());  // the hand shows a tile that the player does not have
    }
    return;
  }
  Tile* drawnTile = _boneyard->PickTile(boneyardTileIndex);
  // If the slot has no tile to give, a new one is used, so the hand still grows by one.
  Tile& tile = drawnTile ? *drawnTile : SpawnTile();
  if (values) {
    tile.SetValues(*values);
  }
  if (isSelf) {
    // Without this, a later speculative pick could hand out the same tile again.
    _picks.RemoveUpcomingTile(tile.Values());  // the server has drawn it, because the player's time ran out
    _ownHand->AddTileFromBoneyard(tile);
  } else if (PlayerTilesZone* zone = FindOpponentZone(playerId)) {
    zone->AddTile(tile);
  } else {
    // The tile has left the boneyard and no hand takes it, so it would stay on the screen.
    tile.Destroy();
  }
}

}  // namespace client
