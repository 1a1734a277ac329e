#pragma once

#include <string>

#include "client.h"
#include "engine/core/task.h"

namespace client {

class IGameScreen;

/// Lets the rest of the client enter game rooms and query the current one.
class IGameRoomActions {
 public:
  virtual ~IGameRoomActions() = default;

  /// Whether the local player is in a room whose screen is open.
  virtual bool IsInGame() const = 0;

  /// Returns null if the local player is not in a room.
  virtual IGameScreen* GameScreen() const = 0;

  /// Joins any table that matches the settings the player last used. Returns true on success. Never throws.
  virtual Task<bool> Play() = 0;

  /// Joins an existing table. Returns true on success. Never throws.
  virtual Task<bool> EnterRoom(std::string roomId) = 0;

  /// Creates a table, joins it and invites another player. Returns true as soon as the local player has joined.
  virtual Task<bool> PlayWith(std::int64_t playerId) = 0;

  /// Rejoins the table where the player still has a seat, for example after the client was restarted. Returns true on
  /// success.
  virtual Task<bool> TryRestoreGameRoom() = 0;

  /// Whether the last attempt to join or rejoin a table was given up because it took too long.
  virtual bool HasTransitionTimedOut() const = 0;

  /// Whether a match is running at the player's table.
  virtual bool IsInActiveGameplayOrChecking() const = 0;

  /// Whether the player is joining a table but its server cannot be reached.
  virtual bool IsWaitingForServer() const = 0;
};

}  // namespace client
