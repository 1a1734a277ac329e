#include "dialog_base.h"

#include "services/sounds/sounds_and_vibrations.h"

namespace client {

DialogBase::DialogBase() {
  _frame->CloseButton().Clicked.Add(this, &DialogBase::Close);
  _frame->Background().Clicked.Add(this, &DialogBase::OnBackgroundClick);
}

HandleBackButtonResult DialogBase::HandleBackButton() {
  const Button& close = _frame->CloseButton();
  if (close.GetNode().IsShown() && close.IsInteractable()) {
    Close();
  }
  return HandleBackButtonResult::Block;
}

void DialogBase::OnBackgroundClick() {
  if (_canCloseByClickOnBackground) {
    Close();
  }
}

void DialogBase::OnActivate() {
  Play(OpenSound());
  ScreenBase::OnActivate();
}

void DialogBase::OnRemove() {
  Play(CloseSound());
  ScreenBase::OnRemove();
}

void DialogBase::Play(std::optional<SoundType> sound) {
  if (_withSound && sound) {
    _sounds->Play(*sound);
  }
}

}  // namespace client
