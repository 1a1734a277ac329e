#pragma once

#include "ui/framework/dialog_base.h"
#include "ui/widgets/quarn_mobile_input.h"

namespace client {

class AuthService;
class ConfigsKeeper;
class LocalizationService;

/// Lets an account go only when the player has typed a word that says so.
class DeleteAccountDialog : public DialogBase {
 public:
  DeleteAccountDialog();

  void OnStart() override;

  /// Gives whether the player has confirmed it, as soon as the dialog closes.
  Task<bool> WaitForDeletion() const { return _answer.Wait(); }

  void Close() override;

 private:
  void ShowDelay();
  bool IsValid() const;
  void Validate();
  void Submit();

  Inject<LocalizationService> _localization;
  Inject<ConfigsKeeper> _configsKeeper;
  Inject<AuthService> _authService;
  Child<LocalizedText> _caption{"caption"};
  Child<LocalizedText> _text{"text"};
  Child<QuarnMobileInput> _word{"word"};
  Child<Node> _error{"error"};
  Child<Button> _submit{"submit"};
  Motion _errorToCome;
  CompletionSource<bool> _answer{this, false};
};

}  // namespace client
