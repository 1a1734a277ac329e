#pragma once

#include "client.h"
#include "players/badge/player_info_component_with_profile_button.h"

namespace client {

class ISettingsDoor;

/// The head of the lobby: who the player is, and the way to what can be set.
class LobbyHeader : public Component {
 public:
  LobbyHeader();

 private:
  void Refresh();

  Inject<PlayerProfileService> _playerProfileService;
  Inject<ISettingsDoor> _settingsDoor;
  Child<PlayerInfoComponentWithProfileButton> _player{"player"};
};

}  // namespace client
