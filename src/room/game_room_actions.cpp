#include "game_room_actions.h"

#include "base_game_screen.h"
#include "delayable_action_queue.h"
#include "last_game_data_keeper.h"
#include "matchmaking/tables_pool.h"
#include "net/hubs/game_socket_service.h"
#include "net/hubs/room_server_methods.h"
#include "net/rest/methods/lobby_server_methods.h"
#include "room_data_model.h"
#include "runtime/igame_room_scope.h"
#include "runtime/iresource_offer.h"
#include "services/player/player_profile_service.h"
#include "services/sounds/sound_type.h"
#include "services/sounds/sounds_and_vibrations.h"
#include "ui/framework/popups_queue.h"
#include "util/operation_result.h"
#include "util/result_keys.h"
#include "util/task_helper.h"

namespace client {

namespace {

constexpr double RequestIntervalSeconds = 0.5;

}  // namespace

void GameRoomActions::OnStart() {
  _gameSocket->TargetRoomNotFound.Add(this, &GameRoomActions::OnTargetRoomNotFound);
  _gameSocket->TargetRoomFound.Add(this, &GameRoomActions::OnTargetRoomFound);
}

bool GameRoomActions::IsInGame() const {
  return _room && !_room->Get<RoomDataModel>().RoomId().empty() &&
         _room->Get<IUIController>().IsScreenOpen<BaseGameScreen>();
}

IGameScreen* GameRoomActions::GameScreen() const {
  return _room ? _room->Get<IUIController>().GetScreen<BaseGameScreen>() : nullptr;
}

/// Despite its name, returns false while the players confirm that they are ready.
bool GameRoomActions::IsInActiveGameplayOrChecking() const {
  const data::RoomUpdateData* update =
      IsInGame() ? _room->Get<PresentedRoomDataModel>().GeneralRoomUpdateData() : nullptr;
  return update && update->IsInGame();
}

std::optional<data::RoomConnectionData> GameRoomActions::CurrentConnection() const {
  return _room ? _room->Get<RoomDataModel>().RoomConnectionData() : std::nullopt;
}

Task<bool> GameRoomActions::RunTransition(std::function<Task<bool>()> transition) {
  AtomicBool::Guard guard(_isInTransition);
  if (!guard || _uiController->IsScreenOpen<WaitingScreen>()) {
    co_return false;
  }
  _isServerUnreachable = false;
  _transitionCancellation = CancellationSource();
  bool isSuccess = false;
  try {
    isSuccess = co_await AwaitTransition(transition());
  } catch (const std::exception&) {
    LogException(std::current_exception());
  }
  if (!_room) {
    OpenLobby();
  }
  _uiController->PopScreen<WaitingScreen>();
  if (!isSuccess && HasTransitionTimedOut()) {
    _uiController->EnqueueResultPopup({.Key = ResultKeys::ServerError});
  }
  co_return isSuccess;
}

Task<bool> GameRoomActions::AwaitTransition(Task<bool> transition) {
  constexpr int TimeoutSeconds = 60;
  // Count seconds instead of comparing timestamps, so that time spent with the device locked is ignored.
  for (int awakeSeconds = 0; awakeSeconds < TimeoutSeconds && !transition.IsDone(); ++awakeSeconds) {
    co_await WhenAny(transition, Delay(1));
  }
  if (!transition.IsDone()) {
    _transitionCancellation.Cancel();
  }
  co_return co_await transition;
}

Task<> GameRoomActions::OpenWaitingScreen(WaitingScreenTransitionType transition) {
  constexpr double DelaySeconds = 0.5;
  if (auto* screen = _uiController->PushScreen<WaitingScreen>()) {
    screen->SetTransitionType(transition);
  }
  co_await SafeDelayLight(DelaySeconds);
}

bool GameRoomActions::CheckChips(int bet) {
  bool hasEnoughChips = _profileService->PlayerProfile().Wallet.Chips >= bet;
  if (!hasEnoughChips) {
    OfferChips(bet);
  }
  return hasEnoughChips;
}

/// Offers chips to a player who can't afford a bet. If the balance on the client seems high enough, shows an error
/// instead, because the balance on the server must be lower.
void GameRoomActions::OfferChips(std::int64_t amount) {
  if (_resourceOffer && _profileService->PlayerProfile().Wallet.Chips < amount) {
    _resourceOffer->OfferTopUp(data::Currency::Chips, amount);
  } else {
    _uiController->EnqueueResultPopup({.Key = ResultKeys::PlayerNotEnoughChips});
  }
}

Scope& GameRoomActions::GetOrCreateRoom(data::RoomType type, const std::function<void()>& beforeScreensOpen) {
  _lastRoomType = type;
  bool isNewRoom = !_room;
  if (isNewRoom) {
    _room = &_scopes->Begin(type);
  }
  if (beforeScreensOpen) {
    beforeScreensOpen();
  }
  if (isNewRoom) {
    auto& uiController = _room->Get<IUIController>();
    uiController.CreateGameTable();
    uiController.PushScreen<BaseGameScreen>();
  }
  return *_room;
}

void GameRoomActions::EndRoom() {
  if (_room) {
    _popups->CloseAll();  // what the player has opened at this table must not cover the next one
  }
  _scopes->End(_room);
}

Task<bool> GameRoomActions::OpenTable(Task<bool> connectTask) {
  if (!co_await connectTask) {
    LogError("Failed to connect to game socket");
    EndRoom();
    co_return false;
  }
  if (auto* screen = _room->Get<IUIController>().GetScreen<BaseGameScreen>()) {
    screen->Initialize();
  }
  if (_uiController->PopScreen<LobbyScreen>()) {
    _popups->CloseAll();  // the player may have accepted an invite while popups were open
  }
  _uiController->PopScreen<PreloaderScreen>();
  co_return true;
}

/// Waits until the room's first update has arrived or the room no longer exists. If the connection is lost, connects
/// again, because nothing else does so while the player is entering a room.
Task<bool> GameRoomActions::Connect(data::RoomConnectionData connection) {
  WeakRef<Scope> room = _room;
  auto& model = room->Get<RoomDataModel>();
  model.SetSelfPlayerId(_profileService->PlayerProfile().Id);
  model.UpdateRoomConnectionData(connection);
  LogInfo("Opening game socket");
  _gameSocket->SetUrl(connection.SocketUrl);
  _connectCancellation = CancellationSource{room->Lifetime(), _transitionCancellation};
  while (!_connectCancellation.IsCancelled() && model.RoomConnectionData()) {
    _isServerUnreachable = !_gameSocket->IsConnected();
    if (_gameSocket->IsDisconnected()) {
      co_await _gameSocket->ForceConnectUntilSuccess(_connectCancellation);
    } else if (model.RoomUpdateData()) {
      co_await NextFrame();  // lets the table process the update
      bool isRoomStillOpen = static_cast<bool>(room);
      co_return isRoomStillOpen;
    } else {
      co_await NextFrame();
    }
  }
  co_return false;
}

Task<bool> GameRoomActions::TryRestoreGameRoom() {
  return RunTransition([this] { return RestoreCurrentRoom(); });
}

Task<bool> GameRoomActions::RestoreCurrentRoom() {
  std::optional<data::RoomConnectionData> connection = co_await GetRoomWithRebalancingWait();
  bool isRestored = connection && co_await RestoreRoom(*connection);
  if (connection && !isRestored) {
    LogError("Failed to restore table, going to lobby");
  }
  // RunTransition reports timeouts. During startup, the player has not asked for a room.
  bool isStartingUp = _uiController->IsScreenOpen<PreloaderScreen>();
  if (!isRestored && !HasTransitionTimedOut() && !isStartingUp) {
    _uiController->EnqueueResultPopup({.Key = ResultKeys::RoomDoesNotExist});
  }
  co_return isRestored;
}

/// Asks the server which room the player is in. Retries while the server does not respond, and while the room is being
/// moved to another server.
Task<std::optional<data::RoomConnectionData>> GameRoomActions::GetRoomWithRebalancingWait() {
  while (!_transitionCancellation.IsCancelled()) {
    auto response = co_await _lobbyServer->GetRoomConnectionData(_transitionCancellation);
    if (response.Success() && (!response.Item || response.Item->RoomStatus != data::RoomStatus::Rebalancing)) {
      co_return response.Item;
    }
    _isServerUnreachable = !response.Success();
    co_await Delay(RequestIntervalSeconds);
  }
  co_return std::nullopt;
}

Task<bool> GameRoomActions::ExitRoom() {
  return RunTransition([this] { return ExitToLobby(); });
}

Task<bool> GameRoomActions::ExitToLobby() {
  LogInfo("Exit room");
  ExitingToLobby.Raise();
  co_await OpenWaitingScreen(WaitingScreenTransitionType::ToLobby);
  if (!co_await ExitRoomOnServer()) {
    co_return false;
  }
  EndRoom();
  co_return true;
}

Task<bool> GameRoomActions::ExitRoomOnServer() {
  std::optional<data::RoomConnectionData> connection = CurrentConnection();
  if (!connection) {
    co_return true;
  }
  RequestResult response = co_await _server->ExitRoomAsync(connection->ServerUrl, connection->RoomId);
  bool hasLeft = response.Success() || response.Status == RequestStatus::NotFound;
  if (!hasLeft) {
    LogError("Failed to exit room, reason: {0}", response.Reason());
    Start(_gameSocket->LookForRoom());  // the player may have left, but the response was lost
  }
  co_return hasLeft;
}

/// Does nothing during startup, because the startup code opens the lobby itself.
void GameRoomActions::OpenLobby() {
  if (_uiController->IsScreenOpen<LobbyScreen>() || _uiController->IsScreenOpen<PreloaderScreen>()) {
    return;
  }
  _uiController->PushScreen<LobbyScreen>();
  if (_lastRoomType == data::RoomType::Tournament) {
    ReturnedFromTournament.Raise();
  }
}

void GameRoomActions::NotifyRoomGone(const std::string& roomId) {
  _uiController->EnqueueResultPopup({.Key = ResultKeys::RoomDoesNotExist});
  RoomGone.Raise(roomId);
}

/// Returns the player to the lobby, because the server no longer lists them in the room. The reason is unknown.
void GameRoomActions::OnTargetRoomNotFound() {
  if (CurrentConnection()) {
    LogInfo("Target room not found, exiting to lobby");
    _room->Get<RoomDataModel>().UpdateRoomConnectionData({});
    _connectCancellation.Cancel();
    Start(ProcessPlayerRemovedFromRoom(data::KickReason::PlayerIsNotInRoom));
  }
}

/// Updates the connection data if another server has taken over the room, or if the data was incomplete.
void GameRoomActions::OnTargetRoomFound(const data::RoomConnectionData& newConnection) {
  std::optional<data::RoomConnectionData> currentConnection = CurrentConnection();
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
    _room->Get<RoomDataModel>().UpdateRoomConnectionData(newConnection);
    _gameSocket->SetUrl(newConnection.SocketUrl);
  }
}

