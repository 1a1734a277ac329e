#include "photo_pointer_controller.h"

#include "engine/scene/stage.h"
#include "photo_view_item.h"
#include "ui/framework/screen_base.h"

namespace client {

namespace {

constexpr float MoveThresholdX = 70;

double Now() { return Loop::Current().RealTime.Now(); }

float LengthOf(Point way) { return std::hypot(way.x, way.y); }

}  // namespace

PhotoPointerController::PhotoPointerController() {
  _photos->GetNode().SetTouched(false);
  _keyboard->KeyLeft.Add(this, &PhotoPointerController::OnKey);
}

void PhotoPointerController::OnCreate() { _screen = GetNode().FindAbove<ScreenBase>(); }

/// Only while nothing covers the photos.
void PhotoPointerController::OnKey(device::Key key) {
  int pages = key == device::Key::Left ? -1 : key == device::Key::Right ? 1 : 0;
  if (pages != 0 && GetStage().GetPointers().Reaches(GetNode())) {
    GoBy(pages);
  }
}

void PhotoPointerController::GoBy(int pages) {
  std::size_t next = _photos->CentredPanel() + static_cast<std::size_t>(pages);
  if (next < _photos->Count()) {  // one before the first is none, too
    _photos->GoToPanel(next);
  }
}

/// Tells whether this was at a side.
bool PhotoPointerController::TapSide(Point place) {
  constexpr float Side = 0.25f;
  float share = place.x / GetNode().Size().x;
  bool isLeft = share < Side;
  bool isSide = isLeft || share > 1 - Side;
  if (isSide) {
    GoBy(isLeft ? -1 : 1);
  }
  return isSide;
}

Picture* PhotoPointerController::Image() const {
  if (_photos->Count() == 0) {
    return nullptr;
  }
  return &_photos->GetNode().Children()[_photos->CentredPanel()]->Find<PhotoViewItem>()->Image();
}

void PhotoPointerController::OnClick(const Pointer& pointer) {
  constexpr double DoubleTapTime = 0.5;
  constexpr float DoubleTapReach = 0.07f;  // of the diagonal
  Point size = GetNode().Size();
  const Picture* image = Image();
  if (!_fingers.empty() || !image || TapSide(pointer.position)) {
    return;
  }
  if (image->GetPicture() && !image->PictureArea().Contains(image->GetNode().ToStage().Inverse()(pointer.position))) {
    _screen->Close();
    return;
  }
  if (Now() - _lastTapTime <= DoubleTapTime) {
    if (LengthOf(pointer.position - _lastTap) > DoubleTapReach * LengthOf(size)) {
      return;
    }
    DoubleTapped.Raise(pointer.position);
  }
  _lastTapTime = Now();
  _lastTap = pointer.position;
}

bool PhotoPointerController::OnDragBegin(const Pointer& pointer) {
  _fingers[pointer.finger] = pointer.position;
  return true;
}

void PhotoPointerController::OnDrag(const Pointer& pointer) {
  _fingers[pointer.finger] = pointer.position;
  if (_gesture == Gesture::None && Image()) {
    ChooseGesture(pointer);
  }
  if (_gesture == Gesture::ScrollHorizontal && _fingers.begin()->first == pointer.finger) {
    _photos->OnDrag(pointer);
  } else if (_gesture == Gesture::Zoom) {
    Zoom();
  } else if (Node* image = _gesture == Gesture::ScrollVertical ? &Image()->GetNode() : nullptr) {
    image->SetPosition(image->Position() + Point{0, pointer.movement.y});
    _screen->GetNode().SetOpacity(1 - std::min(std::abs(image->Position().y) / (0.35f * GetNode().Size().y), 1.0f));
  }
}

void PhotoPointerController::ChooseGesture(const Pointer& pointer) {
  constexpr float MoveThresholdY = 120;
  Point way = pointer.position - pointer.pressedAt;
  if (_fingers.size() == 2) {
    _gesture = Gesture::Zoom;
  } else if (std::abs(way.y) > MoveThresholdY) {
    _gesture = Gesture::ScrollVertical;
  } else if (std::abs(way.x) > MoveThresholdX && _photos->OnDragBegin(pointer)) {
    _gesture = Gesture::ScrollHorizontal;
  } else {
    return;
  }
  _springing.Complete();
  const Node& image = *Image();
  _pinch = Measure();
  _scale = image.Get(Property::ScaleX);
  _position = image.Position();
  _startTime = Now();
}

PhotoPointerController::Pinch PhotoPointerController::Measure() const {
  Point one = _fingers.begin()->second;
  Point other = _fingers.rbegin()->second;
  const Node& page = *Image()->GetNode().Parent();
  Point middle = page.ToStage().Inverse()((one + other) * 0.5f);
  return {LengthOf(other - one), middle - page.Area().Centre()};
}

/// What was between the fingers stays there.
void PhotoPointerController::Zoom() {
  if (_fingers.size() < 2 || _pinch.distance == 0) {
    return;
  }
  Pinch now = Measure();
  float factor = now.distance / _pinch.distance;
  Node& image = *Image();
  image.SetScale(factor * _scale);
  image.SetPosition(now.middle - (_pinch.middle - _position) * factor);
}

void PhotoPointerController::OnDragEnd(const Pointer& pointer) {
  _fingers.erase(pointer.finger);
  _lastTapTime = 0;  // the next tap is the first one
  if (_gesture == Gesture::Zoom) {
    SpringBack();
    _gesture = Gesture::WaitForReset;
  }
  if (!_fingers.empty()) {
    return;
  }
  Gesture gesture = std::exchange(_gesture, Gesture::None);
  if (gesture == Gesture::ScrollHorizontal && _photos->Count() > 0) {
    _photos->OnDragEnd(pointer);
  } else if (gesture == Gesture::ScrollVertical) {
    EndScrollVertical();
  } else if (gesture == Gesture::None && !pointer.isLost &&
             LengthOf(pointer.position - pointer.pressedAt) <= MoveThresholdX) {
    TapSide(pointer.pressedAt);  // the finger has only slipped
  }
}

void PhotoPointerController::EndScrollVertical() {
  constexpr float CloseSpeed = 3000;  // units a second
  const Picture* image = Image();
  float way = image ? image->GetNode().Position().y : 0;
  bool isFar = std::abs(way) > 0.8f * 0.35f * GetNode().Size().y;
  bool isFast = std::abs(way - _position.y) > CloseSpeed * static_cast<float>(Now() - _startTime);
  if (isFar || isFast) {
    _screen->Close();
  } else {
    SpringBack();
  }
}

void PhotoPointerController::SpringBack() {
  constexpr float Seconds = 0.2f;
  _springing.Complete();
  if (Picture* image = Image()) {
    _springing = Play(Move(*image, {}, Seconds, Ease::InCubic))
                     .With(Scale(*image, 1, Seconds, Ease::InCubic))
                     .With(Fade(*_screen, 1, Seconds, Ease::InCubic));
  }
}

}  // namespace client
