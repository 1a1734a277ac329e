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
  // Who was away does not know what was missed.
  _gameSocket->SocketConnecting.Add(this, [this] { _room->ClearRoomStateWithoutNotification(); });
  _gameSocket->SocketReconnecting.Add(this, [this] { _room->ClearRoomStateWithoutNotification(); });
  _gameSocket->SocketConnected.Add(this, [this] { Start(AwaitFirstUpdate()); });
  _gameSocket->SocketReconnected.Add(this, [this] { Start(AwaitFirstUpdate()); });
}

/// A server that has begun anew may let the player in and yet know nothing of the room, or send him away at once.
template <class Room>
Task<> RoomUpdateWatcher<Room>::AwaitFirstUpdate() {
  constexpr double Patience = 5;
  _connection.Cancel();
  _connection = CancellationSource{Lifetime()};
  CancellationToken connection = _connection;
  if (std::exchange(_isSilent, true)) {
    co_await _gameSocket->LookForRoom();
  }
  co_await SafeDelay(Patience, connection);
  auto isQuiet = [&] { return !connection.IsCancelled() && _gameSocket->IsConnected() && !_room->RoomUpdateData(); };
  if (isQuiet()) {
    LogWarning("The hub says nothing of the room");
    co_await _gameSocket->LookForRoom();
  }
  if (isQuiet()) {
    _gameSocket->Close();  // whoever needs it connects it again
  }
}

template <class Room>
void RoomUpdateWatcher<Room>::EnqueueRoomUpdate(typename Room::Update update) {
  LogInfo("Handle game room update:\n{0}",
          json::ToText(update, {.enumerations = json::Enumerations::Names, .indents = true}));
  _isSilent = false;
  LimitUpdate(update);
  auto shared = std::make_shared<typename Room::Update>(std::move(update));
  if (_room->UpdateRoomData(shared)) {
    _processor->FindRoomUpdateStateDifference(shared, _room->LastRoomUpdateData());
  }
}

template <class Room>
void RoomUpdateWatcher<Room>::OnRemovedFromRoom(data::KickReason reason) {
  LogInfo("Removed from room by reason: {0}", json::NameOf(reason));
  _room->UpdateRoomConnectionData({});
  Start(_roomActions->ProcessPlayerRemovedFromRoom(reason));
}

template <class Room>
void RoomUpdateWatcher<Room>::OnReaction(const data::GameReactionPayload& reaction) {
  LogInfo("Reaction shown: player: {0} itemType: {1} itemId: {2}", reaction.SenderPlayerId,
          json::NameOf(reaction.ItemType), reaction.ItemId);
  _gameActions->PlayerReactionShown.Raise(reaction.SenderPlayerId, reaction.ItemType, reaction.ItemId);
}

/// The room goes on there. A way into it that has not come to its end yet ends here.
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
