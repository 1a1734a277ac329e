#pragma once

#include "table_tiles_zone.h"
#include "tile_move_hint.h"

namespace client {

class TileController;

/// The places on the table where the tile in hand can be laid. The player sees them, and finds one with his finger.
///
/// It stands in the TileController.
class TileMoveHints : public Attachment {
 public:
  const std::vector<TileMoveHint*>& All() const { return _hints; }
  bool IsEmpty() const { return _hints.empty(); }

  void Show(const Tile& tile);
  void Clear();

  /// The one where the tile goes if the finger lets go of it, or none.
  TileMoveHint* Selected() const { return _selected; }
  void Select(TileMoveHint* hint);

  /// The one that is the nearest to the tile on its way, as the player sees it. None if there are none.
  TileMoveHint* FindNearest(const Pose& tile) const;

  /// The places on a long line are small, so a finger need not hit one. None if there is none so near.
  TileMoveHint* FindNear(Point finger) const;

  void OnCreate() override;

 private:
  int GetHypotheticalScore(const data::DominoTileSchema& tile, const TableTilesZone::MoveHintInfo& hint) const;

  Inject<RoomDataModelOf<data::DominoGame>> _room;
  TileController* _tiles = nullptr;
  std::vector<TileMoveHint*> _hints;
  TileMoveHint* _selected = nullptr;
};

}  // namespace client
