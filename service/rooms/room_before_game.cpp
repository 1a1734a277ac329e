// What happens at a table until the game begins: who is ready, and whether they play for more.

#include <algorithm>

#include "room.h"
#include "service/service.h"
#include "util/result_keys.h"

namespace service {

namespace {

namespace Keys = client::ResultKeys;

using PlayerState = Room::PlayerState;

}  // namespace

/// Friends among themselves talk about the last game first, and keep nobody waiting.
double Room::ReadyTime() const { return _service.situation.ReadyTime * (_isPrivate ? 3 : 1); }

void Room::WaitForPlayers() {
  _state = State::Waiting;
  // Has to be cleared here, because BeginChecking sets a new offer but doesn't remove an old one.
  _betToRaise.reset();
  for (Sitter& sitter : _sitters) {
    sitter.state = PlayerState::Waiting;
    sitter.timer.reset();
  }
}

// Returns false and changes nothing unless the room is waiting, full and has people, so a call
// during a running check doesn't restart the timers.
bool Room::BeginChecking() {
  if (_state != State::Waiting || !IsFull() || !HasPeople()) {
    return false;
  }
  _state = State::Checking;
  // Picks the first bet in list order above the current one. With bets of 100, 200 and 500 and a
  // current bet of 200, it offers 500, but only if everybody at the table has at least 500 chips.
  // Without a stake, no raise is offered.
  auto higher = std::ranges::find_if(_config.Bets, [&](const data::BetConfig& bet) { return bet.Bet > _bet; });
  if (Stake() && higher != _config.Bets.end() && std::ranges::all_of(_sitters, [&](const Sitter& sitter) {
        return _service.accounts.CountChips(sitter.Id()) >= higher->Bet;
      })) {
    _betToRaise = higher->Bet;
  }
  for (Sitter& sitter : _sitters) {
    sitter.state = PlayerState::Confirmation;
    SetTimer(sitter, 0, ReadyTime());
  }
  Change();
  return true;
}

void Room::Ready(std::int64_t player) {
  Sitter& sitter = Get(player);
  if (sitter.state != PlayerState::Confirmation) {
    throw Refusal(Keys::PlayerStateIsNotConfirmation);
  }
  sitter.state = PlayerState::Ready;
  BeginWhenReady();
}

void Room::InitiateRaise(std::int64_t player) {
  Sitter& sitter = Get(player);
  if (std::ranges::find(_sitters, PlayerState::RaiseBetInitiate, &Sitter::state) != _sitters.end()) {
    throw Refusal(Keys::RoomRaiseBetAlreadyInitiated);
  }
  if (sitter.state != PlayerState::Confirmation) {
    throw Refusal(Keys::PlayerStateIsNotConfirmation);
  }
  if (!_betToRaise) {
    throw Refusal(Keys::RoomNoBetToRaise);
  }
  if (_service.accounts.CountChips(player) < *_betToRaise) {
    throw Refusal(Keys::PlayerNotEnoughChips);
  }
  // Asks everybody anew with a fresh timer, and remembers who was ready before. The loop also
  // overwrites the initiator, whose own state must therefore be set after it.
  for (Sitter& other : _sitters) {
    other.state = other.state == PlayerState::Ready ? PlayerState::RaiseBetConfirmationButReady
                                                    : PlayerState::RaiseBetConfirmation;
    SetTimer(other, 0, ReadyTime());
  }
  sitter.state = PlayerState::RaiseBetInitiate;
  Change();
}

void Room::AcceptRaise(std::int64_t player) {
  Get(player);
  if (_betToRaise && _service.accounts.CountChips(player) < *_betToRaise) {
    throw Refusal(Keys::PlayerNotEnoughChips);
  }
  AnswerRaise(player, PlayerState::RaiseBetAccept);
}

void Room::DeclineRaise(std::int64_t player) { AnswerRaise(player, PlayerState::RaiseBetDecline); }

void Room::AnswerRaise(std::int64_t player, PlayerState answer) {
  Sitter& sitter = Get(player);
  if (sitter.state != PlayerState::RaiseBetConfirmation && sitter.state != PlayerState::RaiseBetConfirmationButReady) {
    throw Refusal(Keys::PlayerStateIsNotRaiseBetConfirmation);
  }
  sitter.state = answer;
  BeginWhenReady();
}

// Until the last player is ready, this only reports the change. A single decline keeps the old
// bet, but doesn't stop the game.
void Room::BeginWhenReady() {
  if (!std::ranges::all_of(_sitters, data::IsReady, &Sitter::state)) {
    Change();
    return;
  }
  auto has = [this](PlayerState state) { return std::ranges::find(_sitters, state, &Sitter::state) != _sitters.end(); };
  if (has(PlayerState::RaiseBetInitiate) && !has(PlayerState::RaiseBetDecline)) {
    _bet = *_betToRaise;
  }
  // Must come after the bet is settled and before the seats are counted: if a kick frees a seat,
  // no chips are taken and no game begins.
  SendAwayBankrupt();
  if (IsFull()) {
    std::vector<std::int64_t> players;
    std::ranges::transform(_sitters, std::back_inserter(players), &Sitter::Id);
    if (Stake()) {
      _service.pots.Take(id, players, Stake());
    }
    Begin();
  }
}

void Room::SendAwayBankrupt() {
  // The ids are collected first, so that Kick doesn't change the list of sitters while the loop
  // walks through it.
  std::vector<std::int64_t> bankrupt;
  for (const Sitter& sitter : _sitters) {
    if (_service.accounts.CountChips(sitter.Id()) < Stake()) {
      bankrupt.push_back(sitter.Id());
    }
  }
  for (std::int64_t player : bankrupt) {
    Kick(player, data::KickReason::PlayerIsBankrupt);
  }
}

}  // namespace service