/// Returns the player to the lobby, unless they have entered another room in the meantime, such as that of the next
/// tournament stage.
Task<> GameRoomActions::ProcessPlayerRemovedFromRoom(data::KickReason reason) {
  if (reason == data::KickReason::TournamentStageCompleted || reason == data::KickReason::TournamentStageDefeated) {
    co_return;  // the results screen shows how to continue
  }
  ExitingToLobby.Raise();
  WeakRef<Scope> formerRoom = _room;
  auto hasEnteredAnotherRoom = [&formerRoom] {
    return formerRoom && formerRoom->Get<RoomDataModel>().RoomConnectionData().has_value();
  };
  auto isTableBusy = [&formerRoom] {
    return formerRoom && (formerRoom->Get<ProcessingGameActionsQueue>().Any() ||
                          formerRoom->Get<IUIController>().IsScreenOpen<BaseGameOverScreen>());
  };
  // The player may be entering another table already. If so, don't explain why they were removed from this one.
  while (_isInTransition || (!hasEnteredAnotherRoom() && isTableBusy())) {
    co_await NextFrame();
  }
  if (hasEnteredAnotherRoom()) {
    co_return;
  }
  if (formerRoom) {
    KickToLobby();
  }
  if (!_room) {
    ShowKickReason(reason);
  }
}

