#pragma once

#include "engine/scene/layout.h"
#include "engine/scene/motion.h"
#include "engine/scene/pointer.h"

namespace ui {

using namespace scene;

/// Interface for components that react to the mouse wheel.
class WheelHandler {
 public:
  virtual ~WheelHandler() = default;

  /// Positive steps scroll up. Returns false if the event was not handled.
  virtual bool OnWheel(float steps) = 0;
};

/// Base class of scroll views and lists, whose content can be larger than their node. The content follows the finger,
/// keeps moving when flung, and springs back at its ends.
class Scroller : public Layout, public WheelHandler {
 public:
  core::Event<> Scrolled;

  // How far the view can scroll towards each end of the content. Negative if it has scrolled past that end.
  virtual float DistanceToStart() const = 0;
  virtual float DistanceToEnd() const = 0;

  /// Positive distances scroll towards the end.
  virtual void ScrollBy(float distance) = 0;

  /// Returns how far the content is pulled beyond its end or, if negative, beyond its start.
  float Overshoot() const;

  /// If the content is pulled beyond one of its ends, moves it back there immediately.
  void RemoveOvershoot() { ScrollBy(-Overshoot()); }

  /// Stops all movement.
  void Stop();

  /// Does nothing if the content scrolls horizontally.
  bool OnWheel(float steps) override;

  void OnUpdate() override;
  void OnDisable() override { _speed = 0; }  // or a fling would continue when the view is shown again
  bool OnInterceptPress(const Pointer&) override;
  bool OnDragBegin(const Pointer& pointer) override;
  void OnDrag(const Pointer& pointer) override;
  void OnDragEnd(const Pointer&) override { _isHeld = false; }

 protected:
  explicit Scroller(Axis axis);

  float Speed() const { return _speed; }

  /// Scrolls smoothly until `remainingDistance` returns 0. Replaces any current scroll animation, and stops when the
  /// player touches the content.
  Motion AnimateScroll(float seconds, std::function<float()> remainingDistance);

  const Axis _axis;

 private:
  void CorrectEndPosition(const std::function<float()>& remainingDistance);

  float _speed = 0;
  float _draggedDistance = 0;  // since the last update
  bool _isHeld = false;        // whether a finger is dragging the content
  Motion _scrollMotion;
};

/// Scrolls its only child.
class ScrollView : public Scroller {
 public:
  ScrollView() : Scroller(Setting<bool>("horizontal") ? Width : Height) {}

  float DistanceToStart() const override { return _position; }
  float DistanceToEnd() const override;
  void ScrollBy(float distance) override;

  /// Scrolls immediately to a fraction of the content: 0 is the start, 1 the end.
  void JumpTo(float fraction);
  Motion ScrollTo(float fraction, float seconds);

  float PreferredSize(Axis axis) override;
  void Arrange(Axis axis) override;

 private:
  float DistanceTo(float fraction) const;

  float _position = 0;
};

}  // namespace ui
