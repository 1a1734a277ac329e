#pragma once

#include "engine/scene/layout.h"
#include "engine/scene/motion.h"
#include "engine/scene/pointer.h"

namespace ui {

using namespace scene;

/// What the wheel of a mouse turns.
class Turned {
 public:
  virtual ~Turned() = default;

  /// Upwards, if it is more than 0. Tells whether that is possible.
  virtual bool Turn(float steps) = 0;
};

/// Content that is larger than its node: it follows the finger, goes on when flung and springs back from its ends.
class Scroller : public Layout, public Turned {
 public:
  core::Event<> Scrolled;

  /// How much of the content lies before the view, and after it. Less than 0 where it has been pulled away from there.
  virtual float Before() const = 0;
  virtual float After() const = 0;

  /// Towards the end, if it is more than 0.
  virtual void ScrollBy(float distance) = 0;

  /// How far it is beyond its end or, less than 0, beyond its beginning.
  float Overshoot() const;

  void Stop();

  /// Only where it goes up and down.
  bool Turn(float steps) override;

  void OnUpdate() override;
  bool OnCatch(const Pointer&) override;
  bool OnDragBegin(const Pointer& pointer) override;
  void OnDrag(const Pointer& pointer) override;
  void OnDragEnd(const Pointer&) override { _isHeld = false; }

 protected:
  explicit Scroller(Axis axis);

  float Speed() const { return _speed; }

  /// Scrolls until `left` tells that nothing is left, in place of any other motion. A finger ends it.
  Motion Glide(float seconds, std::function<float()> left);

  const Axis _axis;

 private:
  float _speed = 0;
  float _dragged = 0;  // since the last update
  bool _isHeld = false;
  Motion _glide;
};

/// Scrolls its only child.
class Scroll : public Scroller {
 public:
  Scroll() : Scroller(Setting<bool>("horizontal") ? Width : Height) {}

  float Before() const override { return _position; }
  float After() const override;
  void ScrollBy(float distance) override;

  /// To a share of the way: 0 is the beginning, 1 the end.
  void JumpTo(float share);
  Motion ScrollTo(float share, float seconds);

  float Fit(Axis axis) override;
  void Arrange(Axis axis) override;

 private:
  float DistanceTo(float share) const;

  float _position = 0;
};

}  // namespace ui
