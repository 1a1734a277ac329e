#pragma once

#include "client.h"
#include "profile/badge/player_info_component_with_profile_button.h"

namespace client {

/// The head of the lobby: who the player is.
class LobbyHeader : public Component {
 public:
  LobbyHeader();

 private:
  void Refresh();

  Inject<PlayerProfileService> _playerProfileService;
  Child<PlayerInfoComponentWithProfileButton> _player{"player"};
};

}  // namespace client