void GameRoomActions::KickToLobby() {
  LogInfo("Kick to lobby");
  EndRoom();
  OpenLobby();
}

void GameRoomActions::ShowKickReason(data::KickReason reason) {
  if (reason == data::KickReason::PlayerIsAfk) {
    _uiController->EnqueuePopup<GameReadinessKickPopup>({.queue = PopupsQueueType::KickReason});
  } else if (reason == data::KickReason::PlayerIsBankrupt && _lastGame->LastRoomBet) {
    OfferChips(*_lastGame->LastRoomBet);
  }
}

bool GameRoomActions::IsPlayerAlreadyInRoom(const RequestResult& response) {
  return response.HasError(ResultKeys::PlayerAlreadyInThisRoom) || response.HasError(ResultKeys::PlayerAlreadyInRoom);
}

template <class Game>
Task<bool> GameRoomActionsOf<Game>::Play() {
  LogInfo("Play game");
  RoomSettings settings = _tableSettings->Settings();
  return RunEnterTransition(settings, [this, settings] { return _gameServer->PlayAsync(settings); });
}

template <class Game>
Task<bool> GameRoomActionsOf<Game>::EnterRoom(std::string roomId) {
  return EnterRoom(roomId, _tablesPool->GetRoomSettings(roomId));
}

