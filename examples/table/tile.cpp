/*
 * Shows the two numbers of a tile by drawing the pips of each half as round boxes on a grid of
 * three by three.
 */
#include "tile.h"

namespace table {

void Tile::Show(int upper, int lower) {
  _upper->SetCount(upper);
  _lower->SetCount(lower);
}

void Pips::SetCount(int count) {
  _count = count;
  GetNode().MarkPicture();
}

void Pips::Draw(draw::Canvas& canvas) {
  // Those that a number has, row by row.
  static constexpr std::array<std::string_view, 7> rows = {"...|...|...", "...|.o.|...", "o..|...|..o", "o..|.o.|..o",
                                                           "o.o|...|o.o", "o.o|.o.|o.o", "o.o|o.o|o.o"};
  constexpr float size = 26;
  Point step = (GetNode().Size() - Point{size, size}) * 0.5f;
  // The count is the index here, so it must be from 0 to 6.
  std::string_view pips = rows[static_cast<std::size_t>(_count)];
  // A row takes four characters with its separator, so index 5 is column 1, row 1, the middle.
  for (std::size_t i = 0; i < pips.size(); ++i) {
    if (pips[i] == 'o') {
      canvas.DrawBox({step.x * static_cast<float>(i % 4), step.y * static_cast<float>(i / 4), size, size},
                     {.fill = *_colour, .radius = draw::Round});
    }
  }
}

}  // namespace table
