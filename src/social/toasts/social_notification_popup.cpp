#include "social_notification_popup.h"

#include "room/room_state_service.h"
#include "runtime/igame_room_actions.h"
#include "runtime/igame_screen.h"

namespace client {

SocialNotificationPopup::SocialNotificationPopup() {
  GetNode().SetPosition({0, -_hiddenY});
  GetNode().SetOpacity(0);
  _frame->CloseButton->Clicked.Add(this, &SocialNotificationPopup::Close);
  _frame->Timer->Elapsed.Add(this, [this] {
    BlockTapsBelow();  // the player may be about to tap the toast
    SlideOut();
  });
}

const IGameScreen* SocialNotificationPopup::FindGameScreen() const {
  return _gameRoomActions ? _gameRoomActions->GameScreen() : nullptr;
}

bool SocialNotificationPopup::IsAllowed() const {
  const IGameScreen* gameScreen = FindGameScreen();
  return !gameScreen || SkipNotificationsAllowedCheck() || gameScreen->IsSocialNotificationAllowed();
}

void SocialNotificationPopup::OnActivate() {
  if (!IsAllowed() || IsOutdated()) {
    CloseSilent();
    return;
  }
  FitToTable();
  if (_roomState) {
    _roomState->RoomStateChanged.Add(this, &SocialNotificationPopup::FitToTable);  // a table may open while it is shown
  }
  SetActive(true);  // without PopupBase::OnActivate(), because toasts have another animation and open silently
  SlideIn();
  _frame->Timer->Run();
}

/// Fits the toast between the buttons in the corners of the table, above the players.
void SocialNotificationPopup::FitToTable() {
  if (!FindGameScreen()) {
    return;
  }
  Placement placement = GetNode().GetPlacement();
  placement.axes[Width].leadingMargin = _marginAtTable;
  placement.axes[Width].trailingMargin = _marginAtTable;
  placement.axes[Height].leadingMargin = _topMarginAtTable;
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

bool SocialNotificationPopup::RestartTimer() {
  if (!_isCanDrag || IsCompleted()) {
    return false;
  }
  _frame->Timer->ResetElapsedTime();
  return true;
}

void SocialNotificationPopup::SlideOut() {
  _isCanDrag = false;
  _frame->Timer->Stop();
  _slide.Kill();
  _slide =
      Component::Play(Move(*this, {0, -_hiddenY}, _appearDurationSeconds)).With(Fade(*this, 0, _appearDurationSeconds));
  CloseAfterDelay(_appearDurationSeconds);
}

void SocialNotificationPopup::Pause() {
  if (_isCanDrag) {
    _frame->Timer->Stop();
    _slide.Kill();
  }
}

void SocialNotificationPopup::Resume() {
  if (_isCanDrag && !IsCompleted()) {
    SlideIn();
    _frame->Timer->Run();
  }
}

void SocialNotificationPopup::OnPress(const Pointer&) {
  _pointerDownTime = Loop::Current().RealTime.Now();
  Pause();
}

void SocialNotificationPopup::OnRelease(const Pointer& pointer) {
  if (!_isCanDrag) {
    return;  // the toast is already closing
  }
  double heldSeconds = Loop::Current().RealTime.Now() - _pointerDownTime;
  bool isTap = !pointer.isCancelled && heldSeconds <= _pointerHoldDurationSecondsForClick;
  if (isTap) {
    Clicked.Raise();
  }
  Resume();  // does nothing if the tap has closed the toast
}

/// Keeps the toast open during the drag. OnPress() also does this, but is not called if the drag starts on a button.
bool SocialNotificationPopup::OnDragBegin(const Pointer&) {
  Pause();
  return true;
}

void SocialNotificationPopup::OnDrag(const Pointer& pointer) {
  float y = GetNode().Get(Property::Y) + pointer.movement.y;
  bool isAboveRestingPosition = y <= 0;
  if (!_isCanDrag || !isAboveRestingPosition) {
    return;
  }
  GetNode().Set(Property::Y, y);
  if (y < -_hideOnDragY) {
    SlideOut();
  }
}

void SocialNotificationPopup::OnDragEnd(const Pointer&) { Resume(); }

}  // namespace client
