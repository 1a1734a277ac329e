#pragma once

#include "data/player.h"
#include "players/badge/player_info_component_with_profile_button.h"
#include "ui/framework/popup_base.h"
#include "util/operation_result.h"

namespace client {

class AuthService;

/// Appears if a sign-in provider is already bound to another of the player's accounts. Offers to switch to that
/// account, and stays open until the switch is complete.
class FoundAnotherAccountPopup : public PopupBase {
 public:
  FoundAnotherAccountPopup();

  void Initialize(const data::PlayerPublic& other) { _player->SetPlayer(other); }

  /// Sets the function that is called to switch accounts if the player accepts.
  void SetSwitchCallback(std::function<Task<OperationResult>()> switchAccount) {
    _switchAccount = std::move(switchAccount);
  }

 private:
  Task<> Accept();

  Inject<AuthService> _authService;
  Child<PlayerInfoComponentWithProfileButton> _player{"player"};
  std::function<Task<OperationResult>()> _switchAccount;
};

}  // namespace client
