#pragma once

#include "client.h"
#include "data/domino.h"
#include "engine/scene/animator.h"
#include "engine/scene/piece.h"

namespace client {

class DominoPlayerStorageService;
class TilesZone;

/// The pips of one end of a tile.
class Pips : public Component {
 public:
  void SetValue(int value);
  void SetColoured(bool isColoured);

  void Draw(draw::Canvas& canvas) override;

 private:
  const std::vector<Colour>& Colours() const { return _isColoured ? *_valueColours : *_defaultColour; }

  Setting<std::vector<Colour>> _valueColours{"valueColours"};
  Setting<std::vector<Colour>> _defaultColour{"colour"};
  int _value = 0;
  bool _isColoured = false;
};

/// A domino tile. Its pips are hidden while it lies face down.
class Tile : public Piece {
 public:
  const data::DominoTileSchema& Values() const { return _values; }
  void SetValues(const data::DominoTileSchema& values);

  TilesZone* CurrentZone() const { return _currentZone; }
  void SetCurrentZone(TilesZone* zone) { _currentZone = zone; }

  // A tile is drawn dark while it is unusable, dimmed or pending. A selected tile glows.
  void SetUsableAppearance(bool isUsable) { SetDark(Unusable, !isUsable); }
  void SetSelectionModeDimVisible(bool isVisible) { SetDark(NotSelected, isVisible); }
  void SetBoneyardPickPending(bool isPending) { SetDark(BoneyardPick, isPending); }
  void SetSelected(bool isSelected);
  bool IsSelected() const { return _animator->IsOn("Selected"); }

  /// Shakes the tile to show that it can't be played.
  void Shake() { _animator->Fire("Rejected"); }

  void OnCreate() override;

 private:
  enum Reason { Unusable = 1, NotSelected = 2, BoneyardPick = 4 };

  void SetDark(Reason reason, bool isDark);
  void UpdateColor();

  Inject<DominoPlayerStorageService> _playerStorage;
  Child<Animator> _animator{"animator"};
  Child<Pips> _pipsA{"pipsA"};
  Child<Pips> _pipsB{"pipsB"};
  data::DominoTileSchema _values;
  TilesZone* _currentZone = nullptr;
  int _darkReasons = 0;  // flags
};

}  // namespace client
