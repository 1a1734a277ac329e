#include "register_settings.h"

#include "account_dialogs.h"
#include "account_settings.h"
#include "game_settings.h"
#include "main_settings.h"
#include "runtime/app_runtime_config.h"
#include "settings_dialog.h"

namespace client {

void RegisterSettings(Scope& scope, const AppRuntimeConfig& config) {
  scope.Get<Templates>()
      .Add<AccountManagementSettingsController, DominoColorChoice, LanguageTogglesController, LinksSettingsController,
           PlayerBindingsSettingsController, PlayerInputCardsSortingController, PlayerInputTableNotificationsController,
           PlayerInputTapSettingsController, PlayerInputTrumpsSorting, SettingsTabGeneral, SoundSettingsController>();
  RegisterViews<AuthProviderButton, DeleteAccountDialog, FoundAnotherAccountPopup, LogoutDialog, SettingsDialog>(scope);
  bool isDomino = config.Environment().Game == Game::Domino;
  RegisterView<SettingsTabGameplay>(scope, isDomino ? "DominoSettingsTabGameplay" : "QuarnSettingsTabGameplay");
}

void RegisterSettingsServices(Scope& scope) {
  scope.Singleton<SettingsDoor>().As<ISettingsDoor>();
  scope.Singleton<AnotherAccountQuestion>().As<IAnotherAccountQuestion>();
}

}  // namespace client
