#include "room_update_watcher.h"

#include "base_game_actions.h"
#include "engine/json/enumerator.h"
#include "game_room_actions.h"
#include "net/hubs/game_socket_service.h"
#include "room_limits.h"
#include "ui/framework/another_client_connected_popup.h"
#include "util/task_helper.h"

namespace client {

template <class Room>
void RoomUpdateWatcher<Room>::OnStart() {
  _gameSocket->On("Game_RemovedFromRoom", this, &RoomUpdateWatcher::OnRemovedFromRoom);
  _gameSocket->On("Game_Reaction", this, &RoomUpdateWatcher::OnReaction);
  _gameSocket->On("Game_Gift", this, [this](const data::GameGift& gift) { _gameActions->GiftShown.Raise(gift); });
  _gameSocket->On("AnotherClientConnected", this, &RoomUpdateWatcher::OnAnotherClientConnected);
  _gameSocket->On("Game_RoomUpdate", this, &RoomUpdateWatcher::EnqueueRoomUpdate);
  _gameSocket->TargetRoomNotFound.Add(this, &RoomUpdateWatcher::OnTargetRoomNotFound);
  _gameSocket->TargetRoomFound.Add(this, &RoomUpdateWatcher::OnTargetRoomFound);
  // Updates may be missed while the client is disconnected, so the next update must not be compared with the previous
  // one.
  _gameSocket->SocketConnecting.Add(this, [this] { _room->ClearRoomStateWithoutNotification(); });
  _gameSocket->SocketReconnecting.Add(this, [this] { _room->ClearRoomStateWithoutNotification(); });
  _gameSocket->SocketConnected.Add(this, [this] { Start(AwaitFirstUpdate()); });
  _gameSocket->SocketReconnected.Add(this, [this] { Start(AwaitFirstUpdate()); });
}

/// Waits for the first update after the client has connected. A restarted server may accept the connection without
/// knowing the room, and then send nothing or disconnect immediately.
template <class Room>
Task<> RoomUpdateWatcher<Room>::AwaitFirstUpdate() {
  constexpr double TimeoutSeconds = 5;
  _connectionCancellation.Cancel();
  _connectionCancellation = CancellationSource{Lifetime()};
  CancellationToken connectionToken = _connectionCancellation;
  bool wasLastConnectionSilent = _isAwaitingFirstUpdate;
  _isAwaitingFirstUpdate = true;
  if (wasLastConnectionSilent) {
    co_await _gameSocket->LookForRoom();
  }
  co_await SafeDelay(TimeoutSeconds, connectionToken);
  auto isUpdateMissing = [&] {
    return !connectionToken.IsCancelled() && _gameSocket->IsConnected() && !_room->RoomUpdateData();
  };
  if (isUpdateMissing()) {
    LogWarning("Connected to the game hub, but received no room update");
    // Waits for the lobby server's answer, and closes the connection if the room is gone or has moved.
    co_await _gameSocket->LookForRoom();
  }
  if (isUpdateMissing()) {
    _gameSocket->Close();  // SocketsWatcher or RoomTransitions connects it again
  }
}

template <class Room>
void RoomUpdateWatcher<Room>::EnqueueRoomUpdate(typename Room::Update update) {
  LogInfo("Handle game room update:\n{0}",
          json::ToText(update, {.enumFormat = json::EnumFormat::Names, .isIndented = true}));
  _isAwaitingFirstUpdate = false;
  SanitizeUpdate(update);
  auto sharedUpdate = std::make_shared<typename Room::Update>(std::move(update));
  if (_room->UpdateRoomData(sharedUpdate)) {
    // Enqueues the steps that lead from the previous update to this one.
    _processor->FindRoomUpdateStateDifference(sharedUpdate, _room->LastRoomUpdateData());
  }
}

template <class Room>
void RoomUpdateWatcher<Room>::OnRemovedFromRoom(data::KickReason reason) {
  LogInfo("Removed from room by reason: {0}", json::NameOf(reason));
  _room->UpdateRoomConnectionData({});
  Start(_roomActions->ProcessPlayerRemovedFromRoom(reason));
}

/// The server no longer lists the player in the room. The reason is unknown.
template <class Room>
void RoomUpdateWatcher<Room>::OnTargetRoomNotFound() {
  if (_room->RoomConnectionData()) {
    LogInfo("Target room not found, exiting to lobby");
    OnRemovedFromRoom(data::KickReason::PlayerIsNotInRoom);
  }
}

/// Updates the connection data if another server has taken over the room, or if the data was incomplete.
template <class Room>
void RoomUpdateWatcher<Room>::OnTargetRoomFound(const data::RoomConnectionData& newConnection) {
  std::optional<data::RoomConnectionData> currentConnection = _room->RoomConnectionData();
  if (!currentConnection) {
    return;
  }
  bool isInAnotherRoom = !currentConnection->RoomId.empty() && newConnection.RoomId != currentConnection->RoomId;
  bool hasMoved = newConnection.ServerUrl != currentConnection->ServerUrl ||
                  newConnection.SocketUrl != currentConnection->SocketUrl;
  if (isInAnotherRoom) {
    OnTargetRoomNotFound();
  } else if (hasMoved) {
    LogInfo("The room has moved to another server");
    _room->UpdateRoomConnectionData(newConnection);
    _gameSocket->SetUrl(newConnection.SocketUrl);
  }
}

template <class Room>
void RoomUpdateWatcher<Room>::OnReaction(const data::GameReactionPayload& reaction) {
  LogInfo("Reaction shown: player: {0} itemType: {1} itemId: {2}", reaction.SenderPlayerId,
          json::NameOf(reaction.ItemType), reaction.ItemId);
  _gameActions->PlayerReactionShown.Raise(reaction.SenderPlayerId, reaction.ItemType, reaction.ItemId);
}

/// The player has connected from another client, for example on a second device. Clears the connection data, so that
/// this client does not return to the room.
template <class Room>
void RoomUpdateWatcher<Room>::OnAnotherClientConnected() {
  _room->UpdateRoomConnectionData({});
  _gameSocket->Close();
  _uiController->EnqueuePopup<AnotherClientConnectedPopup>({.queue = PopupsQueueType::AnotherClientConnected});
}

template class RoomUpdateWatcher<data::LobbyRoom<data::QuarnGame>>;
template class RoomUpdateWatcher<data::LobbyRoom<data::DominoGame>>;
template class RoomUpdateWatcher<data::TournamentRoom<data::QuarnGame>>;
template class RoomUpdateWatcher<data::TournamentRoom<data::DominoGame>>;

}  // namespace client
