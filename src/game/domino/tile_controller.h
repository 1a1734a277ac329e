#pragma once

#include <deque>

#include "boneyard_tiles_zone.h"
#include "player_tiles_zone.h"
#include "self_player_tiles_zone.h"
#include "table_tiles_zone.h"

namespace client {

class DominoTextEventAnnouncer;
class ProcessingGameActionsQueue;

/// The table of Domino. It moves the tiles as the steps of the room say, and lets each step wait until the one before
/// is to be seen.
///
/// While the player draws, the server has already told which tiles will come. So he gets each at once, whichever place
/// he taps, and the server learns of it one after the other.
class TileController : public Space,
                       public IRoomStateActionsHandler<data::DominoGame>,
                       public IDominoRoomStateActionsHandler,
                       public IDominoTilesActionsHandler {
 public:
  using Update = RoomUpdate<data::DominoGame>;

  /// A round is told of. Or it no longer matters, as the player already plays.
  Event<int> RoundAnnounced;
  Event<> RoundAnnouncementCancelled;

  SelfPlayerTilesZone& SelfPlayerZone() const { return *_hand; }
  TableTilesZone& TableZone() const { return *_table; }
  BoneyardTilesZone& BoneyardZone() const { return *_boneyard; }

  /// The others' hands, in the order of the seats.
  const std::vector<PlayerTilesZone*>& OpponentsZones() const { return _opponents; }

  /// Whether a tile that is drawn now is known already.
  bool BoneyardSpeculativeDrawMode() const { return !_boneyardTilesToPick.empty() || !_unconfirmedPicks.empty(); }

  /// Gives the player his next tile from this place. False if there is none for him, or he has already taken it.
  bool TrySpeculativeBoneyardPick(int index);

  /// The place of the first pick of which the server does not know yet. None while it knows of one that it has not
  /// confirmed.
  std::optional<int> PeekNextUnconfirmedUnsentBoneyardPickedTile() const;
  void MarkSpeculativeBoneyardPickSent(int index);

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
  void OnBoneyardShow(const std::vector<data::DominoTileSchema>& boneyardFate) override;

 private:
  using Player = data::RoomUpdatePlayerDataOf<data::DominoGame>;

  /// A tile that the player has drawn before the server knew.
  struct UnconfirmedBoneyardPickInfo {
    data::DominoTileSchema Tile;
    int Index;  // of its place
    bool Sent = false;
  };

  void ResetZones(const Update& update);
  void ResetPicks(const Update& update);
  void ResetBoneyard(const Update& update);
  void ForgetPicks();
  bool IsShownBy(const Update& update, const data::DominoTileSchema& tile) const;
  void FillHand(const Player& player);
  void PlayDealing(int count);

  Tile& SpawnTile(const data::DominoTileSchema& values = {});
  PlayerTilesZone* FindOpponentZone(std::int64_t playerId) const;
  Tile& TakeTileOf(std::int64_t playerId);
  float RevealHand(const Update& update, const Player& player, float delay);
  Colour SumColorOf(const Update& update, const Player& player) const;
  void ClearTiles(float clearAnimDuration, bool skipAnimDelays, bool addDelay);

  void FastForwardPlayersAnimation();
  void AddPlayersDelay(float seconds);
  void AddTableDelay(float seconds);

  Inject<DominoGameRoomUpdateProcessor> _processor;
  Inject<DominoPresetsService> _presets;
  Inject<PresentedRoomDataModelOf<data::DominoGame>> _presentedRoom;
  Inject<ProcessingGameActionsQueue> _queue;
  Inject<RoomDataModelOf<data::DominoGame>> _room;
  Inject<SoundsAndVibrations> _sounds;
  Child<TableTilesZone> _table{"table"};
  Children<PlayerTilesZone> _opponents{"opponents"};
  Child<BoneyardTilesZone> _boneyard{"boneyardTiles"};
  Child<SelfPlayerTilesZone> _hand{"hand"};
  std::deque<data::DominoTileSchema> _boneyardTilesToPick;  // in the order in which the player will get them
  std::deque<UnconfirmedBoneyardPickInfo> _unconfirmedPicks;
  std::pair<std::string, std::optional<int>> _savedRound;  // of the last reset: its game and its number
  double _lastMoveTime = 0;
};

}  // namespace client
