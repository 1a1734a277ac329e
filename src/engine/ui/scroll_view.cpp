#include "scroll_view.h"

#include "engine/scene/stage.h"

namespace ui {

namespace {

// Decay rates per second.
constexpr float Friction = 2;
constexpr float FrictionBeyondEnds = 15;
constexpr float Spring = 12;

constexpr float MinMovingSpeed = 100;  // if it scrolls faster, a press only stops it

}  // namespace

Scroller::Scroller(Axis axis) : _axis(axis) { GetNode().SetClip(Setting<float>("clipRadius")); }

float Scroller::Overshoot() const {
  float distanceToStart = DistanceToStart();
  float overshoot = distanceToStart < 0 ? distanceToStart : std::max(std::min(distanceToStart, -DistanceToEnd()), 0.0f);
  return std::abs(overshoot) < 0.1f ? 0 : overshoot;  // rounding errors
}

void Scroller::Stop() {
  _speed = 0;
  _scrollMotion.Kill();
}

bool Scroller::OnWheel(float steps) {
  constexpr float DistancePerStep = 160;
  if (_axis == Height) {
    Stop();
    ScrollBy(-steps * DistancePerStep);
    ScrollBy(-Overshoot());
  }
  return _axis == Height;
}

Motion Scroller::AnimateScroll(float seconds, std::function<float()> remainingDistance) {
  Stop();
  auto apply = [this, remainingDistance = std::move(remainingDistance), lastProgress = 0.0f](float progress) mutable {
    float fraction = lastProgress < 1 ? (progress - lastProgress) / (1 - lastProgress) : 1;
    lastProgress = progress;
    ScrollBy(remainingDistance() * fraction);
    // The distance may have been an estimate, so scroll the rest.
    for (int i = 0; progress == 1 && std::abs(remainingDistance()) > 0.5f && i < 10; ++i) {
      ScrollBy(remainingDistance());
    }
  };
  _scrollMotion = Play({.seconds = seconds, .apply = std::move(apply), .easing = Ease::InOutSine});
  return _scrollMotion;
}

void Scroller::OnUpdate() {
  float seconds = GetStage().FrameSeconds();
  if (seconds <= 0) {
    return;
  }
  if (_isHeld) {
    _speed = std::lerp(_speed, std::exchange(_draggedDistance, 0) / seconds, 0.5f);
    return;
  }
  float overshoot = Overshoot();
  if (_speed == 0 && overshoot == 0) {
    return;
  }
  if (std::abs(overshoot) < 1 && std::abs(_speed) < 20) {
    _speed = 0;
    ScrollBy(-overshoot);
    return;
  }
  ScrollBy(_speed * seconds - overshoot * (1 - std::exp(-Spring * seconds)));
  _speed *= std::exp(-(overshoot == 0 ? Friction : FrictionBeyondEnds) * seconds);
}

bool Scroller::OnInterceptPress(const Pointer&) {
  _draggedDistance = 0;
  bool isMoving = std::abs(_speed) > MinMovingSpeed || _scrollMotion.IsPlaying();
  Stop();
  return isMoving;
}

bool Scroller::OnDragBegin(const Pointer& pointer) {
  Point offset = pointer.position - pointer.pressPosition;
  _isHeld = (std::abs(offset.x) > std::abs(offset.y)) == (_axis == Width);
  return _isHeld;
}

void Scroller::OnDrag(const Pointer& pointer) {
  float distance = -(_axis == Width ? pointer.movement.x : pointer.movement.y);
  if (distance * Overshoot() > 0) {
    distance /= 2;
  }
  _draggedDistance += distance;
  ScrollBy(distance);
}

float ScrollView::DistanceToEnd() const {
  const auto& children = GetNode().Children();
  return children.empty() ? -_position : children[0]->Size(_axis) - GetNode().Size(_axis) - _position;
}

void ScrollView::ScrollBy(float distance) {
  if (distance == 0) {
    return;
  }
  _position += distance;
  for (Node* content : GetNode().Children()) {
    content->SetBounds(_axis, -_position, content->Size(_axis));
  }
  Scrolled.Raise();
}

float ScrollView::DistanceTo(float fraction) const {
  return fraction * std::max(DistanceToStart() + DistanceToEnd(), 0.0f) - _position;
}

void ScrollView::JumpTo(float fraction) {
  GetStage().LayOut();
  Stop();
  ScrollBy(DistanceTo(fraction));
}

Motion ScrollView::ScrollTo(float fraction, float seconds) {
  return AnimateScroll(seconds, [this, fraction] { return DistanceTo(fraction); });
}

float ScrollView::PreferredSize(Axis axis) {
  float size = 0;
  for (Node* content : GetNode().Children()) {
    size = std::max(size, content->PreferredSize(axis));
  }
  return size;
}

void ScrollView::Arrange(Axis axis) {
  for (Node* content : GetNode().Children()) {
    if (axis == _axis) {
      content->SetBounds(axis, -_position, content->PreferredSize(axis));
    } else {
      content->PlaceByAnchors(axis, 0, GetNode().Size(axis));
    }
  }
}

}  // namespace ui
