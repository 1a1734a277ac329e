#pragma once

#include "engine/ui/controls.h"
#include "toast_frame.h"
#include "ui/framework/popup_base.h"

namespace client {

class IGameRoomActions;
class RoomStateService;

/// A toast: a card that slides in from the upper edge and goes again by itself. It waits while a finger rests on it,
/// can be flicked away, and answers to a tap. To show one:
///
///   _uiController->EnqueuePopup<TToast>(arguments, {.queue = PopupsQueueType::SocialNotification});
class SocialNotificationPopup : public PopupBase {
 public:
  SocialNotificationPopup();

  /// At some moments of a game there is no room for it: then it goes unseen.
  void OnActivate() override;

  HandleBackButtonResult HandleBackButton() override;

  void OnPress(const Pointer& pointer) override;
  void OnRelease(const Pointer& pointer) override;
  bool OnDragBegin(const Pointer& pointer) override;
  void OnDrag(const Pointer& pointer) override;
  void OnDragEnd(const Pointer& pointer) override;

 protected:
  /// A short touch.
  Event<> Clicked;

  /// Gives it all of its time once more. Tells whether it is still there or to come.
  bool BeginAnew();

  /// Whether it is shown whatever goes on at the table.
  virtual bool SkipNotificationsAllowedCheck() const { return false; }

  /// Whether it has come to be of no use while it waited for its turn.
  virtual bool IsOutdated() const { return false; }

 private:
  bool IsAllowed() const;
  void MakeRoomAtTable();
  void SlideIn();
  void Hold();
  void LetGo();
  void CloseByItself();

  InjectIfAny<IGameRoomActions> _gameRoomActions;
  InjectIfAny<RoomStateService> _roomState;
  Setting<float> _hiddenY{"hiddenY", 1328};  // above its place, as is the next one
  Setting<float> _marginAtTable{"marginAtTable", 150};
  Setting<float> _topAtTable{"topAtTable", 36};
  Setting<float> _hideOnDragY{"hideOnDragY", 225};
  Setting<float> _appearDurationSeconds{"appearSeconds", 1};
  Setting<float> _pointerHoldDurationSecondsForClick{"clickSeconds", 0.25f};
  Child<ToastFrame> _frame{"frame"};
  bool _isCanDrag = true;  // until it goes
  double _pointerDownTime = 0;
  Motion _slide;
};

}  // namespace client
