#include "last_game_data_keeper.h"

#include "runtime/time_service.h"
#include "services/player/player_profile_service.h"

namespace client {

bool LastGameDataKeeper::GameEnded() const {
  return _timeService->ServerTimestampSeconds() - _lastGameEnd < GameEndExpirationSeconds;
}

bool LastGameDataKeeper::LastBetUnavailable() const {
  return _profileService->PlayerProfile().Wallet.Chips < _lastGameEndBet;
}

void LastGameDataKeeper::UpdateLastGameEnd(std::int64_t timestamp) {
  _lastGameEnd = timestamp;
  _lastGameEndBet = LastRoomBet.value_or(0);
}

}  // namespace client
