#pragma once

namespace client {

/// Developer tools that are hidden from players.
class IDebugConsole {
 public:
  virtual ~IDebugConsole() = default;

  /// Called when the player taps the hidden button in the settings. Several taps in quick succession show or hide the
  /// tools.
  virtual void CheatButtonClicked() = 0;
};

}  // namespace client
