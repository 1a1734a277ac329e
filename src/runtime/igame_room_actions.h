#pragma once

#include <string>

#include "client.h"
#include "engine/core/task.h"

namespace client {

class IGameScreen;

/// What the rest of the client asks of the room in which the player sits.
class IGameRoomActions {
 public:
  virtual ~IGameRoomActions() = default;

  /// Whether the player sits in a room and sees it.
  virtual bool IsInGame() const = 0;

  /// None if the player is not in a room.
  virtual IGameScreen* GameScreen() const = 0;

  // These go to a table, with the settings that the player has chosen last or to one that is open. They tell whether
  // the player is there, and never throw.
  virtual Task<bool> Play() = 0;
  virtual Task<bool> EnterRoom(std::string roomId) = 0;

  /// Opens a table of one's own, goes there and invites another player. Tells whether the player is there.
  virtual Task<bool> PlayWith(std::int64_t playerId) = 0;

  /// Goes back to the table at which the player has left the last time. Tells whether the player is there.
  virtual Task<bool> TryRestoreGameRoom() = 0;

  /// Whether the last way to one was given up, as a server was missing.
  virtual bool HasMissedTable() const = 0;

  /// Whether a match goes on there.
  virtual bool IsInActiveGameplayOrChecking() const = 0;

  /// Whether the player is on the way to a table, and its server can't be reached.
  virtual bool IsWaitingForServer() const = 0;
};

}  // namespace client
