#include "change_name_dialog.h"

#include "engine/core/text.h"
#include "player_names.h"
#include "services/player/player_profile_service.h"
#include "services/texts/localization_service.h"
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
    if (_changeButton->IsInteractable() && !IsLeaving()) {
      Start(ChangeName(std::string(Trimmed(_nameInputField->GetText()))));
    }
  };
  _changeButton->Clicked.Add(this, change);
  _nameInputField->Submitted.Add(this, change);
}

/// Keyboards add a blank to the words that they offer.
void ChangeNameDialog::OnNameValueChanged(const std::string& name) {
  std::string wanted(Trimmed(name));
  std::string fault = _names->FindFault(wanted);
  ShowFault(fault);
  _changeButton->SetInteractable(fault.empty() && wanted != _playerProfileService->PlayerProfile().Name);
}

void ChangeNameDialog::ShowFault(const std::string& key) {
  _validationErrorText->SetText(key);
  _error->SetActive(!key.empty());
}

Task<> ChangeNameDialog::ChangeName(std::string name) {
  RequestResult result;
  {
    Busy busy({&*_changeButton});
    result = co_await _names->Change(name);
  }
  if (result.Success()) {
    _uiController->EnqueueResultPopup({.Success = true, .Key = ResultKeys::NameChanged});
    Close();
  } else if (std::string key = result.Error ? result.Error->Key : ""; result.IsRefusal() && _localization->Find(key)) {
    ShowFault(key);
    _changeButton->SetInteractable(false);
  } else {
    _uiController->EnqueueResultPopup({.Key = ResultKeys::NameChangeFailed});
    OnNameValueChanged(_nameInputField->GetText());
  }
}

}  // namespace client
