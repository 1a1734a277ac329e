#pragma once

#include <cstdint>
#include <optional>

#include "client.h"
#include "engine/core/scope.h"

namespace client {

class PlayerProfileService;
class TimeService;

/// Stores the bet and the end time of the last game, which determine the offers that the player sees.
class LastGameDataKeeper : public Service {
 public:
  std::optional<std::int64_t> LastRoomBet;  // in chips; set as soon as a game starts

  /// Returns true if the last game ended only a few minutes ago.
  bool GameEnded() const;

  /// Returns true if the player can no longer afford the bet of the last game.
  bool LastBetUnavailable() const;

  void UpdateLastGameEnd(std::int64_t timestamp);  // server time in seconds

 private:
  static constexpr std::int64_t GameEndExpirationSeconds = 360;

  Inject<TimeService> _timeService;
  Inject<PlayerProfileService> _profileService;
  std::int64_t _lastGameEndTime = 0;
  std::int64_t _lastGameBet = 0;
};

}  // namespace client