template <class Game>
Task<bool> GameRoomActionsOf<Game>::EnterRoom(std::string roomId, RoomSettings settings) {
  LogInfo("Enter room {0}", roomId);
  return RunEnterTransition(settings, [this, roomId] { return RequestSeat(roomId); });
}

template <class Game>
Task<GameRoomActions::ConnectionResponse> GameRoomActionsOf<Game>::RequestSeat(std::string roomId) {
  ConnectionResponse response = co_await _gameServer->EnterRoomAsync(roomId);
  bool isRoomGone = response.Status == RequestStatus::NotFound || response.HasError(ResultKeys::RoomDoesNotExist);
  if (isRoomGone) {
    response.Error = data::ErrorResponse{.Key = ResultKeys::RoomDoesNotExist};  // the server may have sent no error key
    NotifyRoomGone(roomId);
  }
  co_return response;
}

template <class Game>
Task<bool> GameRoomActionsOf<Game>::PlayWith(std::int64_t playerId) {
  return CreateRoomAndInvitePlayer(playerId, _tableSettings->Settings());
}

template <class Game>
Task<bool> GameRoomActionsOf<Game>::CreateRoomAndInvitePlayer(std::int64_t playerId, RoomSettings settings) {
  LogInfo("CreateRoomAndInvitePlayer");
  return RunEnterTransition(
      settings, [this, settings, playerId] { return _gameServer->CreateRoomAndInvitePlayerAsync(settings, playerId); });
}

template <class Game>
Task<bool> GameRoomActionsOf<Game>::RunEnterTransition(RoomSettings settings, Request request) {
  return RunTransition([this, settings, request] { return TryEnter(settings, request); });
}

