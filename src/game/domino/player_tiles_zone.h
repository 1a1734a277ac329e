#pragma once

#include "game/table/interface_place.h"
#include "hand_tiles_zone.h"
#include "room/room_data_model.h"

namespace client {

/// The hand of another player: small tiles below his seat, which nobody else sees before the end of a round.
class PlayerTilesZone : public HandTilesZone {
 public:
  /// How many tiles he has, or none if there is nothing to tell.
  Event<std::optional<int>> CountChanged;

  /// Who sits there, if anybody does.
  const std::optional<std::int64_t>& PlayerId() const { return _playerId; }
  void SetPlayerId(std::optional<std::int64_t> playerId) { _playerId = playerId; }

  /// Keeps to this node of the interface from now on, and above the one with that name.
  void SetSeat(Node& seat, std::string end);
  void KeepPlace();

  void AddTile(Tile& tile);

  /// Says what the tiles are. One sees it when they are turned.
  void SetValues(const std::vector<data::DominoTileSchema>& values);

 protected:
  Pose PlaceOf(int index) const override;
  int RevealRankOf(int index) const override { return GetTileCount() - 1 - index; }
  void OnTilesUpdated() override;

 private:
  /// Tiles in rows, each around the middle. Those that are too many lie on the last place.
  struct Grid {
    float scale;
    int columns;
    int maxRows;
    Point step;  // from one to the next, in lengths of a tile
    Rotation rotation;
  };

  Grid GetGrid() const;

  Inject<RoomDataModelOf<data::DominoGame>> _room;
  std::optional<std::int64_t> _playerId;
  InterfacePlace _seat;
  InterfacePlace _end;
  float _visibleHeight = 1000;  // from the seat to there
};

}  // namespace client
