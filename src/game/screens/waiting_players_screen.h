#pragma once

#include "engine/ui/controls.h"
#include "state_screen.h"

namespace client {

class RoomDataModel;

/// There are free seats. Where others sit at the table, the player can choose between them.
class WaitingPlayersScreen : public StateScreen {
 public:
  void OnCreate() override;

 private:
  Inject<RoomDataModel> _room;
  Child<Node> _changeSeat{"changeSeat"};
};

}  // namespace client
