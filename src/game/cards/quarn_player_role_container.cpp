#include "quarn_player_role_container.h"

#include "data/quarn_rules.h"
#include "game/table/player_frame_component.h"

namespace client {

void QuarnPlayerRoleContainer::OnCreate() {
  GetNode().FindAncestor<PlayerFrameComponent>()->PlayerUpdated.Add(this, &QuarnPlayerRoleContainer::SetRole);
}

void QuarnPlayerRoleContainer::SetRole(const data::RoomUpdatePlayerData* player) {
  using enum data::QuarnRoomPlayerGameplayState;
  auto* quarnPlayer = static_cast<const data::QuarnPlayer*>(player);
  bool isDefender = quarnPlayer && quarnPlayer->GameData && quarnPlayer->GameData->State == Defender;
  bool isAttacker = quarnPlayer && quarnPlayer->GameData && quarnPlayer->GameData->State == Attacker;
  const RoomUpdate<data::QuarnGame>& update = _presentedRoom->RoomUpdateData();
  bool isOut = quarnPlayer && update && IsOut(*update, *quarnPlayer);
  float role = isOut ? 3 : isDefender ? 2 : isAttacker ? 1 : 0;
  _animator->Set("SetColor", role);
  _animator->Set("SetRole", role);
}

}  // namespace client
