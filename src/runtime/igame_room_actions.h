#pragma once

#include <string>

#include "client.h"
#include "engine/core/task.h"

namespace client {

class IGameScreen;

/// Lets the rest of the client enter rooms and query the current one.
class IGameRoomActions {
 public:
  virtual ~IGameRoomActions() = default;

  /// Whether the player is in a room and its screen is open.
  virtual bool IsInGame() const = 0;

  /// Returns null if the player is not in a room.
  virtual IGameScreen* GameScreen() const = 0;

  /// Joins a table that matches the player's last settings. Returns true on success. Never throws.
  virtual Task<bool> Play() = 0;

  /// Joins an existing table. Returns true on success. Never throws.
  virtual Task<bool> EnterRoom(std::string roomId) = 0;

  /// Creates a table, joins it and invites another player. Returns true if the local player has joined.
  virtual Task<bool> PlayWith(std::int64_t playerId) = 0;

  /// Returns to the table where the player still has a seat, for example after a restart. Returns true on success.
  virtual Task<bool> TryRestoreGameRoom() = 0;

  virtual bool HasJoinTimedOut() const = 0;

  /// Whether a match is running at the player's table.
  virtual bool IsInActiveGameplayOrChecking() const = 0;

  /// Whether the player is joining a table whose server is unreachable.
  virtual bool IsWaitingForServer() const = 0;
};

}  // namespace client
