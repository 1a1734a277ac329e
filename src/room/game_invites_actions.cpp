#include "game_invites_actions.h"

#include "net/hubs/room_server_methods.h"
#include "net/hubs/social_socket_actions.h"
#include "room_data_model.h"
#include "runtime/iui_controller.h"
#include "util/operation_result.h"

namespace client {

void GameInvitesActions::OnStart() {
  _social->TableInviteRejected.Add(
      this, [this](std::int64_t playerId) { SetInvitationState(playerId, PlayerInvitationState::Rejected); });
  _room->Updated.Add(this, &GameInvitesActions::OnRoomUpdated);
}

PlayerInvitationState GameInvitesActions::GetPlayerInvitationState(std::int64_t playerId) const {
  auto found = _invitationStates.find(playerId);
  return found == _invitationStates.end() ? PlayerInvitationState::None : found->second;
}

void GameInvitesActions::SetInvitationState(std::int64_t playerId, PlayerInvitationState state) {
  _invitationStates[playerId] = state;
  PlayerInvitesHandlersContainer.Invoke(&IPlayerInvitesHandler::OnAnyInvitationStateUpdated);
}

void GameInvitesActions::OnRoomUpdated() {
  if (_room->RoomUpdateData()) {
    MarkSeatedPlayersAsAccepted();
    PlayerInvitesHandlersContainer.Invoke(&IPlayerInvitesHandler::OnAnyInvitationStateUpdated);
  }
}

/// Marks the invites of all players at the table as accepted. Players who have left the table can be invited again.
void GameInvitesActions::MarkSeatedPlayersAsAccepted() {
  std::erase_if(_invitationStates, [](const auto& entry) { return entry.second == PlayerInvitationState::Accepted; });
  for (const data::RoomUpdatePlayerData* player : _room->RoomUpdateData()->GetPlayers()) {
    _invitationStates[player->Id] = PlayerInvitationState::Accepted;
  }
}

Task<> GameInvitesActions::LoadRoomInvites() {
  std::optional<data::RoomConnectionData> connection = _room->RoomConnectionData();
  if (!connection) {
    co_return;
  }
  auto response = co_await _server->GetPlayerInvites(connection->ServerUrl, connection->RoomId);
  _invitationStates.clear();  // also after a failure, so that everybody can be invited again
  for (const data::PlayerInviteInfo& invite : response.Item) {  // the last invite to a player counts
    bool isPending = invite.Status == data::PlayerInviteStatus::Pending;
    _invitationStates[invite.ToPlayerId] = isPending ? PlayerInvitationState::Pending : PlayerInvitationState::Rejected;
  }
  if (_room->RoomUpdateData()) {
    MarkSeatedPlayersAsAccepted();  // the server doesn't report accepted invites
  }
}

/// Each request for the invites makes the server hold the free seats.
Task<bool> GameInvitesActions::HoldSeats() {
  std::optional<data::RoomConnectionData> connection = _room->RoomConnectionData();
  if (!connection) {
    co_return false;
  }
  auto response = co_await _server->GetPlayerInvites(connection->ServerUrl, connection->RoomId);
  co_return response.Success();
}

Task<bool> GameInvitesActions::SendInvite(std::int64_t toPlayerId) {
  HubInvokeResult response = co_await _server->SendInvite(_room->RoomId(), toPlayerId);
  if (response.Success) {
    SetInvitationState(toPlayerId, PlayerInvitationState::Pending);
  } else {
    GetScope()->Get<IUIController>().EnqueueResultPopup({.Key = response.ErrorKey});
  }
  co_return response.Success;
}

}  // namespace client
