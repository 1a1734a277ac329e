#include "game_screen.h"

#include "bank_screen.h"
#include "checking_state_screen.h"
#include "game/table/game_table.h"
#include "game_gift_popup.h"
#include "game_over_screen.h"
#include "game_screen_header.h"
#include "net/hubs/game_socket_service.h"
#include "net/hubs/social_socket_actions.h"
#include "players/collections/collections_service.h"
#include "room/base_game_actions.h"
#include "room/delayable_action_queue.h"
#include "room/game_room_actions.h"
#include "room/game_room_update_processor.h"
#include "runtime/component_lifecycle_service.h"
#include "runtime/iplayer_storage_service.h"
#include "services/configs/configs_keeper.h"
#include "services/player/player_profile_service.h"
#include "services/sounds/sound_type.h"
#include "services/sounds/sounds_and_vibrations.h"
#include "ui/framework/screens_controller.h"
#include "util/table_colors_helper.h"
#include "waiting_players_screen.h"

namespace client {

namespace {

bool IsPlaying(const data::QuarnRoomPlayerGameData& player) { return !player.IsGameFinished(); }

bool IsPlaying(const data::DominoRoomPlayerGameData& player) {
  return !player.IsGameFinished() && player.State != data::DominoRoomPlayerGameplayState::None;
}

}  // namespace

template <class Game>
void GameScreen<Game>::OnCreate() {
  _presentedRoom->Updated.Add(this, &GameScreen::OnPresentedRoomDataUpdated);
  _lifecycle->AppFocus.Add(this, &GameScreen::UpdateApplicationFocus);
  _gameSocket->SocketConnected.Add(this, &GameScreen::UpdateApplicationFocus);
  _gameSocket->SocketReconnected.Add(this, &GameScreen::UpdateApplicationFocus);
  _gameActions->PlayerReactionShown.Add(this, &GameScreen::OnReaction);
  _gameActions->GiftShown.Add(this, [this](const data::GameGift& gift) {
    _uiController->EnqueuePopup<GameGiftPopup>(gift, {.queue = PopupsQueueType::GameGift});
  });
  _social->OpponentBreakthroughReceived.Add(this, [this](const data::OpponentBreakthroughMessage& message) {
    if (PlayerFrameComponent* frame = FindPlayerFrame(message.PlayerId)) {
      frame->UpdateLeague(message.NewLeague);
    }
  });
  _selfPlayerFrame->RevenueShown().Add(this, &GameScreen::ShowHiddenIncome);
  _profile->ProfileUpdated.Add(this, &GameScreen::ShowOtherIncome);
  _processor->SpecificRoomStateActionsHandlers.Add(this);
}

template <class Game>
void GameScreen<Game>::OnPush() {
  OpenHeader().Add(this, [this] { Start(Exit()); });
  OnPresentedRoomDataUpdated();
}

template <class Game>
Event<>& GameScreen<Game>::OpenHeader() {
  return _uiController->PushScreen<LobbyGameScreenHeader<Game>>()->ExitButtonClicked();
}

template <class Game>
void GameScreen<Game>::CloseHeader() {
  _uiController->PopScreen<LobbyGameScreenHeader<Game>>();
}

template <class Game>
void GameScreen<Game>::OpenWaitingScreen() {
  OpenStateScreen<WaitingPlayersScreen>();
}

template <class Game>
std::string GameScreen<Game>::GetTablePresetId(const data::RoomUpdateData& update) const {
  return GetTableColorGroup(_configsKeeper->LobbyConfig(), update.Bet);
}

template <class Game>
Task<> GameScreen<Game>::Exit() {
  co_await _roomActions->ExitRoom();
}

template <class Game>
bool GameScreen<Game>::IsConnectionLost() const {
  return _roomActions->IsInGame() && !_gameSocket->IsConnected();
}

template <class Game>
void GameScreen<Game>::Setup() {
  OnPresentedRoomDataUpdated();
  UpdateApplicationFocus();
}

/// Returns false during a game if the player has turned off notifications at the table.
template <class Game>
bool GameScreen<Game>::IsSocialNotificationAllowed() const {
  return _stateScreen || !_playerStorage->PlayerSave().TableNotificationsDisabled;
}

/// True if the local player is not playing. Checks the latest server update, because the animated table lags behind it.
/// Without a connection, checks the update that the table is showing.
template <class Game>
bool GameScreen<Game>::CanAcceptTableInvite() const {
  const RoomUpdate<Game>& latestUpdate = _room->SpecificRoomUpdateData();
  const RoomUpdate<Game>& update = latestUpdate ? latestUpdate : _presentedRoom->RoomUpdateData();
  const auto* player = update ? update->GetPlayerGameDataById(_room->SelfPlayerId()) : nullptr;
  return !player || !IsPlaying(*player);
}

template <class Game>
PlayerFrameComponent* GameScreen<Game>::FindPlayerFrame(std::int64_t playerId) const {
  if (_selfPlayerFrame->PlayerId() == playerId) {
    return &*_selfPlayerFrame;
  }
  auto* table = _uiController->GetScreen<GameTable>();
  return table ? table->FindPlayerFrame(playerId) : nullptr;
}

template <class Game>
std::optional<Point> GameScreen<Game>::GetPlayerPosition(std::int64_t playerId) const {
  const PlayerFrameComponent* frame = FindPlayerFrame(playerId);
  if (!frame) {
    return {};
  }
  const Node& node = frame->GetNode();
  return node.ToStage()(node.Area().Centre());
}

/// Shows a player's emoji or phrase. Ignores players who have left, and items that are no longer in the catalogue.
template <class Game>
void GameScreen<Game>::OnReaction(std::int64_t playerId, data::CollectionItemType type, const std::string& itemId) {
  const CollectionsData& collections = _collections->Collections();
  PlayerFrameComponent* frame = FindPlayerFrame(playerId);
  if (!frame) {
    return;
  }
  if (type == data::CollectionItemType::Smile) {
    if (collections.Smiles.TryGet(itemId)) {
      frame->ShowSmile(itemId);
    }
  } else if (type == data::CollectionItemType::Phrase) {
    if (auto phrase = collections.Phrases.TryGet(itemId)) {
      frame->ShowPhrase(phrase->PhraseKey);
    }
  }
}

template <class Game>
void GameScreen<Game>::OnPresentedRoomDataUpdated() {
  const RoomUpdate<Game>& update = _presentedRoom->RoomUpdateData();
  _selfPlayerFrame->SetPlayer(update ? update->GetPlayerRoomDataById(_room->SelfPlayerId()) : nullptr);
  if (!update) {
    return;
  }
  UpdateRoomState(*update);
  if (auto* table = _uiController->GetScreen<GameTable>()) {
    table->UpdateTableColor(GetTablePresetId(*update));
  }
}

/// Opens the screen for the new state of the room. Does nothing while the game is over, so that the results stay open.
/// Ignores unknown states, which newer servers may send.
template <class Game>
void GameScreen<Game>::UpdateRoomState(const data::RoomUpdateData& update) {
  if (update.IsGameOver()) {
    // The results replace the current screen, so the next state always has to open its own screen.
    _lastRoomState = RoomState::None;
    return;
  }
  RoomState state = GetRoomState(update);
  if (state == RoomState::None || state == _lastRoomState) {
    return;
  }
  _lastRoomState = state;
  ShowHiddenIncome();  // in case the results were missed
  if (state == RoomState::Waiting) {
    OpenWaitingScreen();
  } else if (state == RoomState::Checking) {
    OpenStateScreen<CheckingStateScreen>();
    _sounds->Play(SoundType::OnCheckingScreen);
  } else {
    CloseStateScreen();
    HideIncomeUntilResults();
  }
}

template <class Game>
GameScreen<Game>::RoomState GameScreen<Game>::GetRoomState(const data::RoomUpdateData& update) {
  if (update.IsWaitingForPlayers()) {
    return RoomState::Waiting;
  }
  if (update.IsCheckingPlayers()) {
    return RoomState::Checking;
  }
  return update.IsInGame() ? RoomState::Gameplay : RoomState::None;
}

/// Stops the displayed balance from growing until ShowHiddenIncome is called, so that it doesn't reveal the result.
template <class Game>
void GameScreen<Game>::HideIncomeUntilResults() {
  constexpr std::int64_t AnyAmount = std::int64_t{1} << 60;
  _hiddenIncome.emplace(*_flyingCoins, data::ResourceData{data::Currency::Chips, AnyAmount});
}

/// Shows income from elsewhere even during a game, for example from the player's last table, where the others have just
/// finished. The service pays out a game shortly before it reports the end, so this waits until it is clear that the
/// game continues.
template <class Game>
Task<> GameScreen<Game>::ShowOtherIncome() {
  constexpr double MaxReportDelaySeconds = 2;
  co_await Delay(MaxReportDelaySeconds);
  const RoomUpdate<Game>& latestUpdate = _room->SpecificRoomUpdateData();
  bool isGameRunning = latestUpdate && latestUpdate->IsInGame() && !latestUpdate->IsGameOver();
  if (_hiddenIncome && isGameRunning) {
    ShowHiddenIncome();
    HideIncomeUntilResults();
  }
}

template <class Game>
void GameScreen<Game>::ShowHiddenIncome() {
  if (_hiddenIncome) {
    _hiddenIncome->Land();
    _hiddenIncome.reset();
  }
}

/// Closes the current state screen. The screen no longer counts as open while it fades out.
template <class Game>
void GameScreen<Game>::CloseStateScreen() {
  WeakRef<ScreenBase> openScreen = std::exchange(_stateScreen, {});
  if (openScreen) {
    openScreen->Close();
  }
}

template <class Game>
void GameScreen<Game>::OnGameplayEntered(const RoomUpdate<Game>& update) {
  if (_room->GameSettings()) {
    auto* screen = _uiController->PushScreen<BankScreen>({.parent = &*_stateScreensParent});
    screen->SetData(update->Bet, _room->GameSettings()->Seats);
  }
}

template <class Game>
void GameScreen<Game>::HideReactions() {
  if (_footer) {
    _footer->HideReactions();
  }
}

template <class Game>
void GameScreen<Game>::CloseDialogsAndReactions() {
  HideReactions();
  _screens->CloseDialogs(/*shouldBlockTaps=*/true);
}

/// Closes the list of reactions if it is open. Otherwise, lets the header handle the event.
template <class Game>
HandleBackButtonResult GameScreen<Game>::HandleBackButton() {
  if (_footer && _footer->AreReactionsOpen()) {
    HideReactions();
    return HandleBackButtonResult::Block;
  }
  return HandleBackButtonResult::PassThrough;
}

template <class Game>
void GameScreen<Game>::OnGameResults(const RoomUpdate<Game>& update) {
  CloseDialogsAndReactions();
  ShowHiddenIncome();
  if (update->GameOver) {
    auto* screen = OpenStateScreen<GameOverScreen_LobbyRoom>();
    screen->SetGameOverRoomState(*update);
    HoldQueueUntilClosed(screen);
  }
}

template <class Game>
void GameScreen<Game>::HoldQueueUntilClosed(WeakRef<ScreenBase> resultsScreen) {
  _queue->SetContinuationCondition([resultsScreen] { return !resultsScreen || resultsScreen->IsClosing(); });
}

/// Tells the server whether the application is in focus. Also called after each connection, because changes are not
/// sent without one.
template <class Game>
void GameScreen<Game>::UpdateApplicationFocus() {
  Start(_gameActions->SetApplicationFocus(_lifecycle->IsApplicationFocused(), Lifetime()));
}

/// Stops listening to game events first, because clearing the queue executes the remaining steps of the game.
template <class Game>
void GameScreen<Game>::OnRemove() {
  _processor->SpecificRoomStateActionsHandlers.Remove(this);
  _queue->Clear(/*finishActions=*/true);
  ShowHiddenIncome();
  CloseHeader();
  CloseStateScreen();
  BaseGameScreen::OnRemove();
}

template class GameScreen<data::QuarnGame>;
template class GameScreen<data::DominoGame>;

}  // namespace client
