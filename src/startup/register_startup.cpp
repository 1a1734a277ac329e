#include "register_startup.h"

#include "ban_screen.h"
#include "captcha_popup.h"
#include "client_outdated_dialog.h"
#include "connection_notice.h"
#include "maintenance_screen.h"
#include "preloader_screen.h"
#include "preloader_screen_auth_button.h"
#include "runtime/app_runtime_config.h"
#include "startup_error_popup.h"
#include "startup_road.h"
#include "telegram_oauth_popup.h"

namespace client {

void RegisterStartup(Scope& scope) {
  scope.Singleton<Captcha>().As<ICaptcha>();
  scope.Singleton<ConnectionNotice>().As<IConnectionNotice>();
  RegisterViews<BanScreen, CaptchaPopup, ClientOutdatedDialog, MaintenanceScreen, PreloaderScreen,
                PreloaderScreenAuthButton, StartupErrorPopup, TelegramOauthPopup>(scope);
}

void RegisterStartupRoad(Scope& scope, Game game) {
  if (game == Game::Quarn) {
    scope.Singleton<TelegramAuthProvider>().As<AuthProvider>();
  }
  scope.Singleton<PlayerSignIn>();
  scope.Singleton<StartupRoad>();
}

}  // namespace client
