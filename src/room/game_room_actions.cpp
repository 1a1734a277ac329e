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

constexpr double SecondsBetweenRequests = 0.5;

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

bool GameRoomActions::IsInActiveGameplayOrChecking() const {
  const data::RoomUpdateData* update =
      IsInGame() ? _room->Get<PresentedRoomDataModel>().GeneralRoomUpdateData() : nullptr;
  return update && update->IsInGame();
}

Task<bool> GameRoomActions::Go(std::function<Task<bool>()> way) {
  constexpr int LongestWay = 60;
  AtomicBool::Run run(_isOnTheWay);
  if (!run || _uiController->IsScreenOpen<WaitingScreen>()) {
    co_return false;
  }
  bool isThere = false;
  _isServerMissing = false;
  _patience = CancellationSource();
  try {
    Task<bool> end = way();
    for (int seconds = 0; seconds < LongestWay && !end.IsDone(); ++seconds) {  // a locked phone counts none
      co_await WhenAny(end, Delay(1));
    }
    if (!end.IsDone()) {
      _patience.Cancel();  // from here on the way leads back
    }
    isThere = co_await end;
  } catch (const std::exception&) {
    LogFailure(std::current_exception());
  }
  if (!_room) {
    OpenLobby();
  }
  _uiController->PopScreen<WaitingScreen>();
  if (!isThere && HasMissedTable()) {
    _uiController->EnqueueResultPopup({.Key = ResultKeys::ServerError});
  }
  co_return isThere;
}

Task<> GameRoomActions::OpenWaitingScreen(WaitingScreenTransitionType transition) {
  constexpr double Seconds = 0.5;
  if (auto* screen = _uiController->PushScreen<WaitingScreen>()) {
    screen->SetTransitionType(transition);
  }
  co_await SafeDelayLight(Seconds);
}

bool GameRoomActions::CheckChips(int bet) {
  bool isEnough = _profileService->PlayerProfile().Wallet.Chips >= bet;
  if (!isEnough) {
    OfferChips(bet);
  }
  return isEnough;
}

/// The server may count fewer than are known here, and then there is nothing to offer.
void GameRoomActions::OfferChips(std::int64_t amount) {
  if (_resourceOffer && _profileService->PlayerProfile().Wallet.Chips < amount) {
    _resourceOffer->OfferMissing(data::Currency::Chips, amount);
  } else {
    _uiController->EnqueueResultPopup({.Key = ResultKeys::PlayerNotEnoughChips});
  }
}

Scope& GameRoomActions::BeginRoom(data::RoomType type, const std::function<void()>& connect) {
  _lastRoomType = type;
  bool isNew = !_room;
  if (isNew) {
    _room = &_scopes->Begin(type);
  }
  if (connect) {
    connect();
  }
  if (isNew) {
    auto& uiController = _room->Get<IUIController>();
    uiController.CreateGameTable();
    uiController.PushScreen<BaseGameScreen>();
  }
  return *_room;
}

void GameRoomActions::EndRoom() {
  if (_room) {
    _popups->CloseAll();  // what was opened over the table
  }
  _scopes->End(_room);
}

Task<bool> GameRoomActions::OpenTable(Task<bool> connecting) {
  if (!co_await connecting) {
    LogError("Failed to connect to game socket");
    EndRoom();
    co_return false;
  }
  if (auto* screen = _room->Get<IUIController>().GetScreen<BaseGameScreen>()) {
    screen->Initialize();
  }
  if (_uiController->PopScreen<LobbyScreen>()) {
    _popups->CloseAll();  // as an invitation can be accepted over any of them
  }
  _uiController->PopScreen<PreloaderScreen>();
  co_return true;
}

/// Goes on until the room has told how it is, or is gone. The hub may be lost meanwhile, and nobody else connects it.
Task<bool> GameRoomActions::Connect(data::RoomConnectionData connection) {
  Ref<Scope> room = _room;
  auto& model = room->Get<RoomDataModel>();
  model.SetSelfPlayerId(_profileService->PlayerProfile().Id);
  model.UpdateRoomConnectionData(connection);
  LogInfo("Opening game socket");
  _gameSocket->SetUrl(connection.SocketUrl);
  _whileThere = CancellationSource{room->Lifetime(), _patience};
  while (!_whileThere.IsCancelled() && model.RoomConnectionData()) {
    _isServerMissing = !_gameSocket->IsConnected();
    if (_gameSocket->IsDisconnected()) {
      co_await _gameSocket->ForceConnectUntilSuccess(_whileThere);
    } else if (model.RoomUpdateData()) {
      co_await NextFrame();  // in which the table takes it
      co_return bool(room);
    } else {
      co_await NextFrame();
    }
  }
  co_return false;
}

Task<bool> GameRoomActions::TryRestoreGameRoom() {
  return Go([this] { return RestoreCurrentRoom(); });
}

