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

/// Gives the player some seconds to take something back. However else it goes, that is done.
class UndoPopup : public PopupBase {
 public:
  UndoPopup();

  void Initialize(UndoPopupArguments arguments);

  /// It asks for nothing, and is in nobody's way.
  HandleBackButtonResult HandleBackButton() override { return HandleBackButtonResult::PassThrough; }

  void OnActivate() override;
  void OnRemove() override;

 private:
  void Undo();

  Child<CountdownTimer> _timer{"timer"};
  Child<LocalizedText> _text{"text"};
  Child<Button> _undoButton{"undo"};
  UndoPopupArguments _arguments;
  bool _isCancelled = false;
};

}  // namespace client
