#include "room_transitions.h"

#include "base_game_screen.h"
#include "net/hubs/game_socket_service.h"
#include "net/hubs/room_server_methods.h"
#include "net/rest/methods/lobby_server_methods.h"
#include "room_data_model.h"
#include "runtime/igame_room_scope.h"
#include "services/player/player_profile_service.h"
#include "services/sounds/sound_type.h"
#include "services/sounds/sounds_and_vibrations.h"
#include "ui/framework/popups_queue.h"
#include "ui/framework/waiting_screen.h"
#include "util/result_keys.h"
#include "util/task_helper.h"

namespace client {

namespace {

constexpr double RequestIntervalSeconds = 0.5;

}  // namespace

RoomTransitions::RoomTransitions() : _roomSearch([this] { return _gameSocket->LookForRoom(); }) {}

Task<OperationResult> RoomTransitions::Run(Transition transition) {
  AtomicBool::Guard guard(_isRunning);
  if (!guard) {
    co_return {};
  }
  bool isAccountChanging = _uiController->IsScreenOpen<WaitingScreen>();  // transitions close this screen when they end
  if (isAccountChanging) {
    co_return {};
  }
  _isServerUnreachable = false;
  _timeout = CancellationSource();
  OperationResult result{.Key = ResultKeys::UnexpectedError};
  try {
    result = co_await AwaitTransition(transition());
  } catch (const std::exception&) {
    LogException(std::current_exception());
  }
  if (!_room) {
    OpenLobby();
  }
  _uiController->PopScreen<WaitingScreen>();
  if (!result.Success && !result.Key.empty()) {
    _uiController->EnqueueResultPopup(result);
  }
  co_return result;
}

Task<OperationResult> RoomTransitions::AwaitTransition(Task<OperationResult> transition) {
  constexpr int TimeoutSeconds = 60;
  // Count seconds instead of comparing timestamps, so that time spent with the device locked is ignored.
  for (int awakeSeconds = 0; awakeSeconds < TimeoutSeconds && !transition.IsDone(); ++awakeSeconds) {
    co_await WhenAny(transition, Delay(1));
  }
  if (!transition.IsDone()) {
    _timeout.Cancel();
  }
  co_return co_await transition;
}

void RoomTransitions::OpenLobby() {
  bool isStartingUp = _uiController->IsScreenOpen<PreloaderScreen>();  // StartupFlow then opens the lobby
  if (isStartingUp || _uiController->IsScreenOpen<LobbyScreen>()) {
    return;
  }
  _uiController->PushScreen<LobbyScreen>();
  if (_lastRoomType == data::RoomType::Tournament) {
    ReturnedFromTournament.Raise();
  }
}

Task<> RoomTransitions::OpenWaitingScreen(WaitingScreenTransitionType transition) {
  constexpr double DelaySeconds = 0.5;
  if (auto* screen = _uiController->PushScreen<WaitingScreen>()) {
    screen->SetTransitionType(transition);
  }
  co_await SafeDelayLight(DelaySeconds);
}

Task<> RoomTransitions::OpenLoader() {
  _sounds->Play(SoundType::EnterGame);
  return OpenWaitingScreen(WaitingScreenTransitionType::ToGameTable);
}

template <class Game>
Task<OperationResult> RoomTransitions::TakeSeat(data::RoomSettingsOf<Game> settings, SeatRequest request) {
  auto seat = co_await request();
  if (seat.Success()) {
    bool hasGameSettings = settings.SpecificGameSettings.Seats > 0;  // some invites do not include them
    co_return co_await (hasGameSettings ? OpenTable(settings, seat.Item) : RestoreRoom<Game>(seat.Item));
  }
  OperationResult error = ExplainFailure(seat);
  LogWarning(error.ToText());
  if (error.Key == ResultKeys::PlayerAlreadyInRoom || error.Key == ResultKeys::PlayerAlreadyInThisRoom) {
    co_return co_await RestoreCurrentRoom<Game>();
  }
  co_return error;
}

template <class Game>
Task<OperationResult> RoomTransitions::RestoreCurrentRoom() {
  auto room = co_await GetRoomWithRebalancingWait();
  if (!room.Success) {
    co_return room;
  }
  OperationResult result = co_await RestoreRoom<Game>(room.Item);
  if (!result.Success) {
    LogError("Failed to restore table, going to lobby");
  }
  co_return result;
}

/// Asks the server which room the player is in. Retries while the server does not respond, and while the room is being
/// moved to another server.
Task<OperationResultOf<data::RoomConnectionData>> RoomTransitions::GetRoomWithRebalancingWait() {
  while (!_timeout.IsCancelled()) {
    auto response = co_await _lobbyServer->GetRoomConnectionData(_timeout);
    if (response.Success() && !response.Item) {
      co_return OperationResult{.Key = ResultKeys::RoomDoesNotExist};
    }
    if (response.Success() && response.Item->RoomStatus != data::RoomStatus::Rebalancing) {
      co_return {{.Success = true}, *response.Item};
    }
    _isServerUnreachable = !response.Success();
    co_await Delay(RequestIntervalSeconds);
  }
  co_return OperationResult{.Key = ResultKeys::ServerError};
}

/// Loads the settings of a room where the player has a seat, and opens its table. Keeps trying if the room is moved to
/// another server in the meantime.
template <class Game>
Task<OperationResult> RoomTransitions::RestoreRoom(data::RoomConnectionData connection) {
  auto& server = GetScope()->Get<RoomServerMethodsOf<Game>>();
  LogInfo("Restoring to room {0}", connection.RoomId);
  co_await OpenWaitingScreen(WaitingScreenTransitionType::ToGameTable);
  while (true) {
    auto room = co_await server.GetRoomAsync(connection.ServerUrl, connection.RoomId, _timeout);
    if (room.Success()) {
      co_return co_await OpenTable(room.Item.SpecificRoomSettings, connection);
    }
    bool isRoomUnknown = room.Status == RequestStatus::NotFound || room.HasError(ResultKeys::PlayerNotInThisRoom) ||
                         room.HasError(ResultKeys::PlayerNotInTheRoom) || room.HasError(ResultKeys::RoomDoesNotExist);
    if (!isRoomUnknown) {
      _isServerUnreachable = true;
      co_await Delay(RequestIntervalSeconds);
    }
    auto currentRoom = co_await GetRoomWithRebalancingWait();
    if (!currentRoom.Success) {
      co_return currentRoom;
    }
    bool hasMoved = currentRoom.Item.ServerUrl != connection.ServerUrl;
    if (isRoomUnknown && !hasMoved) {
      co_return {.Key = ResultKeys::ServerError};  // the lobby lists a room that its own server does not know
    }
    connection = currentRoom.Item;
  }
}

template <class Game>
Task<OperationResult> RoomTransitions::OpenTable(data::RoomSettingsOf<Game> settings,
                                                 data::RoomConnectionData connection) {
  BeginRoom(connection.RoomType, settings);
  Task<OperationResult> connecting = Connect(connection);
  CreateTable();  // in the meantime
  OperationResult result = co_await connecting;
  if (result.Success) {
    ShowTable();
  } else {
    LogError("Failed to connect to game socket");
    CloseTable();
  }
  co_return result;
}

template <class Game>
Scope& RoomTransitions::OpenTableOffline(data::RoomType type, data::RoomSettingsOf<Game> settings) {
  Scope& room = BeginRoom(type, settings);
  room.Get<RoomDataModel>().SetSelfPlayerId(_profile->PlayerProfile().Id);
  CreateTable();
  ShowTable();
  return room;
}

/// Returns the scope of the current room, with new settings. If there is none, creates it.
template <class Game>
Scope& RoomTransitions::BeginRoom(data::RoomType type, data::RoomSettingsOf<Game> settings) {
  _lastRoomType = type;
  if (!_room) {
    _room = &_scopes->Begin(type);
  }
  _room->Get<RoomDataModelOf<Game>>().UpdateRoomSettings(std::move(settings));
  return *_room;
}

/// Creates the table and its screen behind the waiting screen, unless they are still open from the previous room.
void RoomTransitions::CreateTable() {
  auto& roomUi = _room->Get<IUIController>();
  roomUi.CreateGameTable();
  roomUi.PushScreen<BaseGameScreen>();
}

void RoomTransitions::ShowTable() {
  auto& roomUi = _room->Get<IUIController>();  // BaseGameScreen is registered only in the room's scope
  if (auto* screen = roomUi.GetScreen<BaseGameScreen>()) {
    screen->Initialize();
  }
  if (_uiController->PopScreen<LobbyScreen>()) {
    _popups->CloseDialogsAndPopups();  // the player may have accepted an invite while popups were open
  }
  _uiController->PopScreen<PreloaderScreen>();
}

/// Waits until the room's first update has arrived. If the connection is lost, connects again, because nothing else
/// does so while the player is entering a room.
Task<OperationResult> RoomTransitions::Connect(data::RoomConnectionData connection) {
  auto& model = _room->Get<RoomDataModel>();
  model.ClearModel();  // the table may have shown another room until now
  model.SetSelfPlayerId(_profile->PlayerProfile().Id);
  model.UpdateRoomConnectionData(connection);
  LogInfo("Opening game socket");
  _gameSocket->SetUrl(connection.SocketUrl);
  CancellationSource cancellation{_room->Lifetime(), _timeout};
  model.Updated.Add(cancellation.EndGate(), [&model, cancellation] {
    if (!model.RoomConnectionData()) {
      cancellation.Cancel();  // the player is no longer in the room
    }
  });
  while (!cancellation.IsCancelled()) {
    _isServerUnreachable = !_gameSocket->IsConnected();
    if (_gameSocket->IsDisconnected()) {
      co_await _gameSocket->ForceConnectUntilSuccess(cancellation);
    } else if (model.RoomUpdateData()) {
      co_await NextFrame();  // lets the table process the update
      co_return {.Success = true};
    } else {
      co_await NextFrame();
    }
  }
  co_return {.Key = _timeout.IsCancelled() ? ResultKeys::ServerError : ResultKeys::RoomDoesNotExist};
}

std::optional<data::RoomConnectionData> RoomTransitions::Connection() const {
  return _room ? _room->Get<RoomDataModel>().RoomConnectionData() : std::nullopt;
}

Task<OperationResult> RoomTransitions::LeaveRoomOnServer() {
  std::optional<data::RoomConnectionData> connection = Connection();
  if (!connection) {
    co_return {.Success = true};
  }
  RequestResult response = co_await _roomServer->ExitRoomAsync(connection->ServerUrl, connection->RoomId);
  if (response.Success() || response.Status == RequestStatus::NotFound) {
    co_return {.Success = true};
  }
  LogError("Failed to exit room, reason: {0}", response.Reason());
  Start(_roomSearch.Refresh());  // the player may have left, but the response was lost
  co_return ExplainFailure(response);
}

Task<OperationResult> RoomTransitions::LeaveRoomAfterGame() {
  constexpr double MaxWaitSeconds = 3;  // usually, the server removes the player sooner
  OperationResult result;
  while (!result.Success && !_timeout.IsCancelled()) {
    double deadline = Loop::Current().RealTime.Now() + MaxWaitSeconds;
    while (Connection() && Loop::Current().RealTime.Now() < deadline) {
      co_await NextFrame();
    }
    result = co_await LeaveRoomOnServer();  // succeeds immediately if the player has been removed
  }
  co_return result;
}

void RoomTransitions::CloseTable() {
  if (_room) {
    _popups->CloseDialogsAndPopups();  // what the player has opened at this table must not cover the next one
  }
  _scopes->End(_room);
}

Task<OperationResult> RoomTransitions::ExitToLobby() {
  LogInfo("Exit room");
  ExitingToLobby.Raise();
  co_await OpenWaitingScreen(WaitingScreenTransitionType::ToLobby);
  OperationResult result = co_await LeaveRoomOnServer();
  if (result.Success) {
    CloseTable();
  }
  co_return result;
}

template Task<OperationResult> RoomTransitions::TakeSeat(data::RoomSettingsOf<data::QuarnGame>, SeatRequest);
template Task<OperationResult> RoomTransitions::TakeSeat(data::RoomSettingsOf<data::DominoGame>, SeatRequest);
template Task<OperationResult> RoomTransitions::RestoreCurrentRoom<data::QuarnGame>();
template Task<OperationResult> RoomTransitions::RestoreCurrentRoom<data::DominoGame>();
template Scope& RoomTransitions::OpenTableOffline(data::RoomType, data::RoomSettingsOf<data::QuarnGame>);

}  // namespace client
