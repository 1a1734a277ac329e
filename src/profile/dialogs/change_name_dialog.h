/*
 * Declares the dialog for changing the player's name, with its input field, validation error and
 * button.
 */
#pragma once

#include "ui/framework/dialog_base.h"
#include "ui/widgets/quarn_mobile_input.h"

namespace client {

class PlayerNameService;
class PlayerProfileService;

class ChangeNameDialog : public DialogBase {
 public:
  ChangeNameDialog();

 private:
  void OnNameValueChanged(const std::string& name);
  // An empty key hides the error.
  void SetValidationError(const std::string& key);
  // Takes the name by value, so that the coroutine has its own copy while it waits for the server.
  Task<> ChangeName(std::string name);

  Inject<LocalizationService> _localization;
  Inject<PlayerNameService> _nameService;
  Inject<PlayerProfileService> _playerProfileService;
  Child<QuarnMobileInput> _nameInputField{"name"};
  Child<LocalizedText> _validationErrorText{"validationError"};
  Child<Node> _error{"error"};
  Child<Button> _changeButton{"change"};
};

}  // namespace client
