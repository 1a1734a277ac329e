/*
 * Keeps the own tiles in an evenly spaced row and lays others at fixed places in the chain. A
 * finger can take only an own tile; where its flight would end decides whether it returns to the
 * row or joins the chain.
 */
#include "domino_table.h"

namespace table {

namespace {

/// Where the tiles of the chain lie, in the order in which they are laid.
struct Place {
  float x;
  float y;
  float turn;
};
constexpr Place Places[] = {{0, 0, 0},      {-145, 0, 90},  {145, 0, 90},   {-330, 0, 90}, {330, 0, 90},
                            {-374, 142, 0}, {374, 142, 0},  {-374, 327, 0}, {374, 327, 0}, {-230, 371, 90},
                            {230, 371, 90}, {-45, 371, 90}, {0, 200, 90}};

}  // namespace

Tile& DominoTable::TakeFrom(Point place, int upper, int lower) {
  auto& tile = Make<Tile>(GetNode());
  tile.Show(upper, lower);
  Point point = Touch(place);
  tile.SetPose({{point.x, point.y, 0}, FaceDown, 0.4f});
  return tile;
}

void DominoTable::AddToRow(Tile& tile) {
  // A tile that was only dragged is still in the list, and must not be added twice.
  if (std::ranges::find(_own, &tile) == _own.end()) {
    _own.push_back(&tile);
  }
  tile.Join(*_row, {});
  Arrange();
}

void DominoTable::AddToChain(Tile& tile) {
  // After the thirteen places the count starts again at the first one.
  const Place& place = Places[_laid++ % std::size(Places)];
  tile.Join(*_chain, {{place.x, place.y, 0}, Rotation::Around({0, 0, 1}, place.turn), 0.66f});
  tile.SetOrder(static_cast<int>(place.y));  // the nearer ones hide the edges of those behind them
}

void DominoTable::Arrange() {
  constexpr float apart = 166;
  // Centres the row: five tiles start at 166 * 4 / -2 = -332 and end at 332.
  float x = apart * static_cast<float>(_own.size() - 1) / -2;
  for (Tile* tile : _own) {
    // A held tile follows the finger, so it gets no goal, but its gap stays open.
    if (!_grip.Holds(*tile)) {
      tile->SetGoal({{x, 0, 0}});
    }
    x += apart;
  }
}

void DominoTable::OnPress(const Pointer& pointer) {
  Tile* tile = _grip.IsFree() ? FindAt<Tile>(pointer.position) : nullptr;
  if (tile && std::ranges::find(_own, tile) != _own.end()) {
    _grip.Take(*tile, *_air, pointer);
    tile->Highlight(true);
  }
}

void DominoTable::OnDrag(const Pointer& pointer) {
  if (_grip.Held(pointer)) {
    _grip.Follow(pointer);
  }
}

void DominoTable::OnRelease(const Pointer& pointer) {
  auto* tile = static_cast<Tile*>(_grip.Held(pointer));
  if (!tile) {
    return;
  }
  constexpr float edge = 330;
  constexpr float flight = 0.12f;
  // The grip has to open before AddToRow, because Arrange skips a tile that is still held.
  _grip.Open();
  tile->Highlight(false);
  if (tile->Ahead(flight).y > edge) {
    AddToRow(*tile);
  } else {
    std::erase(_own, tile);
    AddToChain(*tile);
    Arrange();
  }
}

}  // namespace table
