#pragma once

#include "data/player.h"
#include "profile/badge/player_info_component_with_profile_button.h"
#include "services/sign_in/ianother_account_question.h"
#include "ui/framework/confirm_action_dialog.h"
#include "ui/framework/popup_base.h"
#include "ui/widgets/quarn_mobile_input.h"

namespace client {

class AuthService;
class ConfigsKeeper;
class IApplicationServices;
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

/// Asks before the player leaves the account on this device.
class LogoutDialog : public ConfirmActionDialog {
 private:
  Task<bool> DoAction() override;

  Inject<IApplicationServices> _applicationServices;
};

/// What was to be bound belongs to another account of the player. Asks whether to go on with that one.
class FoundAnotherAccountPopup : public PopupBase {
 public:
  FoundAnotherAccountPopup();

  void Initialize(const data::PlayerPublic& other) { _player->SetPlayer(other); }

  bool IsAccepted() const { return _isAccepted; }

 private:
  Inject<AuthService> _authService;
  Child<PlayerInfoComponentWithProfileButton> _player{"player"};
  bool _isAccepted = false;
};

class AnotherAccountQuestion : public Service, public IAnotherAccountQuestion {
 public:
  Task<bool> Ask(data::PlayerPublic anotherProfile) override;

 private:
  Inject<IUIController> _uiController;
};

}  // namespace client
