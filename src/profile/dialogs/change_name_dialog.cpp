/*
 * Lets the player edit and submit a new name. Each edit goes through OnNameValueChanged(), which
 * shows any validation error and enables the button only for a valid name that differs from the
 * current one. A click or a submit from the field starts ChangeName(), which closes the dialog on
 * success and otherwise leaves it open for another try.
 */
#include "change_name_dialog.h"

#include "engine/core/text.h"
#include "player_name_service.h"
#include "services/player/player_profile_service.h"
#include "services/texts/localization_service.h"
#include "ui/widgets/busy_guard.h"
#include "util/operation_result.h"
#include "util/result_keys.h"

namespace client {

ChangeNameDialog::ChangeNameDialog() {
  _nameInputField->TextChanged.Add(this, &ChangeNameDialog::OnNameValueChanged);
  _nameInputField->SetText(_playerProfileService->PlayerProfile().Name);
  _nameInputField->FocusChanged.Add(this, [this](bool isFocused) {
    if (isFocused) {
      _nameInputField->SetCaretPosition(_nameInputField->Length());
    }
  });
  // The field starts with the current name, so there is nothing to change yet.
  _changeButton->SetInteractable(false);
  auto change = [this] {
    // A submit from the field bypasses the button, so the button's state has to be checked here as
    // well.
    if (_changeButton->IsInteractable() && !IsClosing()) {
      Start(ChangeName(std::string(Trim(_nameInputField->GetText()))));
    }
  };
  _changeButton->Clicked.Add(this, change);
  _nameInputField->Submitted.Add(this, change);
}

/// Trims the name, because on-screen keyboards add a space after suggested words.
void ChangeNameDialog::OnNameValueChanged(const std::string& name) {
  std::string newName(Trim(name));
  std::string errorKey = _nameService->FindErrorKey(newName);
  SetValidationError(errorKey);
  _changeButton->SetInteractable(errorKey.empty() && newName != _playerProfileService->PlayerProfile().Name);
}

void ChangeNameDialog::SetValidationError(const std::string& key) {
  _validationErrorText->SetText(key);
  _error->SetActive(!key.empty());
}

Task<> ChangeNameDialog::ChangeName(std::string name) {
  RequestResult result;
  {  // the guard enables the button when it ends, so it must end before the code below disables the button
    BusyGuard busy({&*_changeButton});
    result = co_await _nameService->Change(name);
  }
  std::string errorKey = result.Error ? result.Error->Key : "";
  if (result.Success()) {
    _uiController->EnqueueResultPopup({.Success = true, .Key = ResultKeys::NameChanged});
    Close();
  } else if (result.IsRejected() && _localization->Find(errorKey)) {
    // The server's reason has a text on this client, so it appears in the dialog instead of a
    // popup. The button stays off until the text is edited.
    SetValidationError(errorKey);
    _changeButton->SetInteractable(false);
  } else {
    _uiController->EnqueueResultPopup({.Key = ResultKeys::NameChangeFailed});
    const std::string& currentName = _nameInputField->GetText();  // may have been edited during the request
    // Checks the text again, because the guard has enabled the button whatever the field now
    // holds.
    OnNameValueChanged(currentName);
  }
}

}  // namespace client
