#pragma once

#include "client.h"
#include "table/table_widget.h"

namespace client {

class PlayerProfileService;

/// Who the player is.
class LobbyHeader : public Component {
 public:
  LobbyHeader();

 private:
  void Refresh();

  Inject<PlayerProfileService> _playerProfileService;
  Child<Avatar> _face{"face"};
  Child<Text> _name{"name"};
};

}  // namespace client
