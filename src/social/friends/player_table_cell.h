#pragma once

#include "players/badge/player_info_component_with_profile_button.h"
#include "players/badge/status_indicator_component.h"

namespace client {

/// A row that shows a player in a PlayersListAdapter. Tapping it opens their profile or the chat with them.
class PlayerTableCell : public Component {
 public:
  virtual void SetData(const data::PlayerPublic& player, bool openChatByClick) {
    _player = player;
    _playerInfoComponent->SetPlayer(player, openChatByClick);
    _statusIndicator->SetOnlineStatus(player.IsOnline.value_or(false));
  }

 protected:
  const data::PlayerPublic& Player() const { return _player; }

 private:
  Child<PlayerInfoComponentWithProfileButton> _playerInfoComponent{"player"};
  Child<StatusIndicatorComponent> _statusIndicator{"online"};
  data::PlayerPublic _player;
};

}  // namespace client
