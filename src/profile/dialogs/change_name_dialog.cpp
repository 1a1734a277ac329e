#include "change_name_dialog.h"

#include "player_names.h"
#include "services/player/player_profile_service.h"
#include "ui/widgets/busy.h"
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
  _changeButton->SetInteractable(false);
  auto change = [this] {
    if (_changeButton->IsInteractable()) {
      Start(ChangeName(_nameInputField->GetText()));
    }
  };
  _changeButton->Clicked.Add(this, change);
  _nameInputField->Submitted.Add(this, change);
}

void ChangeNameDialog::OnNameValueChanged(const std::string& name) {
  std::string fault = _names->FindFault(name);
  ShowFault(fault);
  _changeButton->SetInteractable(fault.empty() && name != _playerProfileService->PlayerProfile().Name);
}

void ChangeNameDialog::ShowFault(const std::string& key) {
  _validationErrorText->SetText(key);
  _validationErrorText->SetActive(!key.empty());
  _error->SetActive(!key.empty());
}

Task<> ChangeNameDialog::ChangeName(std::string name) {
  Busy busy({&*_changeButton});
  RequestResult result = co_await _names->Change(name);
  if (result.Success()) {
    _uiController->EnqueueResultPopup({.Success = true, .Key = ResultKeys::NameChanged});
    Close();
  } else if (result.Status == RequestStatus::ClientError && result.IsAnswered) {
    ShowFault(result.Error ? result.Error->Key : "");
    _changeButton->SetInteractable(false);
  } else {
    _uiController->EnqueueResultPopup({.Key = ResultKeys::NameChangeFailed});
    OnNameValueChanged(_nameInputField->GetText());
  }
}

}  // namespace client
