#pragma once

#include <tuple>

#include "client.h"

namespace client {

/// Views that may be opened, found or closed from folders that must not include their headers and only know their
/// names. No other view may be used this way. app/known_views.cpp fails to compile if one of these classes does not
/// exist.
using KnownViews =
    std::tuple<class GameReadinessKickPopup*, class GameTable*, class LobbyScreen*, class LogoutDialog*,
               class MaintenanceScreen*, class PreloaderScreen*, class ProfileDialogBase*, class PublicProfileDialog*,
               class ScreenBase*, class StartupErrorPopup*, class WaitingScreen*>;

}  // namespace client
