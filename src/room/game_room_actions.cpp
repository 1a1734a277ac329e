#include "game_room_actions.h"

#include "base_game_screen.h"
#include "delayable_action_queue.h"
#include "last_game_data_keeper.h"
#include "matchmaking/tables_pool.h"
#include "net/hubs/room_server_methods.h"
#include "room_data_model.h"
#include "runtime/iresource_offer.h"
#include "services/player/player_profile_service.h"
#include "ui/framework/waiting_screen.h"
#include "util/result_keys.h"

namespace client {

bool GameRoomActions::IsInGame() const {
  Scope* room = _transitions->Room();
  return room && !room->Get<RoomDataModel>().RoomId().empty() && GameScreen();
}

IGameScreen* GameRoomActions::GameScreen() const {
  Scope* room = _transitions->Room();
  return room ? room->Get<IUIController>().GetScreen<BaseGameScreen>() : nullptr;
}

/// Despite its name, returns false while the players confirm that they are ready.
bool GameRoomActions::IsInActiveGameplayOrChecking() const {
  const data::RoomUpdateData* update =
      IsInGame() ? _transitions->Room()->Get<PresentedRoomDataModel>().GeneralRoomUpdateData() : nullptr;
  return update && update->IsInGame();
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

Task<OperationResult> GameRoomActions::ExitRoom() {
  return _transitions->Run([this] { return _transitions->ExitToLobby(); });
}

/// Returns the player to the lobby, unless they have entered another room in the meantime, such as that of the next
/// tournament stage.
Task<> GameRoomActions::ProcessPlayerRemovedFromRoom(data::KickReason reason) {
  if (reason == data::KickReason::TournamentStageCompleted || reason == data::KickReason::TournamentStageDefeated) {
    co_return;  // the results screen shows how to continue
  }
  _transitions->ExitingToLobby.Raise();
  WeakRef<Scope> roomScope = _transitions->Room();  // the next stage of a tournament has the same scope
  auto hasEnteredAnotherRoom = [&roomScope] {
    // The removal has cleared the connection data of the old room.
    return roomScope && roomScope->Get<RoomDataModel>().RoomConnectionData().has_value();
  };
  auto isTableBusy = [&roomScope] {
    return roomScope && (roomScope->Get<ProcessingGameActionsQueue>().Any() ||
                         roomScope->Get<IUIController>().IsScreenOpen<BaseGameOverScreen>());
  };
  // The player may be entering another table already. If so, don't explain why they were removed from this one.
  while (_transitions->IsRunning() || (!hasEnteredAnotherRoom() && isTableBusy())) {
    co_await NextFrame();
  }
  if (hasEnteredAnotherRoom()) {
    co_return;
  }
  if (roomScope) {
    KickToLobby();
  }
  if (!_transitions->Room()) {
    ShowKickReason(reason);
  }
}

void GameRoomActions::KickToLobby() {
  LogInfo("Kick to lobby");
  _transitions->CloseTable();
  _transitions->OpenLobby();
}

void GameRoomActions::ShowKickReason(data::KickReason reason) {
  if (reason == data::KickReason::PlayerIsAfk) {
    _uiController->EnqueuePopup<GameReadinessKickPopup>({.queue = PopupsQueueType::KickReason});
  } else if (reason == data::KickReason::PlayerIsBankrupt && _lastGame->LastRoomBet) {
    OfferChips(*_lastGame->LastRoomBet);
  }
}

template <class Game>
Task<OperationResult> GameRoomActionsOf<Game>::Play() {
  LogInfo("Play game");
  RoomSettings settings = _tableSettings->Settings();
  return Enter(settings, [this, settings] { return _server->PlayAsync(settings); });
}

template <class Game>
Task<OperationResult> GameRoomActionsOf<Game>::EnterRoom(std::string roomId) {
  LogInfo("Enter room {0}", roomId);
  return Enter(_tablesPool->GetRoomSettings(roomId), [this, roomId] { return _server->EnterRoomAsync(roomId); });
}

template <class Game>
Task<OperationResult> GameRoomActionsOf<Game>::PlayWith(std::int64_t playerId) {
  LogInfo("CreateRoomAndInvitePlayer");
  RoomSettings settings = _tableSettings->Settings();
  return Enter(settings,
               [this, settings, playerId] { return _server->CreateRoomAndInvitePlayerAsync(settings, playerId); });
}

template <class Game>
Task<OperationResult> GameRoomActionsOf<Game>::Enter(RoomSettings settings, SeatRequest request) {
  return _transitions->Run([this, settings, request] { return GoToTable(settings, request); });
}

template <class Game>
Task<OperationResult> GameRoomActionsOf<Game>::GoToTable(RoomSettings settings, SeatRequest request) {
  if (!CheckChips(settings.Bet)) {
    co_return {};  // fails without a popup, because the player has been offered chips
  }
  co_await _transitions->OpenLoader();
  OperationResult result = co_await _transitions->TakeSeat(settings, request);
  if (result.Key == ResultKeys::PlayerNotEnoughChips) {
    OfferChips(settings.Bet);
    co_return {};
  }
  co_return result;
}

template <class Game>
Task<OperationResult> GameRoomActionsOf<Game>::ExitFromCurrentAndEnterRoom(std::string roomId, RoomSettings settings) {
  LogInfo("Exit from current room and enter room {0}", roomId);
  return _transitions->Run([this, roomId, settings] { return ChangeRoom(roomId, settings); });
}

template <class Game>
Task<OperationResult> GameRoomActionsOf<Game>::ChangeRoom(std::string roomId, RoomSettings settings) {
  bool isAtTable = IsInGame();
  if (isAtTable) {
    co_await _transitions->OpenWaitingScreen(WaitingScreenTransitionType::ToGameTable);
    OperationResult result = co_await _transitions->LeaveRoomOnServer();
    if (!result.Success) {
      co_return result;
    }
  }
  _transitions->CloseTable();
  co_return co_await GoToTable(settings, [this, roomId] { return _server->EnterRoomAsync(roomId); });
}

template <class Game>
Task<OperationResult> GameRoomActionsOf<Game>::TryRestoreGameRoom() {
  return _transitions->Run([this] { return RestoreRoom(); });
}

/// During startup, fails without a popup if the room does not exist, because the player has not asked for it.
template <class Game>
Task<OperationResult> GameRoomActionsOf<Game>::RestoreRoom() {
  OperationResult result = co_await _transitions->RestoreCurrentRoom<Game>();
  bool isStartingUp = _uiController->IsScreenOpen<PreloaderScreen>();
  if (isStartingUp && result.Key == ResultKeys::RoomDoesNotExist) {
    co_return {};
  }
  co_return result;
}

template class GameRoomActionsOf<data::QuarnGame>;
template class GameRoomActionsOf<data::DominoGame>;

}  // namespace client
