/*
 * Ties the list of tables, the tabs, the music and the server's lobby messages together. The
 * constructor subscribes to changes in the table pool and the list, then calls the same handlers
 * once itself, so that the first state shows without an event. Activation starts the music and the
 * message handling and leads to LobbyOpened; deactivation ends both and raises LobbyClosed.
 */
#include "lobby_screen.h"

#include "competitions/leagues/league_tab.h"
#include "competitions/leagues/league_widget.h"
#include "competitions/tournaments_tab.h"
#include "data/configs.h"
#include "matchmaking/table_widget.h"
#include "new_bet_available_popup.h"
#include "players/collections/recent_collections_queue.h"
#include "room/room_transitions.h"
#include "room/tournament_series_actions.h"
#include "runtime/component_lifecycle_service.h"
#include "runtime/gameplay_events.h"
#include "runtime/iapplication_services.h"
#include "services/configs/technical_works_watcher.h"
#include "services/sounds/sound_type.h"
#include "services/sounds/sounds_and_vibrations.h"
#include "social/friends/social_service.h"
#include "ui/framework/another_client_connected_popup.h"
#include "ui/framework/configurable_dialog.h"
#include "util/diagnostic_stop_watch.h"

namespace client {

LobbyScreen::LobbyScreen() {
  _tablesPool->SizeChanged.Add(this, &LobbyScreen::ShowTables);
  _tablesPool->LoadingChanged.Add(this, &LobbyScreen::ShowLoading);
  // Returns to the start at once, while the button below scrolls there over one second.
  _tablesPool->SubscriptionChanged.Add(this, [this] { _tables->JumpTo(0, BelowHeader); });
  _tables->Scrolled.Add(this, &LobbyScreen::UpdateScrollToTopButton);
  _scrollToTopButton->Clicked.Add(this, [this] {
    constexpr float Seconds = 1;
    _tables->ScrollTo(0, Seconds, BelowHeader);
  });
  _leagueWidget->Clicked.Add(this, [this] { OpenLobbyTab<LeagueTab>(/*notify=*/true); });
  _lifecycle->AppFocus.Add(this, [this](bool isFocused) {
    // Once another client has connected, regaining focus no longer loads the counters.
    if (isFocused && _isLobbyProcessable) {
      _socialService->LoadUnreadCounters();
    }
  });
  // In the chats, the player may have sent emojis, which changes the recent ones.
  _tabs->TabsWindowClosed.Add(this, [this] { Start(_recentCollections->SyncUnsavedRecentCollectionsSettings()); });
  if (_series) {
    _roomTransitions->ReturnedFromTournament.Add(this, [this] { OpenLobbyTab<TournamentsTab>(/*notify=*/false); });
  }
  ShowTables();
  UpdateScrollToTopButton();
  ShowLoading();
  DiagnosticStopWatch::Stop("init");
}

void LobbyScreen::UpdateScrollToTopButton() {
  constexpr float MinScrollDistance = 1000;
  // At a distance of exactly 1000 the button is still hidden.
  _scrollToTopButton->SetActive(_tables->DistanceToStart() > MinScrollDistance);
}

// The list receives indices, not tables: a pool of 3 gives 0, 1 and 2, and an empty pool gives an
// empty list.
void LobbyScreen::ShowTables() { _tables->Show<TableWidget>(std::views::iota(std::size_t{0}, _tablesPool->Size())); }

void LobbyScreen::OnActivate() {
  ScreenBase::OnActivate();
  _sounds->PlayMusic(SoundType::LobbyMusic);
  _lobbySocketActions->LobbyActionsHandlers.Add(this);
  Start(NotifyLobbyOpened());
}

Task<> LobbyScreen::NotifyLobbyOpened() {
  // By now the music plays and lobby messages are handled; only LobbyOpened waits for the
  // maintenance to end.
  if (_technicalWorksWatcher->TechnicalWorks()) {
    _uiController->PushScreen<MaintenanceScreen>();
    co_await _technicalWorksWatcher->Completion();
  }
  _events->LobbyOpened.Raise();
}

void LobbyScreen::OnDeactivate() {
  _sounds->StopMusic();
  _lobbySocketActions->LobbyActionsHandlers.Remove(this);
  _events->LobbyClosed.Raise();
  Start(_recentCollections->SyncUnsavedRecentCollectionsSettings());
  ScreenBase::OnDeactivate();
}

// Both paths return Block, so the back button alone never quits; only the dialog's "yes" button
// does.
HandleBackButtonResult LobbyScreen::HandleBackButton() {
  if (_tabs->IsAnyTabOpen()) {
    _tabs->HandleBackButton();
    return HandleBackButtonResult::Block;
  }
  ConfigurableDialog::Show(*_uiController, {.HeaderTextKey = "ui.modal.title.exit_dialog",
                                            .BodyTextKey = "ui.modal.text.exit_dialog",
                                            .Buttons = {{.TextKey = "ui.modal.button.yes",
                                                         .Color = ColoredButtonColor::Red,
                                                         .OnClickAction = [this] { _applicationServices->Quit(); }},
                                                        {.TextKey = "ui.modal.button.no"}}});
  return HandleBackButtonResult::Block;
}

/// Announces a new bet, and selects it for the next game. Ignores other new bets until the player has seen this one.
void LobbyScreen::OnNewBetAvailable(const data::NewBetAvailableMessage& message) {
  // Returning here also skips the selection below. If bets 100 and 200 arrive in quick succession,
  // 100 is announced and 200 is neither announced nor selected.
  if (_uiController->GetActiveOrEnqueuedPopup<NewBetAvailablePopup>()) {
    return;
  }
  _uiController->EnqueuePopup<NewBetAvailablePopup>(message, {.cancellation = Lifetime()});
  const data::LobbyConfig* config = _tableSettings->Config();
  auto isNewBet = [&message](const data::BetConfig& bet) { return bet.Bet == message.AvailableBet; };
  // The popup appears in either case, but the bet is selected only if the loaded config lists it.
  // With bets 100 and 500, a message for 1000 leaves the current selection alone.
  if (config && std::ranges::any_of(config->Bets, isNewBet)) {
    _tableSettings->SetBet(static_cast<int>(message.AvailableBet));
  }
}

void LobbyScreen::OnAnotherClientConnected() {
  // Nothing in this class sets the flag back to true.
  _isLobbyProcessable = false;
  _uiController->EnqueuePopup<AnotherClientConnectedPopup>({.queue = PopupsQueueType::AnotherClientConnected});
}

}  // namespace client