Task<bool> GameRoomActions::RestoreCurrentRoom() {
  std::optional<data::RoomConnectionData> connection = co_await GetRoomWithRebalancingWait();
  bool isThere = connection && co_await RestoreRoom(*connection);
  if (connection && !isThere) {
    LogError("Failed to restore table, going to lobby");
  }
  if (!isThere && !HasMissedTable() && !_uiController->IsScreenOpen<PreloaderScreen>()) {
    _uiController->EnqueueResultPopup({.Key = ResultKeys::RoomDoesNotExist});
  }
  co_return isThere;
}

/// Asks until there is an answer, and the room stays where it is.
Task<std::optional<data::RoomConnectionData>> GameRoomActions::GetRoomWithRebalancingWait() {
  while (!_patience.IsCancelled()) {
    auto answer = co_await _lobbyServer->GetRoomConnectionData(_patience);
    if (answer.Success() && (!answer.Item || answer.Item->RoomStatus != data::RoomStatus::Rebalancing)) {
      co_return answer.Item;
    }
    _isServerMissing = !answer.Success();
    co_await Delay(SecondsBetweenRequests);
  }
  co_return std::nullopt;
}

Task<bool> GameRoomActions::ExitRoom() {
  return Go([this] { return ExitToLobby(); });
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
  std::optional<data::RoomConnectionData> connection;
  if (_room) {
    connection = _room->Get<RoomDataModel>().RoomConnectionData();
  }
  if (!connection) {
    co_return true;
  }
  RequestResult answer = co_await _server->ExitRoomAsync(connection->ServerUrl, connection->RoomId);
  bool isLeft = answer.Success() || answer.Status == RequestStatus::NotFound;
  if (!isLeft) {
    LogError("Failed to exit room, reason: {0}", answer.Reason());
    Start(_gameSocket->LookForRoom());  // the player may be out, and only the answer lost
  }
  co_return isLeft;
}

/// A start of the client leads there by itself.
void GameRoomActions::OpenLobby() {
  if (_uiController->IsScreenOpen<LobbyScreen>() || _uiController->IsScreenOpen<PreloaderScreen>()) {
    return;
  }
  _uiController->PushScreen<LobbyScreen>();
  if (_lastRoomType == data::RoomType::Tournament) {
    ReturnedFromTournament.Raise();
  }
}

void GameRoomActions::TellGone(const std::string& roomId) {
  _uiController->EnqueueResultPopup({.Key = ResultKeys::RoomDoesNotExist});
  RoomGone.Raise(roomId);
}

/// Nobody has said why the player is no longer there.
void GameRoomActions::OnTargetRoomNotFound() {
  if (_room && _room->Get<RoomDataModel>().RoomConnectionData()) {
    LogInfo("Target room not found, exiting to lobby");
    _room->Get<RoomDataModel>().UpdateRoomConnectionData({});
    _whileThere.Cancel();
    Start(ProcessPlayerRemovedFromRoom(data::KickReason::PlayerIsNotInRoom));
  }
}

/// Another server may have taken the room over, with all that is asked beside the hub. Also whoever was not told where
/// the seat is learns it here.
void GameRoomActions::OnTargetRoomFound(const data::RoomConnectionData& found) {
  std::optional<data::RoomConnectionData> known;
  if (_room) {
    known = _room->Get<RoomDataModel>().RoomConnectionData();
  }
  if (!known) {
    return;
  }
  if (!known->RoomId.empty() && found.RoomId != known->RoomId) {
    OnTargetRoomNotFound();  // the player has gone on elsewhere
  } else if (found.ServerUrl != known->ServerUrl || found.SocketUrl != known->SocketUrl) {
    LogInfo("The room is at another server");
    _room->Get<RoomDataModel>().UpdateRoomConnectionData(found);
    _gameSocket->SetUrl(found.SocketUrl);
  }
}

