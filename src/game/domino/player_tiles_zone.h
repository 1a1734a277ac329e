#pragma once

#include "game/table/node_anchor.h"
#include "hand_tiles_zone.h"
#include "room/room_data_model.h"

namespace client {

/// An opponent's hand: small face-down tiles below their seat.
class PlayerTilesZone : public HandTilesZone {
 public:
  /// Raised with the number of tiles, or with nothing if the count should be hidden.
  Event<std::optional<int>> CountChanged;

  /// The player in this seat, if any.
  const std::optional<std::int64_t>& PlayerId() const { return _playerId; }
  void SetPlayerId(std::optional<std::int64_t> playerId) { _playerId = playerId; }

  /// Places the tiles between the seat and the node called `bottomNodeName`.
  void SetSeat(Node& seat, std::string bottomNodeName);
  void UpdatePosition();

  void AddTile(Tile& tile);

  /// Sets the values of the tiles. The tiles stay face down until RevealTiles is called.
  void SetValues(const std::vector<data::DominoTileSchema>& values);

 protected:
  Pose GetTilePose(int index) const override;
  int GetRevealOrder(int index) const override { return GetTileCount() - 1 - index; }
  void OnTilesUpdated() override;

 private:
  /// Centred rows of tiles. Tiles that don't fit are stacked in the last place.
  struct Grid {
    float scale;
    int columns;
    int rows;
    Point step;  // from one tile to the next, at scale 1
    Rotation rotation;
  };

  Grid GetGrid() const;
  Grid GetRevealedGrid() const;
  float GetAvailableWidth() const;
  bool IsOnlyOpponent() const;

  Inject<RoomDataModelOf<data::DominoGame>> _room;
  std::optional<std::int64_t> _playerId;
  NodeAnchor _seatAnchor;
  NodeAnchor _bottomAnchor;
  float _visibleHeight = 1000;  // from the seat to the bottom node
};

}  // namespace client
