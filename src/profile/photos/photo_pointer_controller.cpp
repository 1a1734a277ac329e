/*
 * Turns touches and arrow keys in the photo viewer into page turns, scrolling, zooming, double
 * taps and closing. While fingers drag, their latest positions are kept in _fingers. The first
 * clear movement chooses a gesture and saves the starting state, and later movements can't switch
 * to another gesture until all fingers are lifted. A vertical scroll ends by closing the viewer or
 * moving the photo back, while a zoom springs back as soon as one finger is lifted.
 */
#include "photo_pointer_controller.h"

#include "engine/scene/stage.h"
#include "photo_view_item.h"
#include "ui/framework/screen_base.h"

namespace client {

namespace {

constexpr float MoveThresholdX = 70;
constexpr float FadeOutFraction = 0.35f;  // of the height; dragging a photo this far makes the viewer transparent

double Now() { return Loop::Current().RealTime.Now(); }

float LengthOf(Point offset) { return std::hypot(offset.x, offset.y); }

}  // namespace

PhotoPointerController::PhotoPointerController() {
  _photos->GetNode().SetTouchable(false);  // this component receives all touches, and passes drags on to the pager
  _keyboard->UnhandledKey.Add(this, &PhotoPointerController::OnKey);
}

void PhotoPointerController::OnCreate() { _screen = GetNode().FindAncestor<ScreenBase>(); }

/// Ignores keys while something covers the photos.
void PhotoPointerController::OnKey(device::Key key) {
  if (!GetStage().GetPointerInput().CanPress(GetNode())) {
    return;
  }
  if (key == device::Key::Left) {
    TurnPages(-1);
  } else if (key == device::Key::Right) {
    TurnPages(1);
  }
}

void PhotoPointerController::TurnPages(int pages) {
  // A cast of -1 gives the largest value, and the sum wraps around again, so page 2 becomes page
  // 1.
  std::size_t next = _photos->CentredPanel() + static_cast<std::size_t>(pages);
  if (next < _photos->Count()) {  // also false before the first page, because `next` wraps around
    _photos->GoToPanel(next);
  }
}

/// Turns the page if the position is near the left or right edge. Otherwise, returns false.
bool PhotoPointerController::TryTurnPage(Point position) {
  constexpr float EdgeFraction = 0.25f;
  float fraction = position.x / GetNode().Size().x;
  if (fraction < EdgeFraction) {
    TurnPages(-1);
    // Also true on the first page, where nothing turns, so that a tap at the edge isn't treated as
    // a tap on or beside the photo.
    return true;
  }
  if (fraction > 1 - EdgeFraction) {
    TurnPages(1);
    return true;
  }
  return false;
}

// Returns the picture on the centred page, or null if there are no pages.
Picture* PhotoPointerController::Image() const {
  if (_photos->Count() == 0) {
    return nullptr;
  }
  return &_photos->GetNode().Children()[_photos->CentredPanel()]->Find<PhotoViewItem>()->Image();
}

void PhotoPointerController::OnClick(const Pointer& pointer) {
  const Picture* image = Image();
  bool isDragging = !_fingers.empty();
  if (isDragging || !image) {
    return;
  }
  if (TryTurnPage(pointer.position)) {
    return;
  }
  Point positionInImage = image->GetNode().ToStage().Inverse()(pointer.position);
  bool isPhotoLoaded = image->GetPicture() != nullptr;
  // Before the photo has loaded, its area can't be compared with the tap, so the tap doesn't close
  // the viewer.
  bool isBesidePhoto = isPhotoLoaded && !image->PictureArea().Contains(positionInImage);
  if (isBesidePhoto) {
    _screen->Close();
  } else {
    OnPhotoTap(pointer.position);
  }
}

void PhotoPointerController::OnPhotoTap(Point position) {
  constexpr double DoubleTapTime = 0.5;
  constexpr float MaxDistanceFraction = 0.07f;  // of the diagonal
  // In a viewer of 800 x 600, the diagonal is 1000 and the taps may be up to 70 apart.
  float maxDistance = MaxDistanceFraction * LengthOf(GetNode().Size());
  bool isNearLastTap = LengthOf(position - _lastTapPosition) <= maxDistance;
  bool isSoonAfterLastTap = Now() - _lastTapTime <= DoubleTapTime;
  bool isStrayTap = isSoonAfterLastTap && !isNearLastTap;
  // A stray tap leaves the saved time and position alone. Taps at 0 and 0.4 seconds in the same
  // place still make a double tap if another finger touches elsewhere at 0.2 seconds.
  if (isStrayTap) {
    return;
  }
  if (isSoonAfterLastTap) {
    DoubleTapped.Raise(position);
  }
  _lastTapTime = Now();  // also after a double tap, so that each further tap repeats it
  _lastTapPosition = position;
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
  // The pager follows a single finger, so that a second one doesn't move it as well.
  bool isFirstFinger = _fingers.begin()->first == pointer.finger;
  if (_gesture == Gesture::ScrollHorizontal && isFirstFinger) {
    _photos->OnDrag(pointer);
  } else if (_gesture == Gesture::Zoom) {
    Zoom();
  } else if (_gesture == Gesture::ScrollVertical) {
    ScrollVertically(pointer.movement.y);
  }
}

/// Moves the photo up or down. The further it is from the centre, the more the viewer fades out.
void PhotoPointerController::ScrollVertically(float distance) {
  Node& image = Image()->GetNode();
  image.SetPosition(image.Position() + Point{0, distance});
  // With a height of 1000, the viewer is fully transparent at a distance of 350, and half
  // transparent at 175.
  float fadeOutDistance = FadeOutFraction * GetNode().Size().y;
  _screen->GetNode().SetOpacity(1 - std::min(std::abs(image.Position().y) / fadeOutDistance, 1.0f));
}

void PhotoPointerController::ChooseGesture(const Pointer& pointer) {
  constexpr float MoveThresholdY = 120;
  Point offset = pointer.position - pointer.pressPosition;
  // Two fingers are tested first, because a pinch also moves each finger. Vertical comes before
  // horizontal: an offset of (80, 130) scrolls vertically, and (80, 100) horizontally.
  if (_fingers.size() == 2) {
    _gesture = Gesture::Zoom;
  } else if (std::abs(offset.y) > MoveThresholdY) {
    _gesture = Gesture::ScrollVertical;
  } else if (std::abs(offset.x) > MoveThresholdX) {
    // If the pager refuses the drag, the gesture stays open and the next movement tries again.
    bool isHorizontalDrag = _photos->OnDragBegin(pointer);
    _gesture = isHorizontalDrag ? Gesture::ScrollHorizontal : Gesture::None;
  }
  if (_gesture != Gesture::None) {
    SaveGestureStart();
  }
}

void PhotoPointerController::SaveGestureStart() {
  // A photo that is still springing back has to reach its final place first. Otherwise, a
  // half-finished position and scale would be saved as the start, and the animation would compete
  // with the fingers.
  _springMotion.Complete();
  const Node& image = *Image();
  _startPinch = MeasurePinch();
  _startScale = image.Get(Property::ScaleX);
  _startPosition = image.Position();
  _startTime = Now();
}

// The middle is measured in the page, because the photo itself moves and scales during the zoom.
// It is relative to the page's centre, so that Zoom() can subtract the photo's position from it.
// With one finger, the distance is 0.
PhotoPointerController::Pinch PhotoPointerController::MeasurePinch() const {
  Point first = _fingers.begin()->second;
  Point last = _fingers.rbegin()->second;
  const Node& page = *Image()->GetNode().Parent();
  Point middle = page.ToStage().Inverse()((first + last) * 0.5f);
  return {LengthOf(last - first), middle - page.Area().Centre()};
}

/// Keeps the same part of the photo between the fingers.
void PhotoPointerController::Zoom() {
  // A starting distance of 0 would cause a division by zero below.
  if (_fingers.size() < 2 || _startPinch.distance == 0) {
    return;
  }
  Pinch current = MeasurePinch();
  float factor = current.distance / _startPinch.distance;
  Node& image = *Image();
  image.SetScale(factor * _startScale);
  // If the fingers' middle stays at 50 while their distance doubles, a photo that started at 0
  // moves to 50 - 50 * 2 = -50. The point that was at 50 is then at -50 + 100 = 50 again.
  Point middleInPhoto = _startPinch.middle - _startPosition;
  image.SetPosition(current.middle - middleInPhoto * factor);
}

void PhotoPointerController::OnDragEnd(const Pointer& pointer) {
  _fingers.erase(pointer.finger);
  _lastTapTime = 0;  // the next tap can't complete a double tap
  if (_gesture == Gesture::Zoom) {
    SpringBack();
    // The remaining finger must not start a new gesture. Once it is lifted too, the gesture is
    // reset below without further action.
    _gesture = Gesture::WaitForReset;
  }
  if (!_fingers.empty()) {
    return;
  }
  Gesture endedGesture = std::exchange(_gesture, Gesture::None);
  if (endedGesture == Gesture::ScrollHorizontal && _photos->Count() > 0) {
    _photos->OnDragEnd(pointer);
  } else if (endedGesture == Gesture::ScrollVertical) {
    EndVerticalScroll();
  } else if (endedGesture == Gesture::None && !pointer.isCancelled) {
    float distance = LengthOf(pointer.position - pointer.pressPosition);
    bool isMeantAsTap = distance <= MoveThresholdX;  // the finger may slip a little
    if (isMeantAsTap) {
      // Uses the place where the finger was pressed, because it may have slipped across the edge
      // zone since.
      TryTurnPage(pointer.pressPosition);
    }
  }
}

void PhotoPointerController::EndVerticalScroll() {
  constexpr float MinCloseSpeed = 3000;  // units per second
  // This is 0.28 of the height, so with a height of 1000 the photo has to be more than 280 from
  // the centre.
  constexpr float MinCloseFraction = 0.8f * FadeOutFraction;
  const Picture* image = Image();
  float offset = image ? image->GetNode().Position().y : 0;
  bool isFar = std::abs(offset) > MinCloseFraction * GetNode().Size().y;
  auto scrollSeconds = static_cast<float>(Now() - _startTime);
  // Measured from where the gesture was chosen, to match _startTime.
  float scrollDistance = std::abs(offset - _startPosition.y);
  // Multiplying avoids a division by zero if no time has passed. In 0.1 seconds, the photo has to
  // move more than 300 units.
  bool isFast = scrollDistance > MinCloseSpeed * scrollSeconds;
  if (isFar || isFast) {
    _screen->Close();
  } else {
    SpringBack();
  }
}

void PhotoPointerController::SpringBack() {
  constexpr float Seconds = 0.2f;
  // Ends an earlier spring motion, so that two of them don't animate the same properties.
  _springMotion.Complete();
  if (Picture* image = Image()) {
    _springMotion = Play(Move(*image, {}, Seconds, Ease::InCubic))
                        .With(Scale(*image, 1, Seconds, Ease::InCubic))
                        .With(Fade(*_screen, 1, Seconds, Ease::InCubic));
  }
}

}  // namespace client
