#pragma once

#include <string>

namespace client {

/// The interface of the current game screen for the rest of the client.
class IGameScreen {
 public:
  virtual ~IGameScreen() = default;

  /// Whether toasts about other players may be shown now.
  virtual bool IsSocialNotificationAllowed() const = 0;

  /// Whether the player can leave for another table without giving up a game.
  virtual bool CanAcceptTableInvite() const = 0;

  /// Shows the local player's new league.
  virtual void UpdateLeague(const std::string& leagueId) = 0;
};

}  // namespace client
