#include "register_startup.h"

#include "ban_screen.h"
#include "connection_notice.h"
#include "maintenance_screen.h"
#include "preloader_screen.h"
#include "startup_error_popup.h"
#include "startup_road.h"

namespace client {

void RegisterStartup(Scope& scope) {
  scope.Singleton<ConnectionNotice>().As<IConnectionNotice>();
  RegisterView<BanScreen>(scope, "Screens/BanScreen");
  RegisterView<MaintenanceScreen>(scope, "Screens/MaintenanceScreen");
  RegisterView<PreloaderScreen>(scope, "Screens/PreloaderScreen");
  RegisterView<StartupErrorPopup>(scope, "Popups/StartupErrorPopup");
}

void RegisterStartupRoad(Scope& scope) { scope.Singleton<StartupRoad>(); }

}  // namespace client
