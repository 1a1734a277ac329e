#pragma once

#include "data/player.h"
#include "players/badge/player_info_component_with_profile_button.h"
#include "ui/framework/popup_base.h"

namespace client {

class AuthService;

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

}  // namespace client
