#pragma once

#include <cstdint>
#include <optional>

#include "client.h"
#include "engine/core/scope.h"

namespace client {

class PlayerProfileService;
class TimeService;

/// Remembers for which bet the player has played last, and when that ended. Offers go by it.
class LastGameDataKeeper : public Service {
 public:
  std::optional<std::int64_t> LastRoomBet;  // in chips; of the game that goes on, too

  /// Whether a game has ended some minutes ago at most.
  bool GameEnded() const;

  /// Whether the player can't pay the bet of the last game any more.
  bool LastBetUnavailable() const;

  void UpdateLastGameEnd(std::int64_t timestamp);  // in seconds, as the server counts them

 private:
  static constexpr std::int64_t GameEndExpirationSeconds = 360;

  Inject<TimeService> _timeService;
  Inject<PlayerProfileService> _profileService;
  std::int64_t _lastGameEnd = 0;
  std::int64_t _lastGameEndBet = 0;
};

}  // namespace client
