#pragma once

#include "client.h"
#include "players/badge/player_info_component_with_profile_button.h"

namespace client {

class ISettingsNavigator;

/// The lobby header, with the player's name and league, and the settings button.
class LobbyHeader : public Component {
 public:
  LobbyHeader();

 private:
  void Refresh();

  Inject<PlayerProfileService> _playerProfileService;
  Inject<ISettingsNavigator> _settingsNavigator;
  Child<PlayerInfoComponentWithProfileButton> _player{"player"};
};

}  // namespace client
