// The part of Room that prepares a game: players confirm that they are ready, and can raise the bet.

#include <algorithm>

#include "room.h"
#include "service/service.h"
#include "util/result_keys.h"

namespace service {

namespace {

namespace Keys = client::ResultKeys;

using PlayerState = Room::PlayerState;

}  // namespace

/// Private tables get more time, because friends like to talk after a game, and no strangers have to wait for them.
double Room::ReadyTimeoutSeconds() const {
  constexpr double PrivateTableFactor = 3;
  double seconds = _service.settings.ReadyTime;
  return _isPrivate ? seconds * PrivateTableFactor : seconds;
}

void Room::ResetToWaiting() {
  _state = State::Waiting;
  _bet = _initialBet;  // a raise is only for one game
  _nextHigherBet.reset();
  for (RoomPlayer& roomPlayer : _players) {
    roomPlayer.state = PlayerState::Waiting;
    roomPlayer.timer.reset();
  }
}

bool Room::StartReadyCheck() {
  if (_state != State::Waiting || !IsFull() || !HasHumans()) {
    return false;
  }
  _state = State::Checking;
  _nextHigherBet = FindNextHigherBet();
  for (RoomPlayer& roomPlayer : _players) {
    roomPlayer.state = PlayerState::Confirmation;
    SetTimer(roomPlayer, /*pauseSeconds=*/0, ReadyTimeoutSeconds());
  }
  return true;
}

/// Returns the next higher bet, or nothing if somebody can't afford it or the bet was paid at the start of a series.
std::optional<int> Room::FindNextHigherBet() const {
  auto higherBet = std::ranges::find_if(_config.Bets, [&](const data::BetConfig& bet) { return bet.Bet > _bet; });
  bool isPaidInAdvance = EntryFee() == 0;
  if (isPaidInAdvance || higherBet == _config.Bets.end()) {
    return {};
  }
  auto canAfford = [&](const RoomPlayer& roomPlayer) {
    return _service.accounts.CountChips(roomPlayer.Id()) >= higherBet->Bet;
  };
  return std::ranges::all_of(_players, canAfford) ? std::optional(higherBet->Bet) : std::nullopt;
}

void Room::ConfirmReady(std::int64_t player) {
  RoomPlayer& roomPlayer = Get(player);
  if (roomPlayer.state != PlayerState::Confirmation) {
    throw ApiError(Keys::PlayerStateIsNotConfirmation);
  }
  roomPlayer.state = PlayerState::Ready;
  StartGameIfReady();
}

void Room::InitiateRaise(std::int64_t player) {
  RoomPlayer& initiator = Get(player);
  if (std::ranges::find(_players, PlayerState::RaiseBetInitiate, &RoomPlayer::state) != _players.end()) {
    throw ApiError(Keys::RoomRaiseBetAlreadyInitiated);
  }
  if (initiator.state != PlayerState::Confirmation) {
    throw ApiError(Keys::PlayerStateIsNotConfirmation);
  }
  if (!_nextHigherBet) {
    throw ApiError(Keys::RoomNoBetToRaise);
  }
  if (_service.accounts.CountChips(player) < *_nextHigherBet) {
    throw ApiError(Keys::PlayerNotEnoughChips);
  }
  for (RoomPlayer& roomPlayer : _players) {
    bool wasReady = roomPlayer.state == PlayerState::Ready;  // these players may stay even if they don't respond
    roomPlayer.state = wasReady ? PlayerState::RaiseBetConfirmationButReady : PlayerState::RaiseBetConfirmation;
    SetTimer(roomPlayer, /*pauseSeconds=*/0, ReadyTimeoutSeconds());
  }
  initiator.state = PlayerState::RaiseBetInitiate;
  BroadcastUpdate();
}

void Room::AcceptRaise(std::int64_t player) {
  RequireRoomPlayer(player);
  if (_nextHigherBet && _service.accounts.CountChips(player) < *_nextHigherBet) {
    throw ApiError(Keys::PlayerNotEnoughChips);
  }
  RespondToRaise(player, PlayerState::RaiseBetAccept);
}

void Room::DeclineRaise(std::int64_t player) { RespondToRaise(player, PlayerState::RaiseBetDecline); }

void Room::RespondToRaise(std::int64_t player, PlayerState response) {
  RoomPlayer& roomPlayer = Get(player);
  if (roomPlayer.state != PlayerState::RaiseBetConfirmation &&
      roomPlayer.state != PlayerState::RaiseBetConfirmationButReady) {
    throw ApiError(Keys::PlayerStateIsNotRaiseBetConfirmation);
  }
  roomPlayer.state = response;
  StartGameIfReady();
}

void Room::StartGameIfReady() {
  if (!std::ranges::all_of(_players, data::IsReady, &RoomPlayer::state)) {
    BroadcastUpdate();
    return;
  }
  if (IsRaiseAccepted()) {
    _bet = FindNextHigherBet().value_or(_bet);  // somebody may have spent their chips in the meantime
  }
  KickBankruptPlayers();
  if (IsFull()) {
    try {
      CollectBets();
    } catch (const std::exception&) {  // such as a full disk
      ResetToWaiting();                // so that the players can try again
      throw;
    }
    StartGame();
  }
}

/// Returns true if a player has raised the bet, and nobody has declined.
bool Room::IsRaiseAccepted() const {
  auto hasPlayerIn = [this](PlayerState state) {
    return std::ranges::find(_players, state, &RoomPlayer::state) != _players.end();
  };
  return hasPlayerIn(PlayerState::RaiseBetInitiate) && !hasPlayerIn(PlayerState::RaiseBetDecline);
}

void Room::CollectBets() {
  if (EntryFee() == 0) {
    return;
  }
  std::vector<std::int64_t> players;
  std::ranges::transform(_players, std::back_inserter(players), &RoomPlayer::Id);
  _service.pots.CollectBets(id, players, EntryFee());
}

/// Removes players who can't pay for the next game, for example because they have also bet at another table.
void Room::KickBankruptPlayers() {
  std::vector<std::int64_t> bankruptPlayers;
  for (const RoomPlayer& roomPlayer : _players) {
    if (_service.accounts.CountChips(roomPlayer.Id()) < EntryFee()) {
      bankruptPlayers.push_back(roomPlayer.Id());
    }
  }
  for (std::int64_t player : bankruptPlayers) {
    Kick(player, data::KickReason::PlayerIsBankrupt);
  }
}

}  // namespace service
