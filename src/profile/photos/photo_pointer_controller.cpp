#include "photo_pointer_controller.h"

#include "engine/scene/stage.h"
#include "photo_view_item.h"
#include "ui/framework/screen_base.h"

namespace client {

namespace {

constexpr float MoveThresholdX = 70;

double Now() { return Loop::Current().RealTime.Now(); }

float LengthOf(Point offset) { return std::hypot(offset.x, offset.y); }

}  // namespace

PhotoPointerController::PhotoPointerController() {
  _photos->GetNode().SetTouchable(false);
  _keyboard->UnhandledKey.Add(this, &PhotoPointerController::OnKey);
}

void PhotoPointerController::OnCreate() { _screen = GetNode().FindAncestor<ScreenBase>(); }

/// Ignores keys while something covers the photos.
void PhotoPointerController::OnKey(device::Key key) {
  int pages = key == device::Key::Left ? -1 : key == device::Key::Right ? 1 : 0;
  if (pages != 0 && GetStage().GetPointerInput().CanPress(GetNode())) {
    TurnPages(pages);
  }
}

void PhotoPointerController::TurnPages(int pages) {
  std::size_t next = _photos->CentredPanel() + static_cast<std::size_t>(pages);
  if (next < _photos->Count()) {  // also false before the first page, because `next` wraps around
    _photos->GoToPanel(next);
  }
}

/// Returns false if the position is not near the left or right edge.
bool PhotoPointerController::TryTurnPage(Point position) {
  constexpr float SideFraction = 0.25f;
  float fraction = position.x / GetNode().Size().x;
  bool isLeft = fraction < SideFraction;
  bool isNearEdge = isLeft || fraction > 1 - SideFraction;
  if (isNearEdge) {
    TurnPages(isLeft ? -1 : 1);
  }
  return isNearEdge;
}

Picture* PhotoPointerController::Image() const {
  if (_photos->Count() == 0) {
    return nullptr;
  }
  return &_photos->GetNode().Children()[_photos->CentredPanel()]->Find<PhotoViewItem>()->Image();
}

void PhotoPointerController::OnClick(const Pointer& pointer) {
  constexpr double DoubleTapTime = 0.5;
  constexpr float MaxDoubleTapDistance = 0.07f;  // fraction of the diagonal
  Point size = GetNode().Size();
  const Picture* image = Image();
  if (!_fingers.empty() || !image || TryTurnPage(pointer.position)) {
    return;
  }
  if (image->GetPicture() && !image->PictureArea().Contains(image->GetNode().ToStage().Inverse()(pointer.position))) {
    _screen->Close();
    return;
  }
  if (Now() - _lastTapTime <= DoubleTapTime) {
    if (LengthOf(pointer.position - _lastTapPosition) > MaxDoubleTapDistance * LengthOf(size)) {
      return;
    }
    DoubleTapped.Raise(pointer.position);
  }
  _lastTapTime = Now();
  _lastTapPosition = pointer.position;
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
  Point offset = pointer.position - pointer.pressPosition;
  if (_fingers.size() == 2) {
    _gesture = Gesture::Zoom;
  } else if (std::abs(offset.y) > MoveThresholdY) {
    _gesture = Gesture::ScrollVertical;
  } else if (std::abs(offset.x) > MoveThresholdX && _photos->OnDragBegin(pointer)) {
    _gesture = Gesture::ScrollHorizontal;
  } else {
    return;
  }
  _springMotion.Complete();
  const Node& image = *Image();
  _startPinch = MeasurePinch();
  _startScale = image.Get(Property::ScaleX);
  _startPosition = image.Position();
  _startTime = Now();
}

PhotoPointerController::Pinch PhotoPointerController::MeasurePinch() const {
  Point one = _fingers.begin()->second;
  Point other = _fingers.rbegin()->second;
  const Node& page = *Image()->GetNode().Parent();
  Point middle = page.ToStage().Inverse()((one + other) * 0.5f);
  return {LengthOf(other - one), middle - page.Area().Centre()};
}

/// Keeps the same part of the photo between the fingers.
void PhotoPointerController::Zoom() {
  if (_fingers.size() < 2 || _startPinch.distance == 0) {
    return;
  }
  Pinch current = MeasurePinch();
  float factor = current.distance / _startPinch.distance;
  Node& image = *Image();
  image.SetScale(factor * _startScale);
  image.SetPosition(current.middle - (_startPinch.middle - _startPosition) * factor);
}

void PhotoPointerController::OnDragEnd(const Pointer& pointer) {
  _fingers.erase(pointer.finger);
  _lastTapTime = 0;  // the next tap can't complete a double tap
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
    EndVerticalScroll();
  } else if (gesture == Gesture::None && !pointer.isCancelled &&
             LengthOf(pointer.position - pointer.pressPosition) <= MoveThresholdX) {
    TryTurnPage(pointer.pressPosition);  // treat a short drag as a tap
  }
}

void PhotoPointerController::EndVerticalScroll() {
  constexpr float CloseSpeed = 3000;  // units per second
  const Picture* image = Image();
  float offset = image ? image->GetNode().Position().y : 0;
  bool isFar = std::abs(offset) > 0.8f * 0.35f * GetNode().Size().y;
  bool isFast = std::abs(offset - _startPosition.y) > CloseSpeed * static_cast<float>(Now() - _startTime);
  if (isFar || isFast) {
    _screen->Close();
  } else {
    SpringBack();
  }
}

void PhotoPointerController::SpringBack() {
  constexpr float Seconds = 0.2f;
  _springMotion.Complete();
  if (Picture* image = Image()) {
    _springMotion = Play(Move(*image, {}, Seconds, Ease::InCubic))
                        .With(Scale(*image, 1, Seconds, Ease::InCubic))
                        .With(Fade(*_screen, 1, Seconds, Ease::InCubic));
  }
}

}  // namespace client
