// What time does at a table: turns end, and those go who are away for too long.

#include <algorithm>

#include "room.h"
#include "service/service.h"

namespace service {

namespace {

using PlayerState = Room::PlayerState;

constexpr int MostMissed = 1;  // turns in a row, before one has lost

}  // namespace

void Room::Pass(double seconds) {
  _time += seconds;
  if (_gameOver) {
    if (_time >= _pauseEnd) {
      ClearTable();
    }
  } else if (_match) {
    if (_time >= _pauseEnd && _match->GoOn()) {
      AfterMove();
    }
    EndTurns();
  } else {
    SendAway();
    BeginChecking();
  }
}

void Room::EndTurns() {
  for (int seat = 0; seat < _seats && !_gameOver; ++seat) {
    Sitter& sitter = _sitters[seat];
    if (sitter.timer && _time >= sitter.deadline) {
      EndTurn(sitter);
    } else if (sitter.helpTime && _time >= *sitter.helpTime) {
      _match->Skip(seat, _random);
      AfterMove();
    }
  }
}

/// Everybody may miss a turn once. It is played for him then.
void Room::EndTurn(Sitter& sitter) {
  if (sitter.missed < MostMissed) {
    sitter.missed += _match->Skip(sitter.seat, _random);
    sitter.isAsleep = true;
  } else {
    _match->Leave(sitter.seat, true);
  }
  AfterMove();
}

void Room::Wake(std::int64_t player) {
  Sitter& sitter = Get(player);
  sitter.missed = 0;
  sitter.isAsleep = false;
}

/// Those who can't play or don't want to.
void Room::SendAway() {
  const Situation& situation = _service.situation;
  std::vector<std::pair<std::int64_t, data::KickReason>> leaving;
  for (const Sitter& sitter : _sitters) {
    bool isLate = _state == State::Checking && _time >= sitter.deadline && !data::IsReady(sitter.state);
    if (situation.Works) {
      leaving.emplace_back(sitter.Id(), data::KickReason::TechnicalWorksStarted);
    } else if (!sitter.isConnected && _time - sitter.lastSeen > LongestAbsence) {
      leaving.emplace_back(sitter.Id(), data::KickReason::TimeToConnectExceeded);
    } else if (isLate && sitter.state == PlayerState::RaiseBetConfirmationButReady) {
      DeclineRaise(sitter.Id());
      return;  // that may have begun the game
    } else if (isLate) {
      leaving.emplace_back(sitter.Id(), data::KickReason::PlayerIsAfk);
    }
  }
  for (auto [player, reason] : leaving) {
    Kick(player, reason);
  }
}

}  // namespace service
