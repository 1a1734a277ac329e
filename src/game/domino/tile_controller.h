#pragma once

#include "boneyard_tiles_zone.h"
#include "player_tiles_zone.h"
#include "self_player_tiles_zone.h"
#include "speculative_picks.h"
#include "table_tiles_zone.h"

namespace client {

class ProcessingGameActionsQueue;

/// The Domino table. Animates the steps of a game, and delays each step until the previous one has been shown.
class TileController : public Space,
                       public IRoomStateActionsHandler<data::DominoGame>,
                       public IDominoRoomStateActionsHandler,
                       public IDominoTilesActionsHandler {
 public:
  using Update = RoomUpdate<data::DominoGame>;

  /// Raised with the round number when a new round starts.
  Event<int> RoundAnnounced;

  /// Raised if the player makes a move before the round announcement is over.
  Event<> RoundAnnouncementCancelled;

  SelfPlayerTilesZone& SelfPlayerZone() const { return *_ownHand; }
  TableTilesZone& TableZone() const { return *_table; }
  BoneyardTilesZone& BoneyardZone() const { return *_boneyard; }

  /// The opponents' hands, in seat order.
  const std::vector<PlayerTilesZone*>& OpponentZones() const { return _opponents; }

  /// True if the server has sent the tiles that the local player will draw.
  bool BoneyardSpeculativeDrawMode() const { return !_picks.IsEmpty(); }
  SpeculativePicks& Picks() { return _picks; }

  /// Draws the tile in this slot without waiting for the server. Returns false if the server has not sent the tile's
  /// values in advance, or if the slot is empty.
  bool TrySpeculativeBoneyardPick(int slot);

  void OnCreate() override;
  void OnLateUpdate() override;

  void OnTableCreatedOrReset(const Update& update) override { ResetZones(update); }
  void OnGameOver(const Update& update) override;

  void OnRoundStarted(const Update& update) override;
  void OnPostRoundEnded(const Update& update) override;
  void OnScoreResultsShown() override;
  bool RoundEndStartAllowed() override;

  void OnTileMove(std::int64_t playerId, const data::DominoTileSchema& values, std::optional<int> parentTileIndex,
                  bool finalMove) override;
  void OnBoneyardDraw(std::int64_t playerId, int boneyardTileIndex, const std::optional<data::DominoTileSchema>& values,
                      data::DominoRoomPlayerGameplayState playerState) override;
  void OnBoneyardShow(const std::vector<data::DominoTileSchema>& nextTiles) override {
    _picks.AddUpcomingTiles(nextTiles);
  }

 private:
  using Player = data::RoomUpdatePlayerDataOf<data::DominoGame>;

  void ResetZones(const Update& update);
  void ResetBoneyard(const Update& update);
  void FillHand(const Player& player);
  void FillOwnHand(const Player& self);
  void PlayDealingSounds(int count);

  Tile& SpawnTile(const data::DominoTileSchema& values = {});
  PlayerTilesZone* FindOpponentZone(std::int64_t playerId) const;
  Tile& TakeOpponentTile(std::int64_t playerId);
  float RevealHand(const Update& update, const Player& player, float delay);
  Colour GetPipSumColour(const Update& update, const Player& player) const;
  float ClearTiles(ClearAnimation animation);

  void FastForwardPlayersAnimation();
  void AddDelayForHandAnimations(float seconds);
  void AddDelayForTableAnimation(float seconds);

  Inject<DominoGameRoomUpdateProcessor> _processor;
  Inject<DominoPresetsService> _presets;
  Inject<PresentedRoomDataModelOf<data::DominoGame>> _presentedRoom;
  Inject<ProcessingGameActionsQueue> _queue;
  Inject<RoomDataModelOf<data::DominoGame>> _room;
  Inject<SoundsAndVibrations> _sounds;
  Child<TableTilesZone> _table{"table"};
  Children<PlayerTilesZone> _opponents{"opponents"};
  Child<BoneyardTilesZone> _boneyard{"boneyardTiles"};
  Child<SelfPlayerTilesZone> _ownHand{"hand"};
  SpeculativePicks _picks;
  double _lastMoveTime = 0;
};

}  // namespace client
