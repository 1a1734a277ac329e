#include "register_settings.h"

#include "account_dialogs.h"
#include "account_settings.h"
#include "game_settings.h"
#include "main_settings.h"
#include "runtime/with_game.h"
#include "settings_dialog.h"

namespace client {

void RegisterSettingsViews(Scope& scope) {
  scope.Get<Templates>()
      .Add<AccountManagementSettingsController, DominoColorChoice, LanguageTogglesController, LinksSettingsController,
           PlayerBindingsSettingsController, PlayerInputCardsSortingController, PlayerInputTableNotificationsController,
           PlayerInputTapSettingsController, PlayerInputTrumpsSorting, SettingsTabGeneral, SoundSettingsController>();
  RegisterViews<AuthProviderButton, DeleteAccountDialog, FoundAnotherAccountPopup, LogoutDialog, SettingsDialog>(scope);
  WithGame(scope, [&]<class Game>(Game) {
    RegisterView<SettingsTabGameplay>(scope, std::string(Game::Name) + "SettingsTabGameplay");
  });
}

void RegisterSettingsServices(Scope& scope) {
  scope.Singleton<SettingsDoor>().As<ISettingsDoor>();
  scope.Singleton<AnotherAccountQuestion>().As<IAnotherAccountQuestion>();
}

}  // namespace client
