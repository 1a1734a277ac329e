#pragma once

namespace client {

/// Developer tools that are hidden from players.
class IDebugConsole {
 public:
  virtual ~IDebugConsole() = default;

  /// Called when the hidden button is tapped. Several taps in quick succession show or hide the tools.
  virtual void CheatButtonClicked() = 0;
};

}  // namespace client
