#pragma once

#include <string>

namespace client {

/// The screen of the room in which the player sits, for what comes over it.
class IGameScreen {
 public:
  virtual ~IGameScreen() = default;

  /// Whether toasts of other players may be shown now.
  virtual bool IsSocialNotificationAllowed() const = 0;

  /// Whether the player can leave for another table without giving up a game.
  virtual bool CanAcceptTableInvite() const = 0;

  /// The player himself is in another league now.
  virtual void UpdateLeague(const std::string& leagueId) = 0;
};

}  // namespace client
