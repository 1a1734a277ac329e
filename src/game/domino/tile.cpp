/*
 * Draws the two ends of a tile as dots and maps the tile's state to animator flags. A tile passes
 * its values and colour setting to its two pips, which ask for a redraw only when something has
 * changed. The colour follows the player's saved choice, at creation and after each change in
 * storage.
 */
#include "tile.h"

#include "services/saves/player_storage_service.h"

namespace client {

void Pips::SetValue(int value) {
  if (_value != value) {
    _value = value;
    GetNode().RequestRedraw();
  }
}

void Pips::SetColoured(bool isColoured) {
  if (_isColoured != isColoured) {
    _isColoured = isColoured;
    GetNode().RequestRedraw();
  }
}

void Pips::Draw(draw::Canvas& canvas) {
  static constexpr std::array<Point, 7> DotPositions{
      {{0, 0}, {1, 0}, {0, 0.5f}, {0.5f, 0.5f}, {1, 0.5f}, {0, 1}, {1, 1}}};
  // For each value, a bit mask of the dots that are visible.
  static constexpr std::array<int, 8> ValueDotMasks{0b0000000, 0b0001000, 0b0100010, 0b0101010,
                                                    0b1100011, 0b1101011, 0b1110111, 0b1111111};
  // Bit `i` of a mask stands for entry `i` of the positions: value 2 has bits 1 and 5, so its dots
  // are at (1, 0) and (0, 1), in opposite corners.
  constexpr float DotSize = 26;
  auto value = static_cast<std::size_t>(_value);
  const std::vector<Colour>& colours = Colours();
  // A value beyond the end of the list takes the last colour, so a single colour can serve all
  // values.
  draw::Box style{.fill = colours.at(std::min(value, colours.size() - 1)), .radius = draw::MaxRadius};
  Point dotArea = GetNode().Size() - Point{DotSize, DotSize};
  int dotMask = ValueDotMasks.at(value);
  for (std::size_t i = 0; i < DotPositions.size(); ++i) {
    bool hasDot = dotMask & 1 << i;
    if (hasDot) {
      canvas.DrawBox({dotArea.x * DotPositions[i].x, dotArea.y * DotPositions[i].y, DotSize, DotSize}, style);
    }
  }
}

void Tile::OnCreate() {
  UpdateColor();
  _playerStorage->Changed.Add(this, &Tile::UpdateColor);
}

void Tile::UpdateColor() {
  bool isColoured = _playerStorage->Value().TilesColor == "colorful";
  _pipsA->SetColoured(isColoured);
  _pipsB->SetColoured(isColoured);
}

void Tile::SetValues(const data::DominoTileSchema& values) {
  _values = values;
  GetNode().SetName(std::to_string(values.FirstEnd) + "-" + std::to_string(values.SecondEnd));
  _pipsA->SetValue(values.FirstEnd);
  _pipsB->SetValue(values.SecondEnd);
}

void Tile::SetDark(Reason reason, bool isDark) {
  // Reasons are independent: with Unusable and NotSelected set (3), clearing NotSelected leaves 1,
  // and the tile stays dark.
  _darkReasons = isDark ? _darkReasons | reason : _darkReasons & ~reason;
  _animator->Set("Dark", _darkReasons != 0);
}

void Tile::SetSelected(bool isSelected) { _animator->Set("Selected", isSelected); }

}  // namespace client
