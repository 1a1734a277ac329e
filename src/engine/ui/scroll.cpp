#include "scroll.h"

#include "engine/scene/stage.h"

namespace ui {

namespace {

// How fast these die away, by the second.
constexpr float Friction = 2;
constexpr float FrictionBeyondEnds = 15;
constexpr float Spring = 12;

constexpr float MovingSpeed = 100;  // a press stops what is faster, and does nothing else

}  // namespace

Scroller::Scroller(Axis axis) : _axis(axis) { GetNode().SetClip(Setting<float>("clip")); }

void Scroller::OnUpdate() {
  float seconds = GetStage().Seconds();
  if (seconds <= 0) {
    return;
  }
  if (_isHeld) {
    _speed = std::lerp(_speed, std::exchange(_dragged, 0) / seconds, 0.5f);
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

bool Scroller::OnCatch(const Pointer&) {
  _dragged = 0;
  return std::abs(std::exchange(_speed, 0)) > MovingSpeed;
}

bool Scroller::OnDragBegin(const Pointer& pointer) {
  Point way = pointer.position - pointer.pressedAt;
  _isHeld = (std::abs(way.x) > std::abs(way.y)) == (_axis == Width);
  return _isHeld;
}

void Scroller::OnDrag(const Pointer& pointer) {
  float distance = -(_axis == Width ? pointer.movement.x : pointer.movement.y);
  if (distance * Overshoot() > 0) {
    distance /= 2;
  }
  _dragged += distance;
  ScrollBy(distance);
}

void Scroll::ScrollBy(float distance) {
  _position += distance;
  for (Node* content : GetNode().Children()) {
    content->Put(_axis, -_position, content->Size(_axis));
  }
}

float Scroll::Overshoot() const {
  const auto& children = GetNode().Children();
  float most = children.empty() ? 0 : children[0]->Size(_axis) - GetNode().Size(_axis);
  float overshoot = _position - std::clamp(_position, 0.0f, std::max(most, 0.0f));
  return std::abs(overshoot) < 0.1f ? 0 : overshoot;  // what is left by rounding
}

float Scroll::Fit(Axis axis) {
  float size = 0;
  for (Node* content : GetNode().Children()) {
    size = std::max(size, content->Fit(axis));
  }
  return size;
}

void Scroll::Arrange(Axis axis) {
  for (Node* content : GetNode().Children()) {
    if (axis == _axis) {
      content->Put(axis, -_position, content->Fit(axis));
    } else {
      content->Place(axis, 0, GetNode().Size(axis));
    }
  }
}

}  // namespace ui
