#include "player_frame_component.h"

#include "game/room/room_data_model.h"

namespace client {

void PlayerFrameComponent::SetPlayer(const data::RoomUpdatePlayerData* player) {
  _playerId = player ? std::optional(player->Id) : std::nullopt;
  if (player) {
    Show(*player);
  } else {
    _playerInfo->ClearPlayer();
    _timer->SetState({}, false);
    _readiness->Set("IsShow", false);
    _serverConnection->SetActive(false);
  }
  PlayerShown.Raise(player);
}

/// While players are still awaited nobody minds who is connected.
void PlayerFrameComponent::Show(const data::RoomUpdatePlayerData& player) {
  _playerInfo->TryUpdatePlayer(player);
  _playerInfo->SetProfileInteraction(!player.IsAnonymized());
  _readiness->Set("IsShow", player.IsReady());
  _timer->SetState(player.Timer, player.Id == _room->SelfPlayerId(), player.IsReady());
  const data::RoomUpdateData* update = _presentedRoom->GeneralRoomUpdateData();
  _serverConnection->SetActive(update && !update->IsWaitingForPlayers() && !player.IsConnected);
}

}  // namespace client
