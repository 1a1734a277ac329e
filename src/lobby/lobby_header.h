#pragma once

#include "client.h"
#include "engine/ui/controls.h"

namespace client {

class PlayerProfileService;

/// Who the player is.
class LobbyHeader : public Component {
 public:
  LobbyHeader();

 private:
  void Refresh();

  Inject<PlayerProfileService> _playerProfileService;
  Child<Text> _name{"name"};
};

}  // namespace client
