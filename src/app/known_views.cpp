#include "runtime/known_views.h"

#include "game/screens/game_readiness_kick_popup.h"
#include "game/table/game_table.h"
#include "lobby/lobby_screen.h"
#include "lobby/settings/logout_dialog.h"
#include "profile/dialogs/public_profile_dialog.h"
#include "startup/maintenance_screen.h"
#include "startup/preloader_screen.h"
#include "startup/startup_error_popup.h"
#include "ui/framework/waiting_screen.h"

namespace client {

/// Lets the compiler check that all classes named in known_views.h exist and are views.
template <class... Views>
constexpr bool AreAllComponents(std::tuple<Views*...>) {
  return (std::is_base_of_v<Component, Views> && ...);
}

static_assert(AreAllComponents(KnownViews()));

}  // namespace client
