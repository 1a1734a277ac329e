#pragma once

#include "ui/framework/dialog_base.h"
#include "ui/widgets/quarn_mobile_input.h"

namespace client {

class AuthService;
class ConfigsKeeper;
class LocalizationService;

/// Asks the player to type a certain word to confirm that they want to delete their account.
class DeleteAccountDialog : public DialogBase {
 public:
  DeleteAccountDialog();

  void OnStart() override;

  /// Waits until the dialog closes. Returns true if the player has confirmed the deletion.
  Task<bool> WaitForDeletion() const { return _confirmation.Wait(); }

  void Close() override;

 private:
  void ShowDeletionDelay();
  bool IsValid() const;
  void Validate();
  void Submit();

  Inject<LocalizationService> _localization;
  Inject<ConfigsKeeper> _configsKeeper;
  Inject<AuthService> _authService;
  Child<LocalizedText> _caption{"caption"};
  Child<LocalizedText> _text{"text"};
  Child<QuarnMobileInput> _wordField{"word"};
  Child<Node> _error{"error"};
  Child<Button> _submitButton{"submit"};
  Motion _delayedError;
  CompletionSource<bool> _confirmation{this, false};
};

}  // namespace client
