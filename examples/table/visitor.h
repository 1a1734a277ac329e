/*
 * Simulates a finger on an application and steps it by fixed frames of a sixtieth of a second.
 * Drag and Wait let time pass, Press and Release don't.
 */
#pragma once

#include "application.h"

namespace table {

/// Plays with one finger, while time goes on.
class Visitor {
 public:
  explicit Visitor(Application& app) : _app(app) {}

  void Press(Point place) {
    _finger = place;
    Fingers().Press(place);
  }
  void Drag(Point to, double seconds) {
    Point step = (to - _finger) * static_cast<float>(Frame / seconds);
    // Stopping at half a frame gives the nearest number of whole frames, despite rounding errors:
    // 0.2 seconds take twelve.
    for (; seconds > Frame / 2; seconds -= Frame) {
      _finger = _finger + step;
      Fingers().Move(_finger);
      _app.Step(Frame);
    }
  }
  void Release() { Fingers().Release(_finger); }

  void Wait(double seconds) {
    for (; seconds > Frame / 2; seconds -= Frame) {
      _app.Step(Frame);
    }
  }

  static constexpr double Frame = 1 / 60.0;

 private:
  Pointers& Fingers() const { return _app.GetStage().GetPointers(); }

  Application& _app;
  Point _finger;
};

}  // namespace table
