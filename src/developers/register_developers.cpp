/*
 * Registers the developer views and services with a scope. The two functions are separate, so a
 * caller can add either group by itself.
 */
#include "register_developers.h"

#include "app_environment_switcher.h"
#include "debug_console.h"
#include "debug_console_service.h"
#include "debug_edit_tokens_popup.h"
#include "debug_log_line.h"
#include "debug_open_game_replay_popup.h"
#include "debug_proxy_setup_popup.h"
#include "debug_tool_button.h"
#include "game_environment_widget.h"
#include "offers_widget.h"
#include "sockets_widget.h"

namespace client {

namespace {

#ifdef DEBUG_BUILD
// Fixed at compile time by DEBUG_BUILD, and passed on when DebugConsoleService is registered.
constexpr bool IsDebugBuild = true;
#else
constexpr bool IsDebugBuild = false;
#endif

}  // namespace

void RegisterDevelopersViews(Scope& scope) {
  RegisterViews<DebugConsole, DebugEditTokensPopup, DebugLogLine, DebugOpenGameReplayPopup, DebugProxySetupPopup,
                DebugToolButton, GameEnvironmentWidget, OffersWidget, SocketsWidget>(scope);
}

void RegisterDevelopersServices(Scope& scope) {
  scope.Singleton<AppEnvironmentSwitcher>();
  // Registered as IDebugConsole too, so other code can depend on the interface without including
  // the class.
  scope.Singleton<DebugConsoleService>(IsDebugBuild).As<IDebugConsole>();
}

}  // namespace client