/// Counts for the room that the player was in. The results of a tournament may lead him to the next one meanwhile.
Task<> GameRoomActions::ProcessPlayerRemovedFromRoom(data::KickReason reason) {
  if (reason == data::KickReason::TournamentStageCompleted || reason == data::KickReason::TournamentStageDefeated) {
    co_return;  // the results show how to go on
  }
  ExitingToLobby.Raise();
  Ref<Scope> room = _room;
  auto isElsewhere = [&room] { return room->Get<RoomDataModel>().RoomConnectionData().has_value(); };
  auto isBusy = [&room] {
    return room->Get<ProcessingGameActionsQueue>().Any() ||
           room->Get<IUIController>().IsScreenOpen<BaseGameOverScreen>();
  };
  while (_isOnTheWay || (room && !isElsewhere() && isBusy())) {  // maybe to another table, where no reason counts
    co_await NextFrame();
  }
  if (room && isElsewhere()) {
    co_return;
  }
  if (room) {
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

template <class Game>
Task<bool> GameRoomActionsOf<Game>::Play() {
  LogInfo("Play game");
  RoomSettings settings = _tableSettings->Settings();
  return Enter(settings, [this, settings] { return _gameServer->PlayAsync(settings); });
}

template <class Game>
Task<bool> GameRoomActionsOf<Game>::EnterRoom(std::string roomId) {
  return EnterRoom(roomId, _tablesPool->GetRoomSettings(roomId));
}

template <class Game>
Task<bool> GameRoomActionsOf<Game>::EnterRoom(std::string roomId, RoomSettings settings) {
  LogInfo("Enter room {0}", roomId);
  return Enter(settings, [this, roomId] { return AskForSeat(roomId); });
}

template <class Game>
Task<GameRoomActions::Connection> GameRoomActionsOf<Game>::AskForSeat(std::string roomId) {
  Connection answer = co_await _gameServer->EnterRoomAsync(roomId);
  if (answer.Status == RequestStatus::NotFound || answer.HasError(ResultKeys::RoomDoesNotExist)) {
    answer.Error = data::ErrorResponse{.Key = ResultKeys::RoomDoesNotExist};  // the server may give no reason
    TellGone(roomId);
  }
  co_return answer;
}

template <class Game>
Task<bool> GameRoomActionsOf<Game>::PlayWith(std::int64_t playerId) {
  return CreateRoomAndInvitePlayer(playerId, _tableSettings->Settings());
}

template <class Game>
Task<bool> GameRoomActionsOf<Game>::CreateRoomAndInvitePlayer(std::int64_t playerId, RoomSettings settings) {
  LogInfo("CreateRoomAndInvitePlayer");
  return Enter(settings,
               [this, settings, playerId] { return _gameServer->CreateRoomAndInvitePlayerAsync(settings, playerId); });
}

template <class Game>
Task<bool> GameRoomActionsOf<Game>::Enter(RoomSettings settings, Request request) {
  return Go([this, settings, request] { return TryEnter(settings, request); });
}

template <class Game>
Task<bool> GameRoomActionsOf<Game>::TryEnter(RoomSettings settings, Request request) {
  if (!CheckChips(settings.Bet)) {
    co_return false;
  }
  _sounds->Play(SoundType::EnterGame);
  co_await OpenWaitingScreen(WaitingScreenTransitionType::ToGameTable);
  Connection answer = co_await request();
  if (answer.Success()) {
    bool isKnown = settings.SpecificGameSettings.Seats > 0;  // not every invitation says what is played
    bool isThere = co_await (isKnown ? OpenTable(settings, answer.Item) : RestoreRoom(answer.Item));
    if (!isThere && !HasMissedTable()) {
      TellGone(answer.Item.RoomId);
    }
    co_return isThere;
  }
  LogWarning(ToOperationResult(answer).ToText());
  if (answer.HasError(ResultKeys::PlayerAlreadyInThisRoom) || answer.HasError(ResultKeys::PlayerAlreadyInRoom)) {
    co_return co_await RestoreCurrentRoom();
  }
  if (answer.HasError(ResultKeys::PlayerNotEnoughChips)) {
    OfferChips(settings.Bet);
  } else if (answer.HasError(ResultKeys::UnexpectedError)) {
    _uiController->EnqueueResultPopup(ToOperationResult(answer));
  }
  co_return false;
}

template <class Game>
Task<bool> GameRoomActionsOf<Game>::ExitFromCurrentAndEnterRoom(std::string roomId, RoomSettings settings) {
  LogInfo("Exit from current room and enter room {0}", roomId);
  return Go([this, roomId, settings] { return ChangeRoom(roomId, settings); });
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
  co_return co_await TryEnter(settings, [this, roomId] { return AskForSeat(roomId); });
}

template <class Game>
Task<bool> GameRoomActionsOf<Game>::RestoreRoom(data::RoomConnectionData connection) {
  LogInfo("Restoring to room {0}", connection.RoomId);
  co_await OpenWaitingScreen(WaitingScreenTransitionType::ToGameTable);
  for (std::optional room(connection); room; room = co_await GetRoomWithRebalancingWait()) {
    auto answer = co_await _gameServer->GetRoomAsync(room->ServerUrl, room->RoomId, _patience);
    if (answer.Success()) {
      co_return co_await OpenTable(answer.Item.SpecificRoomSettings, *room);
    }
    if (answer.Status == RequestStatus::NotFound || answer.HasError(ResultKeys::PlayerNotInThisRoom) ||
        answer.HasError(ResultKeys::PlayerNotInTheRoom) || answer.HasError(ResultKeys::RoomDoesNotExist)) {
      if (co_await GetRoomWithRebalancingWait()) {
        _patience.Cancel();  // as only its server does not know it
      }
      break;
    }
    _isServerMissing = true;
    co_await Delay(SecondsBetweenRequests);
  }
  LogError("Failed to get room data");
  co_return false;
}

template <class Game>
Task<bool> GameRoomActionsOf<Game>::OpenTable(RoomSettings settings, data::RoomConnectionData connection) {
  Task<bool> connecting;
  Scope& room = BeginRoom(connection.RoomType, [&] { connecting = Connect(connection); });
  room.Get<RoomDataModelOf<Game>>().UpdateRoomSettings(settings);
  return GameRoomActions::OpenTable(connecting);
}

template class GameRoomActionsOf<data::QuarnGame>;
template class GameRoomActionsOf<data::DominoGame>;

}  // namespace client
