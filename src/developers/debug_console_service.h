#pragma once

#include "client.h"
#include "debug_log.h"
#include "engine/core/scope.h"
#include "runtime/idebug_console.h"

namespace device {
class Preferences;
}  // namespace device

namespace client {

class DebugConsole;
class IUIController;
class PlayerProfileService;
class ScreensController;

/// Shows the debug console in debug builds, to players for whom the server enables it, and on devices where the hidden
/// gesture has been used.
class DebugConsoleService : public Service, public IDebugConsole {
 public:
  /// A debug build always has the console, with all tools.
  explicit DebugConsoleService(bool isDebugBuild) : _isDebugBuild(isDebugBuild) {}

  void OnStart() override;

  bool IsEnabledForDevice() const;
  void EnableDebugConsole(bool isEnabled);
  void CheatButtonClicked() override;

  /// Returns true if the tools that change an account or a server are available. The hidden gesture doesn't enable
  /// them.
  bool HasAllTools() const;

  /// Closes the console to show the screen behind it. A button at the edge of the screen reopens it.
  void HideWindow();

  const DebugLog& Log() const { return _log; }

 private:
  static constexpr int GestureClicks = 20;
  static constexpr double GestureSeconds = 5;

  void OnPlayerChanged();

  Scope& _scope = Scope::Current();
  Inject<device::Preferences> _preferences;
  Inject<PlayerProfileService> _profile;
  Inject<ScreensController> _screens;
  Inject<IUIController> _uiController;
  const bool _isDebugBuild;
  DebugLog _log;
  WeakRef<DebugConsole> _console;
  int _clicks = 0;
  double _firstClickTime = 0;
};

}  // namespace client
