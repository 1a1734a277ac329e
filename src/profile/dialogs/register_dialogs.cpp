#include "register_dialogs.h"

#include "change_name_dialog.h"
#include "player_names.h"
#include "private_profile_dialog.h"
#include "profile_dialogs.h"
#include "public_profile_dialog.h"

namespace client {

void RegisterProfileViews(Scope& scope) {
  scope.Get<Templates>()
      .Add<ProfileComparisonBlock, ProfileComparisonPlayerContainer, ProfileFloatingMenu, ProfileStatisticsBlock,
           ProfileStatisticWidget, ProfileView>();
  RegisterViews<ChangeNameDialog, PrivateProfileDialog, PublicProfileDialog>(scope);
}

void RegisterProfileServices(Scope& scope) {
  scope.Singleton<PlayerNames>();
  scope.Singleton<ProfileDialogs>().As<IProfileDialogs>();
}

}  // namespace client
