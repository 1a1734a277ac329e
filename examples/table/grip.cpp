/*
 * Moves a piece into the air and keeps it at a fixed offset from the finger, with a quicker motion
 * from Take until Open.
 */
#include "grip.h"

namespace table {

void Grip::Take(Piece& piece, Body& air, const Pointer& pointer) {
  constexpr float above = 60;  // so that one sees more of it than of the finger
  constexpr float quick = 30;
  _piece = &piece;
  _finger = pointer.finger;
  piece.Join(air, {});
  piece.SetQuickness(quick);
  Vector middle = piece.GetPose().position;
  // Smaller y is higher, so the piece rises by 60 and keeps its sideways distance from the finger.
  _offset = Point{middle.x, middle.y - above} - air.GetSpace().Touch(pointer.position, air.ToSpace());
  Follow(pointer);
}

void Grip::Follow(const Pointer& pointer) {
  Point place = _piece->GetSpace().Touch(pointer.position, _piece->Around()) + _offset;
  _piece->SetGoal({{place.x, place.y, 0}, {}, 1.06f});
}

void Grip::Open() {
  _piece->SetQuickness(Piece::Calm);
  _piece = {};
}

}  // namespace table
