#pragma once

#include "data/player.h"
#include "players/badge/player_info_component_with_profile_button.h"
#include "ui/framework/popup_base.h"
#include "util/operation_result.h"

namespace client {

class AuthService;

/// What was to be bound belongs to another account of the player. Asks whether to go on with that one, and stays until
/// that is so.
class FoundAnotherAccountPopup : public PopupBase {
 public:
  FoundAnotherAccountPopup();

  void Initialize(const data::PlayerPublic& other) { _player->SetPlayer(other); }

  /// What is done for those who want that.
  void SetChange(std::function<Task<OperationResult>()> change) { _change = std::move(change); }

 private:
  Task<> Accept();

  Inject<AuthService> _authService;
  Child<PlayerInfoComponentWithProfileButton> _player{"player"};
  std::function<Task<OperationResult>()> _change;
};

}  // namespace client
