#pragma once

#include "engine/ui/controls.h"
#include "state_screen.h"

namespace client {

class RoomDataModel;

/// Shown while there are free seats. At tables for more than two, players can choose another seat.
class WaitingPlayersScreen : public StateScreen {
 public:
  void OnCreate() override;

 private:
  Inject<RoomDataModel> _room;
  Child<Node> _changeSeatHint{"changeSeat"};
};

}  // namespace client
