#pragma once

#include <tuple>

#include "client.h"

namespace client {

/// Views that are opened, found or closed from folders above their own, where only these names of them are known. No
/// other class is named by a folder above its own. app/known_views.cpp compiles only if all of them are there.
using KnownViews =
    std::tuple<class GameReadinessKickPopup*, class GameTable*, class LobbyScreen*, class LogoutDialog*,
               class MaintenanceScreen*, class PreloaderScreen*, class ProfileDialogBase*, class PublicProfileDialog*,
               class ScreenBase*, class StartupErrorPopup*, class WaitingScreen*>;

}  // namespace client
