// The part of Room that depends on time: it ends turns and removes absent players.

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
    bool hasDeclined = DeclineUnansweredRaise();  // this may have started the game
    if (!hasDeclined) {
      KickUnavailablePlayers();
    }
    StartReadyCheck();
  }
}

void Room::PostponeTimers(std::int64_t seconds) {
  for (RoomPlayer& roomPlayer : _players) {
    if (roomPlayer.timer) {
      roomPlayer.timer->StartTime += seconds;
      roomPlayer.timer->EndTime += seconds;
    }
  }
  BroadcastUpdate();
}

void Room::EndExpiredTurns() {
  for (int seat = 0; seat < _seatCount && !_gameOver; ++seat) {
    RoomPlayer& roomPlayer = _players[seat];  // no seat is empty during a game
    if (roomPlayer.timer && _time >= roomPlayer.deadline) {
      HandleTurnTimeout(roomPlayer);
    } else if (roomPlayer.autoPlayTime && _time >= *roomPlayer.autoPlayTime) {
      _match->PlayDefaultMove(seat, _random);
      UpdateAfterMove();
    }
  }
}

/// Makes a move for a player who has run out of time. If this happens twice in a row, the player loses the game.
void Room::HandleTurnTimeout(RoomPlayer& roomPlayer) {
  if (roomPlayer.missedTurns < MaxMissedTurns) {
    bool countsAsMissed = _match->PlayDefaultMove(roomPlayer.seat, _random);
    if (countsAsMissed) {
      ++roomPlayer.missedTurns;
    }
    roomPlayer.isAutoPlayed = true;
  } else {
    _match->Leave(roomPlayer.seat, /*isTimeout=*/true);
  }
  UpdateAfterMove();
}

void Room::MarkActive(std::int64_t player) {
  RoomPlayer& roomPlayer = Get(player);
  roomPlayer.missedTurns = 0;
  roomPlayer.isAutoPlayed = false;
}

/// Returns true if the player should have confirmed by now that they are ready, but hasn't.
bool Room::IsLate(const RoomPlayer& roomPlayer) const {
  return _state == State::Checking && _time >= roomPlayer.deadline && !data::IsReady(roomPlayer.state);
}

/// Looks for a player who was ready before somebody raised the bet, and hasn't responded to the raise in time. Instead
/// of removing that player, declines the raise for them. Returns false if there is no such player.
bool Room::DeclineUnansweredRaise() {
  for (const RoomPlayer& roomPlayer : _players) {
    bool wasReady = roomPlayer.state == PlayerState::RaiseBetConfirmationButReady;
    if (wasReady && IsLate(roomPlayer) && !FindKickReason(roomPlayer)) {
      DeclineRaise(roomPlayer.Id());
      return true;
    }
  }
  return false;
}

/// Removes players who are disconnected or not ready in time. When maintenance begins, removes everybody from tables
/// with humans. The others stay, so that the lobby isn't empty afterwards.
void Room::KickUnavailablePlayers() {
  std::vector<std::pair<std::int64_t, data::KickReason>> kicks;
  for (const RoomPlayer& roomPlayer : _players) {
    if (std::optional<data::KickReason> reason = FindKickReason(roomPlayer)) {
      kicks.emplace_back(roomPlayer.Id(), *reason);
    }
  }
  for (auto [player, reason] : kicks) {
    Kick(player, reason);
  }
}

std::optional<data::KickReason> Room::FindKickReason(const RoomPlayer& roomPlayer) const {
  if (_service.settings.Maintenance && HasHumans()) {
    return data::KickReason::TechnicalWorksStarted;
  }
  if (!roomPlayer.isConnected && _time - roomPlayer.lastSeenTime > MaxAbsenceSeconds) {
    return data::KickReason::TimeToConnectExceeded;
  }
  bool wasReadyBeforeRaise = roomPlayer.state == PlayerState::RaiseBetConfirmationButReady;
  if (IsLate(roomPlayer) && !wasReadyBeforeRaise) {
    return data::KickReason::PlayerIsAfk;
  }
  return {};
}

}  // namespace service
