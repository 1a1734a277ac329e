#pragma once

#include <string>

namespace client {

/// Lets the rest of the client interact with the current game screen.
class IGameScreen {
 public:
  virtual ~IGameScreen() = default;

  /// Whether notifications about other players, such as friend requests, may be shown now.
  virtual bool IsSocialNotificationAllowed() const = 0;

  /// Whether the player can move to another table without forfeiting a game.
  virtual bool CanAcceptTableInvite() const = 0;

  /// Updates the league shown for the local player.
  virtual void UpdateLeague(const std::string& leagueId) = 0;
};

}  // namespace client
