#pragma once

#include "players/badge/player_info_component_with_profile_button.h"
#include "social_tab.h"

namespace client {

/// Opens a chat in the social tab of the lobby. Does nothing while the player is at a table.
class PlayerChats : public Service, public IPlayerChats {
 public:
  void OpenChatWithPlayer(const data::PlayerPublic& player) override {
    if (auto* tab = _lobby->Open<SocialTab>()) {
      tab->OpenChatWithPlayer(player);
    }
  }

 private:
  Inject<ILobbyTabs> _lobby;
};

}  // namespace client
