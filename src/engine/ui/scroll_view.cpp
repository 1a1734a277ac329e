/*
 * Scrolls content along one axis and decides how it moves when no finger holds it. Presses, drags,
 * the wheel and animations all change the place through the virtual ScrollBy, while OnUpdate runs
 * the physics between them: speed with friction, and a spring at the ends. A fling and an
 * animation exclude each other, since Stop ends both before a new movement begins. ScrollView adds
 * a single position, from which its distances and the bounds of its content follow.
 */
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
  constexpr float RoundingError = 0.1f;
  // Beyond the start, a distance of -30 is the smaller one and stays -30. Beyond the end, 620 to
  // the start and -20 to the end give 20.
  float overshootAtEnd = std::max(-DistanceToEnd(), 0.0f);
  float overshoot = std::min(DistanceToStart(), overshootAtEnd);  // content that fits into the view stays at its start
  return std::abs(overshoot) < RoundingError ? 0 : overshoot;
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
    RemoveOvershoot();
  }
  return _axis == Height;
}

Motion Scroller::AnimateScroll(float seconds, std::function<float()> remainingDistance) {
  Stop();
  auto apply = [this, remainingDistance = std::move(remainingDistance), lastProgress = 0.0f](float progress) mutable {
    // Scroll a fraction of the remaining distance, because this distance can change on the way.
    float remainingProgress = 1 - lastProgress;
    // A step from progress 0.75 to 0.8 covers 0.05 / 0.25, a fifth of the distance that remains.
    // At 1 there is nothing left to divide by, so the whole rest is taken.
    float fraction = remainingProgress > 0 ? (progress - lastProgress) / remainingProgress : 1;
    lastProgress = progress;
    ScrollBy(remainingDistance() * fraction);
    if (progress == 1) {
      CorrectEndPosition(remainingDistance);  // the distance was an estimate until the target came into view
    }
  };
  _scrollMotion = Play({.seconds = seconds, .apply = std::move(apply), .easing = Ease::InOutSine});
  return _scrollMotion;
}

/// Scrolls several times if necessary, because each time can change the estimate.
void Scroller::CorrectEndPosition(const std::function<float()>& remainingDistance) {
  constexpr int MaxAttempts = 10;
  for (int i = 0; i < MaxAttempts && std::abs(remainingDistance()) > 0.5f; ++i) {
    ScrollBy(remainingDistance());
  }
}

void Scroller::OnUpdate() {
  float seconds = GetStage().FrameSeconds();
  if (seconds <= 0) {
    return;
  }
  if (_isHeld) {
    float dragSpeed = _draggedDistance / seconds;
    // Cleared on each update, so a finger that rests brings the speed towards 0 and its release
    // flings nothing.
    _draggedDistance = 0;
    _speed = std::lerp(_speed, dragSpeed, 0.5f);
    return;
  }
  float overshoot = Overshoot();
  if (_speed == 0 && overshoot == 0) {
    return;
  }
  bool isAlmostAtRest = std::abs(overshoot) < 1 && std::abs(_speed) < 20;
  if (isAlmostAtRest) {
    _speed = 0;
    ScrollBy(-overshoot);
    return;
  }
  // The exponential ties the pull to time, not to the frame rate: without speed, about 70 % of the
  // overshoot goes in 0.1 seconds, in one step or in several.
  float springDistance = overshoot * (1 - std::exp(-Spring * seconds));
  ScrollBy(_speed * seconds - springDistance);
  float friction = overshoot == 0 ? Friction : FrictionBeyondEnds;
  _speed *= std::exp(-friction * seconds);
}

bool Scroller::OnInterceptPress(const Pointer&) {
  // What an earlier drag left over must not count towards the speed of the next one.
  _draggedDistance = 0;
  bool isMoving = std::abs(_speed) > MinMovingSpeed || _scrollMotion.IsPlaying();
  Stop();
  return isMoving;
}

bool Scroller::OnDragBegin(const Pointer& pointer) {
  Point offset = pointer.position - pointer.pressPosition;
  // Equal offsets count as vertical.
  Axis dragAxis = std::abs(offset.x) > std::abs(offset.y) ? Width : Height;
  _isHeld = dragAxis == _axis;
  return _isHeld;
}

void Scroller::OnDrag(const Pointer& pointer) {
  float distance = -(_axis == Width ? pointer.movement.x : pointer.movement.y);
  bool increasesOvershoot = distance * Overshoot() > 0;
  if (increasesOvershoot) {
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
  // The sum is the scrollable length, whatever the position. It is below 0 for content smaller
  // than the view, which then goes to its start.
  return fraction * std::max(DistanceToStart() + DistanceToEnd(), 0.0f) - _position;
}

void ScrollView::JumpTo(float fraction) {
  // Brings the sizes up to date before the distance is measured from them.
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
    // Along the scroll axis the content has its preferred size, even beyond the view, and keeps
    // its position through a new layout.
    if (axis == _axis) {
      content->SetBounds(axis, -_position, content->PreferredSize(axis));
    } else {
      content->PlaceByAnchors(axis, 0, GetNode().Size(axis));
    }
  }
}

}  // namespace ui
