#include "register_lobby.h"

#include "chips_widget.h"
#include "lobby_header.h"
#include "lobby_offers_and_mails_manager.h"
#include "lobby_screen.h"
#include "lobby_tabs_panel.h"
#include "new_bet_available_popup.h"
#include "runtime/app_runtime_config.h"
#include "table/option_views.h"
#include "table/table_dialogs.h"
#include "table/table_settings_panel.h"
#include "table/table_widget.h"
#include "table/tables_pool.h"

namespace client {

namespace {

template <class Game>
void RegisterGame(Scope& scope) {
  scope.Singleton<TableSettingsOf<Game>>().template As<TableSettings>();
  scope.Singleton<TablesPoolOf<Game>>().template As<TablesPool>();
}

}  // namespace

void RegisterLobby(Scope& scope) {
  scope.Get<Templates>()
      .Add<ChipsWidget, LobbyHeader, LobbyOffersAndMailsManager, LobbyTabsPanel, OptionCells, OptionDropdowns,
           OptionRows, OptionSummary, TableSeat, TableSettingsPanel>();
  RegisterViews<GameModeHelpDialog, NewBetAvailablePopup, OptionCell, OptionRow, TableSettingsDialog, TableWidget>(
      scope);
  RegisterView<LobbyScreen>(scope).As<ILobby>();
}

void RegisterLobbyServices(Scope& scope, const AppRuntimeConfig& config) {
  if (config.Environment().Game == Game::Domino) {
    RegisterGame<data::DominoGame>(scope);
  } else {
    RegisterGame<data::QuarnGame>(scope);
  }
}

}  // namespace client
