/*
 * Picks a role icon whenever the player's frame is updated and passes its number to the animator,
 * so Defender sets both parameters to 2. Without a player, the icon is None.
 */
#include "quarn_player_role_container.h"

#include "game/table/player_frame_component.h"

namespace client {

void QuarnPlayerRoleContainer::OnCreate() {
  GetNode().FindAncestor<PlayerFrameComponent>()->PlayerUpdated.Add(this, &QuarnPlayerRoleContainer::SetRole);
}

void QuarnPlayerRoleContainer::SetRole(const data::RoomUpdatePlayerData* player) {
  Icon icon = player ? GetIcon(*static_cast<const data::QuarnPlayer*>(player)) : Icon::None;
  _animator->Set("SetColor", static_cast<float>(icon));
  _animator->Set("SetRole", static_cast<float>(icon));
}

QuarnPlayerRoleContainer::Icon QuarnPlayerRoleContainer::GetIcon(const data::QuarnPlayer& player) const {
  const RoomUpdate<data::QuarnGame>& update = _presentedRoom->RoomUpdateData();
  // Checked before the role, because a player who is out may still have an attacker or defender
  // state.
  if (update && IsOut(*update, player)) {
    return Icon::Out;
  }
  if (player.GameData && player.GameData->State == data::QuarnRoomPlayerGameplayState::Defender) {
    return Icon::Defender;
  }
  if (player.GameData && player.GameData->State == data::QuarnRoomPlayerGameplayState::Attacker) {
    return Icon::Attacker;
  }
  return Icon::None;
}

}  // namespace client
