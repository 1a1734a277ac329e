// The part of Room that depends on time: it ends turns and removes absent players.

#include <algorithm>

#include "room.h"
#include "service/service.h"

namespace service {

namespace {

using PlayerState = Room::PlayerState;

constexpr int MaxMissedTurns = 1;  // in a row; after one more, the player loses

}  // namespace

void Room::Tick(double seconds) {
  _time += seconds;
  if (_gameOver) {
    if (_time >= _pauseEnd) {
      ClearTable();
    }
  } else if (_match) {
    if (_time >= _pauseEnd && _match->Advance()) {
      UpdateAfterMove();
    }
    EndExpiredTurns();
  } else {
    KickUnavailablePlayers();
    StartReadyCheck();
  }
}

void Room::EndExpiredTurns() {
  for (int seat = 0; seat < _seatCount && !_gameOver; ++seat) {
    RoomPlayer& roomPlayer = _players[seat];
    if (roomPlayer.timer && _time >= roomPlayer.deadline) {
      EndTurn(roomPlayer);
    } else if (roomPlayer.autoPlayTime && _time >= *roomPlayer.autoPlayTime) {
      _match->PlayDefaultMove(seat, _random);
      UpdateAfterMove();
    }
  }
}

/// Plays a missed turn for the player. After the second one in a row, the player loses the game.
void Room::EndTurn(RoomPlayer& roomPlayer) {
  if (roomPlayer.missedTurns < MaxMissedTurns) {
    roomPlayer.missedTurns += _match->PlayDefaultMove(roomPlayer.seat, _random);
    roomPlayer.isAutoPlayed = true;
  } else {
    _match->Leave(roomPlayer.seat, true);
  }
  UpdateAfterMove();
}

void Room::MarkActive(std::int64_t player) {
  RoomPlayer& roomPlayer = Get(player);
  roomPlayer.missedTurns = 0;
  roomPlayer.isAutoPlayed = false;
}

/// Removes players who are disconnected or not ready in time, and everybody when maintenance begins.
void Room::KickUnavailablePlayers() {
  const ServiceSettings& settings = _service.settings;
  std::vector<std::pair<std::int64_t, data::KickReason>> kicks;
  for (const RoomPlayer& roomPlayer : _players) {
    bool isLate = _state == State::Checking && _time >= roomPlayer.deadline && !data::IsReady(roomPlayer.state);
    if (settings.Works) {
      kicks.emplace_back(roomPlayer.Id(), data::KickReason::TechnicalWorksStarted);
    } else if (!roomPlayer.isConnected && _time - roomPlayer.lastSeenTime > MaxAbsenceSeconds) {
      kicks.emplace_back(roomPlayer.Id(), data::KickReason::TimeToConnectExceeded);
    } else if (isLate && roomPlayer.state == PlayerState::RaiseBetConfirmationButReady) {
      DeclineRaise(roomPlayer.Id());
      return;  // this may have started the game
    } else if (isLate) {
      kicks.emplace_back(roomPlayer.Id(), data::KickReason::PlayerIsAfk);
    }
  }
  for (auto [player, reason] : kicks) {
    Kick(player, reason);
  }
}

}  // namespace service
