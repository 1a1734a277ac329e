#pragma once

#include "engine/ui/controls.h"
#include "state_screen.h"

namespace client {

class RoomDataModel;

/// The screen that is shown while a table still has free seats. At tables for more than two players, the local player
/// can move to another seat.
class WaitingPlayersScreen : public StateScreen {
 public:
  void OnCreate() override;

 private:
  Inject<RoomDataModel> _room;
  Child<Node> _changeSeatHint{"changeSeat"};
};

}  // namespace client
