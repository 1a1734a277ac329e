#pragma once

#include "engine/ui/controls.h"
#include "toast_frame.h"
#include "ui/framework/popup_base.h"

namespace client {

class IGameRoomActions;
class IGameScreen;
class RoomStateService;

/// Base class for toasts: small popups that slide in from the top and close after a while. A toast stays open while the
/// player touches it, and can be swiped away. To show one:
///
///   _uiController->EnqueuePopup<TToast>(arguments, {.queue = PopupsQueueType::SocialNotification});
class SocialNotificationPopup : public PopupBase {
 public:
  SocialNotificationPopup();

  /// Discards the toast if it is outdated, or if the game does not allow toasts at the moment.
  void OnActivate() override;

  HandleBackButtonResult HandleBackButton() override;

  void OnPress(const Pointer& pointer) override;
  void OnRelease(const Pointer& pointer) override;
  bool OnDragBegin(const Pointer& pointer) override;
  void OnDrag(const Pointer& pointer) override;
  void OnDragEnd(const Pointer& pointer) override;

 protected:
  /// Raised when the toast is tapped.
  Event<> Clicked;

  /// Shows the toast for its full duration again. Returns false if it is already closing.
  bool RestartTimer();

  /// True if the toast is shown even when the game does not allow toasts.
  virtual bool SkipNotificationsAllowedCheck() const { return false; }

  /// True if the toast became irrelevant while it was queued.
  virtual bool IsOutdated() const { return false; }

 private:
  const IGameScreen* FindGameScreen() const;
  bool IsAllowed() const;
  void FitToTable();
  void SlideIn();
  void Pause();
  void Resume();
  void SlideOut();

  InjectOptional<IGameRoomActions> _gameRoomActions;
  InjectOptional<RoomStateService> _roomState;
  Setting<float> _hiddenY{"hiddenY", 1328};  // distance above its normal position while hidden
  Setting<float> _marginAtTable{"marginAtTable", 150};
  Setting<float> _topMarginAtTable{"topAtTable", 36};
  Setting<float> _hideOnDragY{"hideOnDragY", 225};
  Setting<float> _appearDurationSeconds{"appearSeconds", 1};
  Setting<float> _pointerHoldDurationSecondsForClick{"clickSeconds", 0.25f};
  Child<ToastFrame> _frame{"frame"};
  bool _isCanDrag = true;  // false once the toast is closing
  double _pointerDownTime = 0;
  Motion _slide;
};

}  // namespace client
