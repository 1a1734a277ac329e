#pragma once

#include "engine/scene/graphics.h"
#include "game/table/node_anchor.h"
#include "hand_tiles_zone.h"

namespace client {

class DominoPlayerStorageService;

/// The local player's hand: a row of tiles at the bottom of the screen, highest first. Scrolls if there are too many
/// tiles.
class SelfPlayerTilesZone : public HandTilesZone {
 public:
  Event<> TilesUpdated;

  void AddTile(Tile& tile);

  /// Adds a tile that flies to the hand from its current position.
  void AddTileFromBoneyard(Tile& tile);

  /// Returns null if there is no such tile.
  Tile* TryGetTile(const data::DominoTileSchema& values) const;

  void UpdatePosition();

  /// The centre of the hand's upper edge, in stage coordinates.
  Point TopCentre() const { return _topAnchor.Position(); }

  /// Returns the place of a tile in the row, even while it is being dragged.
  Pose PoseInRow(const Tile& tile) const { return GetTilePose(IndexOf(tile)); }

  /// Puts a dragged tile back in its place in the row.
  void TryResetTilePosition(Tile& tile);

  // While the player is dragging the row, it can scroll slightly past its ends. EndScrolling moves it back.
  float ScrollOffset() const { return _scrollOffset; }
  void ScrollTo(float offset, float followSpeed = Piece::DefaultFollowSpeed);
  void EndScrolling();
  float TileScale() const { return _scale; }

  /// True if the whole tile is visible.
  bool IsFullyVisible(const Tile& tile) const { return !ScrollOffsetToReveal(tile); }

  /// Scrolls to a usable tile, unless one is already visible.
  void TryScrollToAnyUsableTile(const std::vector<Tile*>& usableTiles);

  // In selection mode, the player chooses where to play the selected tile. That tile is raised, and the others are
  // dimmed.
  void EnterSelectionMode(Tile& selectedTile);
  void ExitSelectionMode();

  void OnUpdate() override;

  /// Sets the tile that a hint points to if the player has never made a move. Null hides the hint.
  void UpdateFirstUsableTile(const Tile* tile);

 protected:
  std::size_t GetInsertionIndex(const Tile& tile) const override;
  Pose GetTilePose(int index) const override;
  void OnTilesUpdated() override;
  void Arrange() override;

 private:
  float TileWidth() const { return _tileStep * _scale; }
  float TileXInRow(int index) const;
  float RowWidth() const;

  /// Returns how far a tile at this position extends beyond the visible area, in tile widths. Negative if it is inside.
  float GetOverhang(float x) const { return 0.5f + (std::abs(x) - _visibleWidth / 2) / TileWidth(); }

  float MaxScrollOffset() const;

  /// Returns the scroll offset that makes the whole tile visible, or nothing if it already is.
  std::optional<float> ScrollOffsetToReveal(const Tile& tile) const;
  void ScrollTo(const Tile& tile);
  void UpdateFirstMoveHint();
  void ShowFirstMoveHint(const Tile& usableTile);

  Inject<DominoPlayerStorageService> _playerStorage;
  Child<Body> _moveHint{"moveHint"};
  Child<Node> _pointerIcon{"pointer"};
  Child<Animator> _moveHintAnimator{"moveHintAnimator"};
  Setting<float> _height{"height", 100};      // above the table
  Setting<float> _tileStep{"tileStep", 150};  // from one tile to the next, at scale 1
  Setting<float> _minScale{"minScale", 0.8f};
  Setting<float> _selectedTileYOffset{"selectedTileYOffset", 70};
  Setting<float> _moveHintMargin{"moveHintMargin", 24};
  Setting<Curve> _scrollEdgeEffectScaleCurve{"scrollEdgeEffectScaleCurve"};      // by overhang
  Setting<Curve> _scrollEdgeEffectXOffsetCurve{"scrollEdgeEffectXOffsetCurve"};  // offset in tile widths, by overhang
  NodeAnchor _topAnchor{"cardFanAlign"};
  NodeAnchor _leftAnchor{"selfHandLeftSidePoint"};
  float _scale = 1;
  float _scrollOffset = 0;
  bool _wasAnimating = false;
  WeakRef<Tile> _selectedTile;
  WeakRef<const Tile> _hintedTile;
};

}  // namespace client