template <class Game>
Task<bool> GameRoomActionsOf<Game>::TryEnter(RoomSettings settings, Request request) {
  if (!CheckChips(settings.Bet)) {
    co_return false;
  }
  _sounds->Play(SoundType::EnterGame);
  co_await OpenWaitingScreen(WaitingScreenTransitionType::ToGameTable);
  ConnectionResponse response = co_await request();
  if (response.Success()) {
    co_return co_await EnterTable(settings, response.Item);
  }
  LogWarning(ToOperationResult(response).ToText());
  if (IsPlayerAlreadyInRoom(response)) {
    co_return co_await RestoreCurrentRoom();
  }
  if (response.HasError(ResultKeys::PlayerNotEnoughChips)) {
    OfferChips(settings.Bet);
  } else if (response.HasError(ResultKeys::UnexpectedError)) {  // RestService shows all others itself
    _uiController->EnqueueResultPopup(ToOperationResult(response));
  }
  co_return false;
}

template <class Game>
Task<bool> GameRoomActionsOf<Game>::EnterTable(RoomSettings settings, data::RoomConnectionData connection) {
  bool hasGameSettings = settings.SpecificGameSettings.Seats > 0;  // some invites do not include them
  bool hasEntered = co_await (hasGameSettings ? OpenTable(settings, connection) : RestoreRoom(connection));
  if (!hasEntered && !HasTransitionTimedOut()) {
    NotifyRoomGone(connection.RoomId);
  }
  co_return hasEntered;
}

template <class Game>
Task<bool> GameRoomActionsOf<Game>::ExitFromCurrentAndEnterRoom(std::string roomId, RoomSettings settings) {
  LogInfo("Exit from current room and enter room {0}", roomId);
  return RunTransition([this, roomId, settings] { return ChangeRoom(roomId, settings); });
}

template <class Game>
Task<bool> GameRoomActionsOf<Game>::ChangeRoom(std::string roomId, RoomSettings settings) {
  if (IsInGame()) {
    co_await OpenWaitingScreen(WaitingScreenTransitionType::ToGameTable);
    if (!co_await ExitRoomOnServer()) {
      co_return false;
    }
  }
  EndRoom();
  co_return co_await TryEnter(settings, [this, roomId] { return RequestSeat(roomId); });
}

template <class Game>
Task<bool> GameRoomActionsOf<Game>::RestoreRoom(data::RoomConnectionData connection) {
  LogInfo("Restoring to room {0}", connection.RoomId);
  co_await OpenWaitingScreen(WaitingScreenTransitionType::ToGameTable);
  std::optional currentConnection(connection);
  while (currentConnection) {
    auto response = co_await _gameServer->GetRoomAsync(currentConnection->ServerUrl, currentConnection->RoomId,
                                                       _transitionCancellation);
    if (response.Success()) {
      co_return co_await OpenTable(response.Item.SpecificRoomSettings, *currentConnection);
    }
    bool isRoomUnknown =
        response.Status == RequestStatus::NotFound || response.HasError(ResultKeys::PlayerNotInThisRoom) ||
        response.HasError(ResultKeys::PlayerNotInTheRoom) || response.HasError(ResultKeys::RoomDoesNotExist);
    if (isRoomUnknown) {
      if (co_await GetRoomWithRebalancingWait()) {
        // The room still exists, but its server does not know it. End like a timeout, so that the player sees a server
        // error, and not that the room is gone.
        _transitionCancellation.Cancel();
      }
      break;
    }
    _isServerUnreachable = true;
    co_await Delay(RequestIntervalSeconds);
    currentConnection = co_await GetRoomWithRebalancingWait();  // the room may have moved to another server
  }
  LogError("Failed to get room data");
  co_return false;
}

template <class Game>
Task<bool> GameRoomActionsOf<Game>::OpenTable(RoomSettings settings, data::RoomConnectionData connection) {
  Task<bool> connectTask;
  Scope& room = GetOrCreateRoom(connection.RoomType, [&] { connectTask = Connect(connection); });
  room.Get<RoomDataModelOf<Game>>().UpdateRoomSettings(settings);
  return GameRoomActions::OpenTable(connectTask);
}

template class GameRoomActionsOf<data::QuarnGame>;
template class GameRoomActionsOf<data::DominoGame>;

}  // namespace client
