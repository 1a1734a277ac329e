#pragma once

#include <functional>

#include "engine/ui/controls.h"
#include "ui/framework/popup_base.h"
#include "ui/widgets/countdown_timer.h"
#include "ui/widgets/localized_text.h"

namespace client {

struct UndoPopupArguments {
  std::function<void()> OnCancel;
  std::function<void()> OnConfirm;
  std::string LocalizationKey;
};

/// A popup that lets the player undo an action for a few seconds. Closing the popup without undoing confirms the
/// action.
class UndoPopup : public PopupBase {
 public:
  UndoPopup();

  void Initialize(UndoPopupArguments arguments);

  /// Lets the views below handle the back button, because the popup does not block them.
  HandleBackButtonResult HandleBackButton() override { return HandleBackButtonResult::PassThrough; }

  void OnActivate() override;
  void OnRemove() override;
  void OnDestroy() override { ConfirmIfPending(); }  // without OnRemove if the player logs out

 private:
  void Undo();
  void ConfirmIfPending();

  Child<CountdownTimer> _timer{"timer"};
  Child<LocalizedText> _text{"text"};
  Child<Button> _undoButton{"undo"};
  UndoPopupArguments _arguments;
  bool _isPending = false;  // neither undone nor confirmed yet
};

}  // namespace client
