#pragma once

#include "game/table/player_frame_component.h"

namespace client {

/// Shows beside a face whether the player attacks or defends.
class QuarnPlayerRoleContainer : public Component {
 public:
  void OnCreate() override;

 private:
  void SetRole(const data::RoomUpdatePlayerData* player);

  Child<Animator> _animator{"animator"};
};

}  // namespace client
