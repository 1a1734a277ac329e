#include "undo_popup.h"

namespace client {

UndoPopup::UndoPopup() { _undoButton->Clicked.Add(this, &UndoPopup::Undo); }

void UndoPopup::Initialize(UndoPopupArguments arguments) {
  _text->SetText(arguments.LocalizationKey);
  _arguments = std::move(arguments);
  _isPending = true;
}

/// Closes the popup after a few seconds of real time, when the displayed countdown ends.
void UndoPopup::OnActivate() {
  constexpr int Seconds = 5;
  PopupBase::OnActivate();
  _timer->RunForSeconds(Seconds);
  Component::Play().Wait(Seconds).Then([this] { Close(); }).InRealTime();
}

void UndoPopup::Undo() {
  _isPending = false;
  _undoButton->SetInteractable(false);
  _timer->Cancel();
  _arguments.OnCancel();
  Close();
}

void UndoPopup::OnRemove() {
  ConfirmIfPending();
  PopupBase::OnRemove();
}

void UndoPopup::ConfirmIfPending() {
  if (std::exchange(_isPending, false)) {
    _arguments.OnConfirm();
  }
}

}  // namespace client
