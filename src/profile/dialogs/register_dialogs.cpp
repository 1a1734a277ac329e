/*
 * Registers the profile components and dialogs as views, and the services behind them as
 * singletons.
 */
#include "register_dialogs.h"

#include "change_name_dialog.h"
#include "player_name_service.h"
#include "private_profile_dialog.h"
#include "profile_dialogs.h"
#include "public_profile_dialog.h"

namespace client {

void RegisterProfileViews(Scope& scope) {
  scope.Get<Templates>()
      .RegisterComponents<ProfileComparisonBlock, ProfileComparisonPlayerContainer, ProfileFloatingMenu,
                          ProfileStatisticsBlock, ProfileStatisticWidget, ProfileView>();
  RegisterViews<ChangeNameDialog, PrivateProfileDialog, PublicProfileDialog>(scope);
}

void RegisterProfileServices(Scope& scope) {
  scope.Singleton<PlayerNameService>();
  // Callers get the interface. They must share one instance, because its _currentDialog is what
  // CloseProfile closes and OpenProfile replaces.
  scope.Singleton<ProfileDialogs>().As<IProfileDialogs>();
}

}  // namespace client
