/*
 * Makes the settings views and services known to a scope. Components and views are registered by
 * type, while the gameplay page is registered by a name that depends on the game. The services are
 * bound to interfaces, so a caller can open the settings through ISettingsNavigator without
 * depending on the dialog. SettingsNavigator itself pushes SettingsDialog, so it relies on the
 * views registered here.
 */
#include "register_settings.h"

#include "account_settings.h"
#include "account_switch_prompt.h"
#include "auth_provider_button.h"
#include "delete_account_dialog.h"
#include "domino_color_choice.h"
#include "found_another_account_popup.h"
#include "language_toggles_controller.h"
#include "links_settings_controller.h"
#include "logout_dialog.h"
#include "player_input_cards_sorting_controller.h"
#include "player_input_table_notifications_controller.h"
#include "player_input_tap_settings_controller.h"
#include "player_input_trumps_sorting.h"
#include "runtime/visit_game.h"
#include "settings_dialog.h"
#include "settings_tab_gameplay.h"
#include "settings_tab_general.h"
#include "sound_settings_controller.h"

namespace client {

void RegisterSettingsViews(Scope& scope) {
  scope.Get<Templates>()
      .RegisterComponents<AccountManagementSettingsController, DominoColorChoice, LanguageTogglesController,
                          LinksSettingsController, PlayerBindingsSettingsController, PlayerInputCardsSortingController,
                          PlayerInputTableNotificationsController, PlayerInputTapSettingsController,
                          PlayerInputTrumpsSorting, SettingsTabGeneral, SoundSettingsController>();
  RegisterViews<AuthProviderButton, DeleteAccountDialog, FoundAnotherAccountPopup, LogoutDialog, SettingsDialog>(scope);
  // The class is the same for each visited game and only the name differs: a Game::Name of "Chess"
  // would give "ChessSettingsTabGameplay".
  VisitGame(scope, [&]<class Game>(Game) {
    RegisterView<SettingsTabGameplay>(scope, std::string(Game::Name) + "SettingsTabGameplay");
  });
}

void RegisterSettingsServices(Scope& scope) {
  scope.Singleton<SettingsNavigator>().As<ISettingsNavigator>();
  scope.Singleton<AccountSwitchPrompt>().As<IAccountSwitchPrompt>();
}

}  // namespace client
