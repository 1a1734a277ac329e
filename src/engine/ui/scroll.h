#pragma once

#include "engine/scene/layout.h"
#include "engine/scene/pointer.h"

namespace ui {

using namespace scene;

/// Content that is larger than its node: it follows the finger, goes on when flung and springs back from its ends.
class Scroller : public Layout {
 public:
  /// Towards the end, if it is more than 0.
  virtual void ScrollBy(float distance) = 0;

  /// How far it is beyond its end or, less than 0, beyond its beginning.
  virtual float Overshoot() const = 0;

  void Stop() { _speed = 0; }

  void OnUpdate() override;
  bool OnCatch(const Pointer&) override;
  bool OnDragBegin(const Pointer& pointer) override;
  void OnDrag(const Pointer& pointer) override;
  void OnDragEnd(const Pointer&) override { _isHeld = false; }

 protected:
  explicit Scroller(Axis axis);

  const Axis _axis;

 private:
  float _speed = 0;
  float _dragged = 0;  // since the last update
  bool _isHeld = false;
};

/// Scrolls its only child.
class Scroll : public Scroller {
 public:
  Scroll() : Scroller(Setting<bool>("horizontal") ? Width : Height) {}

  void ScrollBy(float distance) override;
  float Overshoot() const override;

  float Fit(Axis axis) override;
  void Arrange(Axis axis) override;

 private:
  float _position = 0;
};

}  // namespace ui
