/*
 * Makes the lobby's classes known to the scopes: components, views and services. Both public
 * functions first call their counterpart for the settings with the same scope. Services are bound
 * to interfaces with As, so that other code can ask for ILobbyTabs or ITutorialReward without
 * depending on the class behind it.
 */
#include "register_lobby.h"

#include "chips_widget.h"
#include "lobby_header.h"
#include "lobby_login_button.h"
#include "lobby_offers_and_mails_manager.h"
#include "lobby_screen.h"
#include "lobby_scroll_component.h"
#include "lobby_tabs.h"
#include "matchmaking/game_mode_help_dialog.h"
#include "matchmaking/play_panel.h"
#include "matchmaking/rules_link.h"
#include "matchmaking/table_setting_cells.h"
#include "matchmaking/table_setting_dropdowns.h"
#include "matchmaking/table_setting_rows.h"
#include "matchmaking/table_setting_summary.h"
#include "matchmaking/table_settings_dialog.h"
#include "matchmaking/table_widget.h"
#include "matchmaking/table_widget_seat.h"
#include "matchmaking/tables_pool.h"
#include "new_bet_available_popup.h"
#include "runtime/visit_game.h"
#include "settings/register_settings.h"
#include "tutorial/lobby_tutorial_component.h"
#include "tutorial/tutorial_enter_popup.h"
#include "tutorial/tutorial_enter_suggest_popup.h"
#include "tutorial/tutorial_reward_popup.h"

namespace client {

namespace {

// Registers the table settings and the tables pool of one game, each also under its base class
// that doesn't depend on the game. The second parameter has no name because only its type matters:
// it lets the compiler deduce Game from the argument.
template <class Game>
void RegisterGame(Scope& scope, Game) {
  scope.Singleton<TableSettingsOf<Game>>().template As<TableSettings>();
  scope.Singleton<TablesPoolOf<Game>>().template As<TablesPool>();
}

}  // namespace

void RegisterLobbyViews(Scope& scope) {
  RegisterSettingsViews(scope);
  // Components are placed inside templates as elements, as LobbyTabsPanel is by its own tag. Views
  // go through RegisterViews instead, so a new class has to be added to the matching list.
  scope.Get<Templates>()
      .RegisterComponents<BetSlider, ChipsWidget, LobbyHeader, LobbyLoginButton, LobbyOffersAndMailsManager,
                          LobbyScrollComponent, LobbyTabsPanel, LobbyTutorialComponent, RulesLink, TableWidgetSeat,
                          TableSettingCells, TableSettingDropdowns, TableSettingRows, TableSettingSummary, PlayPanel>();
  RegisterViews<GameModeHelpDialog, LobbyScreen, NewBetAvailablePopup, TableSettingCell, TableSettingRow,
                TableSettingsDialog, TableWidget, TutorialEnterPopup, TutorialEnterSuggestPopup, TutorialRewardPopup>(
      scope);
}

void RegisterLobbyServices(Scope& scope) {
  RegisterSettingsServices(scope);
  scope.Singleton<TutorialReward>().As<ITutorialReward>();
  scope.Singleton<LobbyTabs>().As<ILobbyTabs>();
  // The type of the value passed to the generic lambda selects the RegisterGame instantiation, and
  // with it the classes behind TableSettings and TablesPool.
  VisitGame(scope, [&](auto game) { RegisterGame(scope, game); });
}

}  // namespace client
