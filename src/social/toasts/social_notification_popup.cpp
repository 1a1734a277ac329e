#include "social_notification_popup.h"

#include "room/room_state_service.h"
#include "runtime/igame_room_actions.h"
#include "runtime/igame_screen.h"

namespace client {

SocialNotificationPopup::SocialNotificationPopup() {
  GetNode().SetPosition({0, -_hiddenY});
  GetNode().SetOpacity(0);
  _frame->CloseButton->Clicked.Add(this, &SocialNotificationPopup::Close);
  _frame->Timer->Over.Add(this, [this] {
    ShieldPlace();
    CloseByItself();
  });
}

bool SocialNotificationPopup::IsAllowed() const {
  const IGameScreen* table = _gameRoomActions ? _gameRoomActions->GameScreen() : nullptr;
  return !table || SkipNotificationsAllowedCheck() || table->IsSocialNotificationAllowed();
}

void SocialNotificationPopup::OnActivate() {
  if (!IsAllowed() || IsOutdated()) {
    CloseSilent();
    return;
  }
  MakeRoomAtTable();
  if (_roomState) {
    _roomState->RoomStateChanged.Add(this, &SocialNotificationPopup::MakeRoomAtTable);  // which may open below it
  }
  SetActive(true);
  SlideIn();
  _frame->Timer->Run();
}

/// So that it lies between the buttons in the corners, and above who sits there.
void SocialNotificationPopup::MakeRoomAtTable() {
  if (!_gameRoomActions || !_gameRoomActions->GameScreen()) {
    return;
  }
  Placement placement = GetNode().GetPlacement();
  placement.axes[Width].before = placement.axes[Width].after = _marginAtTable;
  placement.axes[Height].before = _topAtTable;
  GetNode().SetPlacement(placement);
}

HandleBackButtonResult SocialNotificationPopup::HandleBackButton() {
  Close();
  return HandleBackButtonResult::Block;
}

void SocialNotificationPopup::SlideIn() {
  _slide.Kill();
  _slide = Component::Play(Move(*this, {}, _appearDurationSeconds)).With(Fade(*this, 1, _appearDurationSeconds));
}

bool SocialNotificationPopup::BeginAnew() {
  if (!_isCanDrag || IsCompleted()) {
    return false;
  }
  _frame->Timer->BeginAnew();
  return true;
}

void SocialNotificationPopup::CloseByItself() {
  _isCanDrag = false;
  _frame->Timer->Stop();
  _slide.Kill();
  _slide =
      Component::Play(Move(*this, {0, -_hiddenY}, _appearDurationSeconds)).With(Fade(*this, 0, _appearDurationSeconds));
  CloseAfterDelay(_appearDurationSeconds);
}

void SocialNotificationPopup::Hold() {
  if (_isCanDrag) {
    _frame->Timer->Stop();
    _slide.Kill();
  }
}

void SocialNotificationPopup::LetGo() {
  if (_isCanDrag && !IsCompleted()) {
    SlideIn();
    _frame->Timer->Run();
  }
}

void SocialNotificationPopup::OnPress(const Pointer&) {
  _pointerDownTime = Loop::Current().RealTime.Now();
  Hold();
}

void SocialNotificationPopup::OnRelease(const Pointer& pointer) {
  double seconds = Loop::Current().RealTime.Now() - _pointerDownTime;
  if (_isCanDrag && !pointer.isLost && seconds <= _pointerHoldDurationSecondsForClick) {
    Clicked.Raise();
  }
  LetGo();
}

/// The finger may have begun on one of its buttons.
bool SocialNotificationPopup::OnDragBegin(const Pointer&) {
  Hold();
  return true;
}

void SocialNotificationPopup::OnDrag(const Pointer& pointer) {
  float y = GetNode().Get(Property::Y) + pointer.movement.y;
  if (_isCanDrag && y <= 0) {
    GetNode().Set(Property::Y, y);
    if (y < -_hideOnDragY) {
      CloseByItself();
    }
  }
}

void SocialNotificationPopup::OnDragEnd(const Pointer&) { LetGo(); }

}  // namespace client
