#pragma once

#include "data/quarn_rules.h"
#include "engine/scene/animator.h"
#include "room/room_data_model.h"

namespace client {

/// An icon beside a player's avatar that shows whether they are attacking, defending, or out of the game.
class QuarnPlayerRoleContainer : public Component {
 public:
  void OnCreate() override;

 private:
  enum class Icon { None, Attacker, Defender, Out };  // in the order of the values in the template's animations

  void SetRole(const data::RoomUpdatePlayerData* player);
  Icon GetIcon(const data::QuarnPlayer& player) const;

  Inject<PresentedRoomDataModelOf<data::QuarnGame>> _presentedRoom;
  Child<Animator> _animator{"animator"};
};

}  // namespace client
