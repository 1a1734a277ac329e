#include "game_invites_actions.h"

#include "net/hubs/room_server_methods.h"
#include "net/hubs/social_socket_actions.h"
#include "room_data_model.h"
#include "runtime/iui_controller.h"
#include "util/operation_result.h"

namespace client {

void GameInvitesActions::OnStart() {
  _social->TableInviteRejected.Add(
      this, [this](std::int64_t playerId) { SetState(playerId, PlayerInvitationState::Rejected); });
  _room->Updated.Add(this, &GameInvitesActions::OnRoomUpdated);
}

PlayerInvitationState GameInvitesActions::GetPlayerInvitationState(std::int64_t playerId) const {
  auto found = _states.find(playerId);
  return found == _states.end() ? PlayerInvitationState::None : found->second;
}

void GameInvitesActions::SetState(std::int64_t playerId, PlayerInvitationState state) {
  _states[playerId] = state;
  PlayerInvitesHandlersContainer.Invoke(&IPlayerInvitesHandler::OnAnyInvitationStateUpdated);
}

void GameInvitesActions::OnRoomUpdated() {
  if (_room->RoomUpdateData()) {
    AcceptSeated();
    PlayerInvitesHandlersContainer.Invoke(&IPlayerInvitesHandler::OnAnyInvitationStateUpdated);
  }
}

/// Who sits here has accepted. Who has left again can be invited again.
void GameInvitesActions::AcceptSeated() {
  std::erase_if(_states, [](const auto& entry) { return entry.second == PlayerInvitationState::Accepted; });
  for (const data::RoomUpdatePlayerData* player : _room->RoomUpdateData()->GetPlayers()) {
    _states[player->Id] = PlayerInvitationState::Accepted;
  }
}

Task<> GameInvitesActions::LoadRoomInvites() {
  std::optional<data::RoomConnectionData> connection = _room->RoomConnectionData();
  if (!connection) {
    co_return;
  }
  auto invites = co_await _server->GetPlayerInvites(connection->ServerUrl, connection->RoomId);
  _states.clear();
  for (const data::PlayerInviteInfo& invite : invites.Item) {  // the last one to a player counts
    bool isPending = invite.Status == data::PlayerInviteStatus::Pending;
    _states[invite.ToPlayerId] = isPending ? PlayerInvitationState::Pending : PlayerInvitationState::Rejected;
  }
  if (_room->RoomUpdateData()) {
    AcceptSeated();
  }
}

Task<bool> GameInvitesActions::SendInvite(std::int64_t toPlayerId) {
  HubInvokeResult answer = co_await _server->SendInvite(_room->RoomId(), toPlayerId);
  if (answer.Success) {
    SetState(toPlayerId, PlayerInvitationState::Pending);
  } else {
    Home()->Get<IUIController>().EnqueueResultPopup({.Key = answer.ErrorKey});
  }
  co_return answer.Success;
}

}  // namespace client
