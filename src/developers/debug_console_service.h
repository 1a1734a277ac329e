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

/// Decides whether there is a console: in debug builds, for players whom the server marks, and on devices on which the
/// hidden gesture has been made.
class DebugConsoleService : public Service, public IDebugConsole {
 public:
  /// Whether this build is one for developers, who may do everything with it.
  explicit DebugConsoleService(bool isDebugBuild) : _isDebugBuild(isDebugBuild) {}

  void OnStart() override;

  bool IsEnabledForDevice() const;
  void EnableDebugConsole(bool isEnabled);
  void CheatButtonClicked() override;

  /// Whether the tools that change an account or a server are there, too. The gesture alone does not bring them.
  bool HasAllTools() const;

  /// Leaves only the handle, so that something else can be seen.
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
  Ref<DebugConsole> _console;
  int _clicks = 0;
  double _firstClickTime = 0;
};

}  // namespace client
