#pragma once

#include "table_tiles_zone.h"
#include "tile_move_hint.h"

namespace client {

class TileController;

/// Shows the places on the table where the selected tile can be played.
///
/// Must be attached to the node of a TileController.
class TileMoveHints : public Attachment {
 public:
  const std::vector<TileMoveHint*>& All() const { return _hints; }
  bool IsEmpty() const { return _hints.empty(); }

  void Show(const Tile& tile);
  void Clear();

  /// The place where a dragged tile would go if the player dropped it now, or null.
  TileMoveHint* Selected() const { return _selected; }
  void Select(TileMoveHint* hint);

  /// Returns the hint nearest to the dragged tile on the screen, or null if there are no hints.
  TileMoveHint* FindNearest(const Pose& tilePose) const;

  /// Returns the hint under the finger, or null. A near miss also counts, because hints are small if the line is long.
  TileMoveHint* FindNearFinger(Point stagePoint) const;

  void OnCreate() override;

 private:
  int GetHypotheticalScore(const data::DominoTileSchema& tile, const TableTilesZone::MoveHintInfo& hint) const;
  float DistanceToEdge(const TileMoveHint& hint, Point stagePoint) const;

  Inject<RoomDataModelOf<data::DominoGame>> _room;
  TileController* _tileController = nullptr;
  std::vector<TileMoveHint*> _hints;
  TileMoveHint* _selected = nullptr;
};

}  // namespace client
