#pragma once

#include "engine/scene/animator.h"
#include "room/room_data_model.h"

namespace client {

/// Shows beside a face whether the player attacks or defends, or is out before the others.
class QuarnPlayerRoleContainer : public Component {
 public:
  void OnCreate() override;

 private:
  void SetRole(const data::RoomUpdatePlayerData* player);

  Inject<PresentedRoomDataModelOf<data::QuarnGame>> _presentedRoom;
  Child<Animator> _animator{"animator"};
};

}  // namespace client
