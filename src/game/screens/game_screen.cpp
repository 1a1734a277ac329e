#include "game_screen.h"

#include "game/room/base_game_actions.h"
#include "game/room/delayable_action_queue.h"
#include "game/room/game_room_actions.h"
#include "game/room/game_room_update_processor.h"
#include "game/table/game_table.h"
#include "game_over_screen.h"
#include "net/hubs/game_socket_service.h"
#include "runtime/component_lifecycle_service.h"
#include "services/configs/configs_keeper.h"
#include "ui/framework/configurable_dialog.h"
#include "util/table_colors_helper.h"

namespace client {

template <class Game>
void GameScreen<Game>::OnCreate() {
  _exit->Clicked.Add(this, &GameScreen::Exit);
  _ready->Clicked.Add(this, &GameScreen::Ready);
  _presentedRoom->Updated.Add(this, &GameScreen::OnPresentedRoomDataUpdated);
  _lifecycle->AppFocus.Add(this, &GameScreen::UpdateApplicationFocus);
  _gameSocket->SocketConnected.Add(this, &GameScreen::UpdateApplicationFocus);
  _gameSocket->SocketReconnected.Add(this, &GameScreen::UpdateApplicationFocus);
  _processor->SpecificRoomStateActionsHandlers.Add(this);
  OnPresentedRoomDataUpdated();
}

template <class Game>
void GameScreen<Game>::Setup() {
  OnPresentedRoomDataUpdated();
  UpdateApplicationFocus();
}

template <class Game>
void GameScreen<Game>::OnPresentedRoomDataUpdated() {
  const RoomUpdate<Game>& update = _presentedRoom->RoomUpdateData();
  const data::RoomUpdatePlayerData* player = update ? update->GetPlayerRoomDataById(_room->SelfPlayerId()) : nullptr;
  _waiting->SetActive(update && update->IsWaitingForPlayers());
  _ready->SetActive(player && update->IsCheckingPlayers() && !player->IsReady());
  auto* table = update ? _uiController->GetScreen<GameTable>() : nullptr;
  if (table) {
    table->UpdateTableColor(GetTableColorGroup(_configsKeeper->LobbyConfig(), update->Bet));
  }
}

template <class Game>
Task<> GameScreen<Game>::Ready() {
  _ready->SetInteractable(false);
  co_await _gameActions->Ready();
  _ready->SetInteractable(true);
}

template <class Game>
void GameScreen<Game>::OnGameResults(const RoomUpdate<Game>& update) {
  auto* screen = update->GameOver ? _uiController->PushScreen<GameOverScreen_LobbyRoom>() : nullptr;
  if (screen) {
    screen->SetGameOverRoomState(*update->GameOver);
    _queue->SetContinuationCondition([screen = Ref<GameOverScreen_LobbyRoom>(screen)] { return !screen; });
  }
}

template <class Game>
void GameScreen<Game>::UpdateApplicationFocus() {
  Start(_gameActions->SetApplicationFocus(_lifecycle->IsApplicationFocused(), Lifetime()));
}

/// Who still plays has to give up first.
template <class Game>
void GameScreen<Game>::Exit() {
  const RoomUpdate<Game>& update = _room->SpecificRoomUpdateData();
  std::optional<std::int64_t> id = _room->SelfPlayerId();
  bool isPlaying = update && id && update->IsInGame() && !update->IsGameOver() && !update->IsGameFinishedForPlayer(*id);
  if (!isPlaying) {
    Start(_roomActions->ExitRoom());
    return;
  }
  ConfigurableDialog::Show(*_uiController, {.HeaderTextKey = "ui.game_table.button.surrender",
                                            .BodyTextKey = "ui.game_table.text.surrender",
                                            .Buttons = {{.TextKey = "ui.modal.button.yes",
                                                         .Color = ColoredButtonColor::Red,
                                                         .OnClickAction = [this] { Start(_gameActions->Surrender()); }},
                                                        {.TextKey = "ui.modal.button.no"}}});
}

template <class Game>
HandleBackButtonResult GameScreen<Game>::HandleBackButton() {
  Exit();
  return HandleBackButtonResult::Block;
}

template <class Game>
void GameScreen<Game>::OnRemove() {
  _queue->Clear(true);
  _uiController->PopScreen<GameOverScreen_LobbyRoom>();
  BaseGameScreen::OnRemove();
}

template class GameScreen<data::QuarnGame>;
template class GameScreen<data::DominoGame>;

}  // namespace client
