#pragma once

#include <tuple>

#include "client.h"

namespace client {

/// Views that other folders may open, find or close by name, without including their headers. No other view may be used
/// this way. If a class in this list does not exist, app/known_views.cpp does not compile.
using KnownViews =
    std::tuple<class GameReadinessKickPopup*, class GameTable*, class LobbyScreen*, class LogoutDialog*,
               class MaintenanceScreen*, class PreloaderScreen*, class ProfileDialogBase*, class PublicProfileDialog*,
               class ScreenBase*, class StartupErrorPopup*, class WaitingScreen*>;

}  // namespace client
