/*
 * Enables the submit button only while the typed text equals the localized confirmation word. Each
 * text change runs Validate, which updates the button and the error. Submit checks the word again,
 * completes _confirmation with true and closes the dialog; closing in another way completes it
 * with false, so WaitForDeletion gets an answer either way.
 */
#include "delete_account_dialog.h"

#include "data/configs.h"
#include "services/configs/configs_keeper.h"
#include "services/sign_in/auth_service.h"
#include "services/texts/localization_service.h"

namespace client {

DeleteAccountDialog::DeleteAccountDialog() {
  _wordField->TextChanged.Add(this, [this](const std::string&) { Validate(); });
  _wordField->FocusChanged.Add(this, [this](bool isFocused) {
    if (isFocused) {
      _wordField->SetCaretPosition(_wordField->Length());
    }
  });
  _submitButton->Clicked.Add(this, &DeleteAccountDialog::Submit);
  if (_authService->CheckIsGuest()) {
    _text->SetText("ui.account_delete.guest");
  }
  _error->SetActive(false);
  ShowDeletionDelay();
}

void DeleteAccountDialog::OnStart() {
  _wordField->Focus();
  // This first check sets the button's initial state and starts the delay of the error, even
  // before the player types.
  Validate();
}

void DeleteAccountDialog::ShowDeletionDelay() {
  const data::AppConfig* config = _configsKeeper->AppConfig();
  // Without a config, the caption gives a delay of 0 days.
  int days = config ? config->AccountRemovalDelayDays : 0;
  _caption->SetText("ui.modal.text.account_will_be_deleted_after", {_localization->FormatDays(days)});
}

bool DeleteAccountDialog::IsValid() const {
  return _wordField->GetText() == _localization->GetTranslation("ui.modal.text.account_delete_validation");
}

/// Checks the typed word. An error appears only after a delay, because the player may still be typing.
void DeleteAccountDialog::Validate() {
  constexpr float ErrorDelaySeconds = 0.7f;
  // Each change cancels the pending error, so it appears only after 0.7 seconds without typing. An
  // error that is already visible stays until the word matches.
  _delayedError.Kill();
  _submitButton->SetInteractable(IsValid());
  if (IsValid()) {
    _error->SetActive(false);
  } else {
    _delayedError = Component::Play().Wait(ErrorDelaySeconds).Then([this] { _error->SetActive(true); }).InRealTime();
  }
}

void DeleteAccountDialog::Submit() {
  if (IsValid()) {
    // This must come before Close, which sets false: the first value counts.
    _confirmation.Set(true);
    Close();
  }
}

void DeleteAccountDialog::Close() {
  DialogBase::Close();
  _confirmation.Set(false);  // has no effect if the player has confirmed
}

}  // namespace client
