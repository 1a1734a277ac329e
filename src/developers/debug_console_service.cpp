/*
 * Creates and destroys the console according to the build type, the server's setting for the
 * player and a flag saved on the device. A click gesture flips the flag, and while it is on, a
 * change of player leaves the console alone. The log belongs to this service, so it goes on
 * collecting lines while no console exists.
 */
#include "debug_console_service.h"

#include <fmt/format.h>

#include "debug_console.h"
#include "engine/core/loop.h"
#include "engine/device/preferences.h"
#include "services/player/player_profile_service.h"
#include "ui/framework/screens_controller.h"
#include "util/operation_result.h"
#include "util/result_keys.h"

namespace client {

namespace {

constexpr const char* EnabledKey = "DebugConsoleEnabled";

}  // namespace

void DebugConsoleService::OnStart() {
  EnableDebugConsole(_isDebugBuild || IsEnabledForDevice());
  _profile->ProfileUpdated.Add(this, [this] { OnPlayerChanged(); });
}

bool DebugConsoleService::IsEnabledForDevice() const { return _preferences->GetInt(EnabledKey) == 1; }

bool DebugConsoleService::HasAllTools() const { return _isDebugBuild || _profile->PlayerProfile().DebugPanelEnabled; }

void DebugConsoleService::EnableDebugConsole(bool isEnabled) {
  // Repeating a call with the same value does nothing, so there is at most one console.
  if (isEnabled && !_console) {
    _console = &Make<DebugConsole>(_scope, _screens->GetScreenLayer(ScreenLayer::Overlay));
  } else if (!isEnabled && _console) {
    _console->GetNode().Destroy();
    _console = nullptr;
  }
}

void DebugConsoleService::HideWindow() {
  if (_console) {
    _console->SetOpen(false);
  }
}

void DebugConsoleService::OnPlayerChanged() {
  if (!IsEnabledForDevice()) {
    EnableDebugConsole(HasAllTools());
  }
}

/// Toggles the console after GestureClicks clicks within GestureSeconds.
void DebugConsoleService::CheatButtonClicked() {
  double now = Loop::Current().RealTime.Now();
  // The time runs from the first click, not the latest: 20 clicks spaced 0.2 seconds apart take
  // 3.8 seconds and count.
  if (now - _firstClickTime > GestureSeconds) {
    _clicks = 0;
    _firstClickTime = now;
  }
  ++_clicks;
  // Further clicks in the same period go past the target and are ignored, so one burst can't
  // toggle the console twice.
  if (_clicks != GestureClicks) {
    return;
  }
  bool isEnabled = !IsEnabledForDevice();
  _preferences->Set(EnabledKey, isEnabled ? 1 : 0);
  EnableDebugConsole(isEnabled);
  double gestureSeconds = now - _firstClickTime;
  LogInfo("Debug console enabled for {0} seconds", fmt::format("{:.1f}", gestureSeconds));
  _uiController->EnqueueResultPopup({.Success = true, .Key = ResultKeys::DebugConsoleTriggered});
}

}  // namespace client
