/*
 * Registers the startup's services and views in separate steps, because they belong to different
 * scopes. The service step also picks the sign-in providers by game: the type that VisitGame
 * passes selects a RegisterTelegram overload.
 */
#include "register_startup.h"

#include "account_restored_dialog.h"
#include "ban_screen.h"
#include "captcha_popup.h"
#include "client_outdated_dialog.h"
#include "connection_notice.h"
#include "maintenance_screen.h"
#include "preloader_screen.h"
#include "preloader_screen_auth_button.h"
#include "runtime/visit_game.h"
#include "startup_error_popup.h"
#include "startup_flow.h"
#include "telegram_oauth_popup.h"

namespace client {

namespace {

void RegisterTelegram(Scope& scope, data::QuarnGame) { scope.Singleton<TelegramAuthProvider>().As<AuthProvider>(); }
// Empty but needed: the generic lambda in RegisterStartupServices() must compile for this game
// too. A further game type needs its own overload.
void RegisterTelegram(Scope&, data::DominoGame) {}

}  // namespace

void RegisterStartupCore(Scope& scope) {
  scope.Singleton<Captcha>().As<ICaptcha>();
  scope.Singleton<ConnectionNotice>().As<IConnectionNotice>();
}

void RegisterStartupViews(Scope& scope) {
  RegisterViews<AccountRestoredDialog, BanScreen, CaptchaPopup, ClientOutdatedDialog, MaintenanceScreen,
                PreloaderScreen, PreloaderScreenAuthButton, StartupErrorPopup, TelegramOauthPopup>(scope);
}

void RegisterStartupServices(Scope& scope) {
  VisitGame(scope, [&](auto game) { RegisterTelegram(scope, game); });
  scope.Singleton<PlayerSignIn>();
  scope.Singleton<StartupFlow>();
}

}  // namespace client
