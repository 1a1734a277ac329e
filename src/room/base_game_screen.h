#pragma once

#include "runtime/igame_screen.h"
#include "ui/framework/screen_base.h"

namespace data {
struct Trophy;
}  // namespace data

namespace client {

/// Base class of all game screens. Opens together with the room, behind the waiting screen.
class BaseGameScreen : public ScreenBase, public IGameScreen {
 public:
  /// Returns a player's position on the stage, or nullopt if the player is not at this table.
  virtual std::optional<Point> GetPlayerPosition(std::int64_t playerId) const = 0;

  /// Shows the local player's new trophy.
  virtual void UpdateTrophy(const data::Trophy& trophy) = 0;

  /// Called when the room's first update arrives. Only the first call has an effect, because the screen stays open when
  /// a tournament continues in the room of the next stage.
  void Initialize() {
    if (!_isInitialized) {
      _isInitialized = true;
      Setup();
    }
  }

 protected:
  virtual void Setup() = 0;

 private:
  bool _isInitialized = false;
};

/// Base class of the screens that show the results of a game. If the server removes the player from the room, the room
/// stays open until this screen closes.
class BaseGameOverScreen : public ScreenBase {};

}  // namespace client
