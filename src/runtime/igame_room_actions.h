#pragma once

#include <string>

#include "client.h"
#include "engine/core/task.h"
#include "util/operation_result.h"

namespace client {

class IGameScreen;

/// Lets the rest of the client enter game rooms and query the current one. The methods that join a table never throw.
/// If they fail, the player already knows the reason.
class IGameRoomActions {
 public:
  virtual ~IGameRoomActions() = default;

  /// Whether the local player is in a room whose screen is open.
  virtual bool IsInGame() const = 0;

  /// Returns null if the local player is not in a room.
  virtual IGameScreen* GameScreen() const = 0;

  /// Joins any table that matches the settings the player last used.
  virtual Task<OperationResult> Play() = 0;

  /// Joins an existing table.
  virtual Task<OperationResult> EnterRoom(std::string roomId) = 0;

  /// Creates a table, joins it and invites another player. Completes as soon as the local player has joined.
  virtual Task<OperationResult> PlayWith(std::int64_t playerId) = 0;

  /// Rejoins the table where the player still has a seat, for example after the client was restarted. If this fails
  /// with ResultKeys::ServerError, the player may still have the seat, and can try again.
  virtual Task<OperationResult> TryRestoreGameRoom() = 0;

  /// Whether a match is running at the player's table.
  virtual bool IsInActiveGameplayOrChecking() const = 0;
};

}  // namespace client
