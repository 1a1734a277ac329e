/*
 * Records when the last game ended and what its bet was, then compares both with the server clock
 * and the player's current chips.
 */
#include "last_game_data_keeper.h"

#include "runtime/time_service.h"
#include "services/player/player_profile_service.h"

namespace client {

bool LastGameDataKeeper::GameEnded() const {
  return _timeService->ServerTimestampSeconds() - _lastGameEndTime < GameEndExpirationSeconds;
}

bool LastGameDataKeeper::LastBetUnavailable() const {
  return _profileService->PlayerProfile().Wallet.Chips < _lastGameBet;
}

void LastGameDataKeeper::UpdateLastGameEnd(std::int64_t timestamp) {
  _lastGameEndTime = timestamp;
  // Without a room bet, 0 is stored.
  _lastGameBet = LastRoomBet.value_or(0);
}

}  // namespace client
