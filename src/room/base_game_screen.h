#pragma once

#include "runtime/igame_screen.h"
#include "ui/framework/screen_base.h"

namespace data {
struct Trophy;
}  // namespace data

namespace client {

/// The screen of a room, as others know it. It is opened with the room, behind the waiting screen.
class BaseGameScreen : public ScreenBase, public IGameScreen {
 public:
  /// Where somebody sits, on the stage. None for those who do not sit here.
  virtual std::optional<Point> GetPlayerPosition(std::int64_t playerId) const = 0;

  /// The player himself has got a trophy.
  virtual void UpdateTrophy(const data::Trophy& trophy) = 0;

  /// Is called when the room has told how it is for the first time.
  void Initialize() {
    if (!std::exchange(_isInitialized, true)) {
      Setup();
    }
  }

 protected:
  virtual void Setup() = 0;

 private:
  bool _isInitialized = false;
};

/// Shows how a game has ended. Until it is closed, nobody is taken out of the room.
class BaseGameOverScreen : public ScreenBase {};

}  // namespace client
