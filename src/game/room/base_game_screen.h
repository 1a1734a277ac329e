#pragma once

#include "ui/framework/screen_base.h"

namespace client {

/// The screen of a room, as others know it. It is opened with the room, behind the waiting screen.
class BaseGameScreen : public ScreenBase {
 public:
  /// Is called when the room has told how it is for the first time.
  void Initialize() {
    if (!std::exchange(_isInitialized, true)) {
      Setup();
    }
  }

  /// The player has risen to this one.
  virtual void UpdateLeague(const std::string& leagueId) = 0;

 protected:
  virtual void Setup() = 0;

 private:
  bool _isInitialized = false;
};

/// Shows how a game has ended. Until it is closed, nobody is taken out of the room.
class BaseGameOverScreen : public ScreenBase {};

}  // namespace client
