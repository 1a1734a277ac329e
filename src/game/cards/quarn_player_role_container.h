#pragma once

#include "engine/scene/animator.h"
#include "room/room_data_model.h"

namespace client {

/// An icon beside a player's avatar. Shows whether they are attacking, defending, or already out of the game.
class QuarnPlayerRoleContainer : public Component {
 public:
  void OnCreate() override;

 private:
  void SetRole(const data::RoomUpdatePlayerData* player);

  Inject<PresentedRoomDataModelOf<data::QuarnGame>> _presentedRoom;
  Child<Animator> _animator{"animator"};
};

}  // namespace client
