/*
 * Moves content along one axis by finger, wheel, fling or timed glide, which all go through the
 * virtual ScrollBy. A drag scrolls at once and adds up its distance, which OnUpdate turns into a
 * speed. After the release, OnUpdate lets that speed die away and pulls the content back from
 * beyond its ends. Scroll keeps the position and derives its limits from the sizes of its child
 * and its node.
 */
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

float Scroller::Overshoot() const {
  float before = Before();
  // With 1000 of content in a view of 400, a position of 650 gives 650 before and -50 after, so it
  // is 50 too far. Shorter content belongs at its beginning.
  float overshoot = before < 0 ? before : std::max(std::min(before, -After()), 0.0f);
  return std::abs(overshoot) < 0.1f ? 0 : overshoot;  // what is left by rounding
}

void Scroller::Stop() {
  _speed = 0;
  _glide.Kill();
}

bool Scroller::Turn(float steps) {
  constexpr float Step = 160;
  if (_axis == Height) {
    Stop();
    ScrollBy(-steps * Step);
    ScrollBy(-Overshoot());
  }
  return _axis == Height;
}

Motion Scroller::Glide(float seconds, std::function<float()> left) {
  Stop();
  auto apply = [this, left = std::move(left), last = 0.0f](float share) mutable {
    // Takes a part of what is left now: from 0.5 to 0.6 that is 0.1 / 0.5, a fifth.
    float part = last < 1 ? (share - last) / (1 - last) : 1;
    last = share;
    ScrollBy(left() * part);
    for (int i = 0; share == 1 && std::abs(left()) > 0.5f && i < 10; ++i) {  // it was an estimate
      ScrollBy(left());
    }
  };
  _glide = Play({.seconds = seconds, .apply = std::move(apply), .pace = Ease::InOutSine});
  return _glide;
}

void Scroller::OnUpdate() {
  float seconds = GetStage().Seconds();
  if (seconds <= 0) {
    return;
  }
  if (_isHeld) {
    // With 10 dragged in 0.02 seconds and a speed of 200, the new speed is halfway to 500, so 350.
    _speed = std::lerp(_speed, std::exchange(_dragged, 0) / seconds, 0.5f);
    return;
  }
  float overshoot = Overshoot();
  if (_speed == 0 && overshoot == 0) {
    return;
  }
  // Decay alone would never quite reach 0, so the last bit is done in one step.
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
  bool isMoving = std::abs(_speed) > MovingSpeed || _glide.IsPlaying();
  Stop();
  return isMoving;
}

bool Scroller::OnDragBegin(const Pointer& pointer) {
  Point way = pointer.position - pointer.pressedAt;
  _isHeld = (std::abs(way.x) > std::abs(way.y)) == (_axis == Width);
  return _isHeld;
}

void Scroller::OnDrag(const Pointer& pointer) {
  float distance = -(_axis == Width ? pointer.movement.x : pointer.movement.y);
  // Only a pull further out is halved; the way back follows the finger fully.
  if (distance * Overshoot() > 0) {
    distance /= 2;
  }
  _dragged += distance;
  ScrollBy(distance);
}

float Scroll::After() const {
  const auto& children = GetNode().Children();
  return children.empty() ? -_position : children[0]->Size(_axis) - GetNode().Size(_axis) - _position;
}

void Scroll::ScrollBy(float distance) {
  if (distance == 0) {
    return;
  }
  _position += distance;
  for (Node* content : GetNode().Children()) {
    content->Put(_axis, -_position, content->Size(_axis));
  }
  Scrolled.Raise();
}

// Before and After add up to the whole way at any position. If that is 600, a share of 0.5 at
// position 100 gives 200.
float Scroll::DistanceTo(float share) const { return share * std::max(Before() + After(), 0.0f) - _position; }

void Scroll::JumpTo(float share) {
  GetStage().LayOut();
  Stop();
  ScrollBy(DistanceTo(share));
}

Motion Scroll::ScrollTo(float share, float seconds) {
  return Glide(seconds, [this, share] { return DistanceTo(share); });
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
