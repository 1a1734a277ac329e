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
    bool hasContinued = _time >= _pauseEnd && _match->ContinueAfterPause();
    if (hasContinued) {
      UpdateAfterMove();
    }
    EndExpiredTurns();
  } else {
    bool hasDeclinedRaise = DeclineIgnoredRaise();
    if (hasDeclinedRaise) {
      return;  // this may have started the game
    }
    KickUnavailablePlayers();
    if (StartReadyCheck()) {
      BroadcastUpdate();
    }
  }
}

void Room::PostponeClientTimers(std::int64_t seconds) {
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
    } else if (roomPlayer.autoPlayTime && _time >= *roomPlayer.autoPlayTime) {  // see UpdateAutoPlay
      _match->PlayDefaultMove(seat, _random);
      UpdateAfterMove();
    }
  }
}

/// Makes a move for a player who has run out of time. If this happens twice in a row, the player loses the game.
void Room::HandleTurnTimeout(RoomPlayer& roomPlayer) {
  if (roomPlayer.missedTurns < MaxMissedTurns) {
    bool hadToAct = !_match->CanPass(roomPlayer.seat);
    if (hadToAct) {
      ++roomPlayer.missedTurns;
    }
    _match->PlayDefaultMove(roomPlayer.seat, _random);
    roomPlayer.hasTimedOut = true;
  } else {
    _match->Leave(roomPlayer.seat, /*isTimeout=*/true);  // only passes if the player didn't have to act
  }
  UpdateAfterMove();
}

void Room::ResetMissedTurns(std::int64_t player) {
  RoomPlayer& roomPlayer = Get(player);
  roomPlayer.missedTurns = 0;
  roomPlayer.hasTimedOut = false;
}

/// Returns true if the player should have confirmed by now that they are ready, but hasn't.
bool Room::IsConfirmationOverdue(const RoomPlayer& roomPlayer) const {
  return _state == State::Checking && _time >= roomPlayer.deadline && !data::IsReady(roomPlayer.state);
}

/// Returns true if the player was ready before somebody raised the bet, and hasn't responded to the raise in time.
bool Room::HasIgnoredRaise(const RoomPlayer& roomPlayer) const {
  return roomPlayer.state == PlayerState::RaiseBetConfirmationButReady && IsConfirmationOverdue(roomPlayer);
}

/// Declines a raise for a player who has ignored it, unless the player is about to be removed. Returns false if there
/// is no such player.
bool Room::DeclineIgnoredRaise() {
  for (const RoomPlayer& roomPlayer : _players) {
    if (HasIgnoredRaise(roomPlayer) && !FindKickReason(roomPlayer)) {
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
  if (IsConfirmationOverdue(roomPlayer) && !HasIgnoredRaise(roomPlayer)) {  // ignored raises are declined instead
    return data::KickReason::PlayerIsAfk;
  }
  return {};
}

}  // namespace service
