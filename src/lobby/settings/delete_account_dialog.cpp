#include "delete_account_dialog.h"

#include "data/configs.h"
#include "services/configs/configs_keeper.h"
#include "services/sign_in/auth_service.h"
#include "services/texts/localization_service.h"

namespace client {

DeleteAccountDialog::DeleteAccountDialog() {
  _word->TextChanged.Add(this, [this](const std::string&) { Validate(); });
  _word->FocusChanged.Add(this, [this](bool isFocused) {
    if (isFocused) {
      _word->SetCaretPosition(_word->Length());
    }
  });
  _submit->Clicked.Add(this, &DeleteAccountDialog::Submit);
  if (_authService->CheckIsGuest()) {
    _text->SetText("ui.account_delete.guest");
  }
  _error->SetActive(false);
  ShowDelay();
}

void DeleteAccountDialog::OnStart() {
  _word->Select();
  Validate();
}

void DeleteAccountDialog::ShowDelay() {
  const data::AppConfig* config = _configsKeeper->AppConfig();
  int days = config ? config->AccountRemovalDelayDays : 0;
  _caption->SetText("ui.modal.text.account_will_be_deleted_after", {_localization->WriteDays(days)});
}

bool DeleteAccountDialog::IsValid() const {
  return _word->GetText() == _localization->GetTranslation("ui.modal.text.account_delete_validation");
}

/// Who is still typing is not told that the word is wrong.
void DeleteAccountDialog::Validate() {
  constexpr float Patience = 0.7f;
  _errorToCome.Kill();
  _submit->SetInteractable(IsValid());
  if (IsValid()) {
    _error->SetActive(false);
  } else {
    _errorToCome = Component::Play().Wait(Patience).Then([this] { _error->SetActive(true); }).InRealTime();
  }
}

void DeleteAccountDialog::Submit() {
  if (IsValid()) {
    _answer.Set(true);
    Close();
  }
}

void DeleteAccountDialog::Close() {
  DialogBase::Close();
  _answer.Set(false);  // unless there is an answer
}

}  // namespace client
