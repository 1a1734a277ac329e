#pragma once

#include "engine/scene/graphics.h"
#include "game/table/interface_place.h"
#include "hand_tiles_zone.h"

namespace client {

class DominoPlayerStorageService;

/// The player's own tiles: a row above the lower edge of the screen, with the highest ones first. Where they are too
/// many the row scrolls.
class SelfPlayerTilesZone : public HandTilesZone {
 public:
  Event<> TilesUpdated;

  /// Takes a tile back, or a new one.
  void AddTile(Tile& tile);

  /// Lets a tile fly in from where it lies.
  void AddTileFromBoneyard(Tile& tile);

  /// None if there is no such tile.
  Tile* TryGetTile(const data::DominoTileSchema& values) const;

  void KeepPlace();

  /// The middle of its upper edge, on the stage.
  Point Top() const { return _top.Place(); }

  /// Where a tile belongs in the row, also while a finger has it.
  Pose PlaceOf(const Tile& tile) const { return PlaceOf(IndexOf(tile)); }

  /// Lets a tile glide back that a finger has had.
  void TryResetTilePosition(Tile& tile);

  // While the row follows a finger it may go a little too far.
  float ScrollOffset() const { return _scrollOffset; }
  void ScrollTo(float offset, float quickness = Piece::Calm);
  void EndScrolling();
  float TileScale() const { return _scale; }

  /// Whether all of a tile is between the edges.
  bool IsSeen(const Tile& tile) const { return !GetScrollOffsetToSee(tile); }

  /// Scrolls only if none of these tiles is to be seen.
  void TryScrollToAnyUsableTile(const std::vector<Tile*>& usableTiles);

  // The player chooses where this tile is to lie.
  void EnterSelectionMode(Tile& tile);
  void ExitSelectionMode();

  void OnUpdate() override;

  /// The tile to play first, for those who have never done that. None if there is none now.
  void UpdateFirstUsableTile(const Tile* tile);

 protected:
  std::size_t IndexFor(const Tile& tile) const override;
  Pose PlaceOf(int index) const override;
  void OnTilesUpdated() override;
  void Arrange() override;

 private:
  float TileWidth() const { return _tileStep * _scale; }
  float RowXOf(int index) const;
  float RowWidth() const;

  /// How far a tile is beyond the visible edge, in widths of a tile.
  float GetOverhang(float x) const { return 0.5f + (std::abs(x) - _visibleWidth / 2) / TileWidth(); }

  float MaxScrollOffset() const;
  std::optional<float> GetScrollOffsetToSee(const Tile& tile) const;
  void ShowFirstMoveHint();

  Inject<DominoPlayerStorageService> _playerStorage;
  Child<Body> _moveHint{"moveHint"};
  Child<Node> _pointer{"pointer"};
  Child<Animator> _moveHintAnimator{"moveHintAnimator"};
  Setting<float> _height{"height", 100};      // above the table
  Setting<float> _tileStep{"tileStep", 150};  // from one tile to the next, if there is room
  Setting<float> _minScale{"minScale", 0.8f};
  Setting<float> _selectedTileYOffset{"selectedTileYOffset", 70};
  Setting<float> _moveHintMargin{"moveHintMargin", 24};
  Setting<Curve> _scrollEdgeEffectScaleCurve{"scrollEdgeEffectScaleCurve"};      // by widths of a tile beyond the edge
  Setting<Curve> _scrollEdgeEffectXOffsetCurve{"scrollEdgeEffectXOffsetCurve"};  // how many of them it is pulled back
  InterfacePlace _top{"cardFanAlign"};
  InterfacePlace _left{"selfHandLeftSidePoint"};
  float _scale = 1;
  float _scrollOffset = 0;
  bool _wasAnimating = false;
  Ref<Tile> _selectedTile;
  Ref<const Tile> _firstUsableTile;
};

}  // namespace client
