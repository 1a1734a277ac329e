#include "room.h"

#include <algorithm>

#include "service/service.h"
#include "util/result_keys.h"

namespace service {

namespace {

namespace Keys = client::ResultKeys;

using PlayerState = Room::PlayerState;

constexpr double ResultsTime = 5;  // in seconds, in which the clients show them
constexpr double LongestAbsence = 30;
constexpr double Patience = 1;  // for the way of the last move
constexpr int MostMissed = 1;   // turns in a row, before one has lost

}  // namespace

Room::Room(const Place& place, const data::RoomSettings& settings, int seats, std::int64_t owner)
    : _service(place.service),
      _hub(place.hub),
      _seats(seats),
      _bet(settings.Bet),
      _isPrivate(settings.IsPrivate),
      _owner(owner),
      _config(place.config),
      _usualBet(_bet) {}

const Sitter* Room::Find(std::int64_t player) const {
  auto found =
      std::ranges::find_if(_sitters, [&](const Sitter& sitter) { return sitter.Id() == player && !sitter.hasLeft; });
  return found == _sitters.end() ? nullptr : &*found;
}

Sitter& Room::Get(std::int64_t player) {
  const Sitter* sitter = Find(player);
  if (!sitter) {
    throw Refusal(Keys::PlayerNotInThisRoom);
  }
  return const_cast<Sitter&>(*sitter);
}

data::RoomConnectionData Room::Connection() const {
  return {.RoomId = id, .ServerUrl = _service.url, .SocketUrl = _service.url + _hub.path, .RoomType = Type()};
}

bool Room::HasPeople() const {
  return std::ranges::any_of(_sitters, [](const Sitter& sitter) { return !sitter.isMadeUp && !sitter.hasLeft; });
}

void Room::SitDown(std::int64_t player) {
  if (Find(player)) {
    throw Refusal(Keys::PlayerAlreadyInThisRoom);
  }
  if (IsFull()) {
    throw Refusal(Keys::RoomIsFilled);
  }
  if (_service.accounts.CountChips(player) < Stake()) {
    throw Refusal(Keys::PlayerNotEnoughChips);
  }
  auto isBehindGap = [seat = 0](const Sitter& sitter) mutable { return sitter.seat != seat++; };
  auto place = std::ranges::find_if(_sitters, isBehindGap);
  _sitters.insert(place, Sitter{.card = _service.accounts.GetCard(player),
                                .seat = static_cast<int>(place - _sitters.begin()),
                                .isMadeUp = Accounts::IsMadeUp(player),
                                .isConnected = Accounts::IsMadeUp(player),
                                .lastSeen = _time});
  if (_invited.erase(player)) {
    _service.invites.Accept(id, player);
  }
  if (IsFull()) {
    EndInvites();
  }
  Change();
}

void Room::Invite(std::int64_t from, std::int64_t to) {
  Get(from);
  _service.accounts.GetCard(to);
  if (Find(to)) {
    throw Refusal(Keys::TableInvitePlayerAlreadyInRoom);
  }
  if (IsFull()) {
    throw Refusal(Keys::RoomIsFilled);
  }
  if (!_service.friendships.AreFriends(from, to)) {
    throw Refusal(Keys::TableInviteAllowedOnlyForFriends);
  }
  _invited[to] = _time;
}

void Room::ForgetInvited(std::int64_t player) { _invited.erase(player); }

void Room::EndInvites() {
  if (!_invited.empty()) {
    _invited.clear();
    _service.invites.End(id);
  }
}

int Room::CountFreeSeats() const {
  auto kept =
      std::ranges::count_if(_invited, [this](const auto& invited) { return _time - invited.second < LongestAbsence; });
  return static_cast<int>(_seats - std::ssize(_sitters) - kept);
}

void Room::Exit(std::int64_t player) {
  const Sitter& sitter = Get(player);
  if (_match && !_gameOver && !IsOut(sitter.seat)) {
    throw Refusal(Keys::PlayerCantExitBecauseHeIsInGame);
  }
  Remove(player);
}

void Room::Kick(std::int64_t player, data::KickReason reason) {
  Remove(player);
  _hub.Call(player, "Game_RemovedFromRoom", reason);
}

void Room::Remove(std::int64_t player) {
  Sitter& sitter = Get(player);
  if (_match) {
    if (!_gameOver && !IsOut(sitter.seat)) {
      Play(player, [](AnyMatch& match, int seat) { return match.Leave(seat, false), ""; });
    }
    sitter.hasLeft = true;
    sitter.isConnected = false;
  } else {
    std::erase_if(_sitters, [&](const Sitter& other) { return other.Id() == player; });
    WaitForPlayers();
  }
  if (player == _owner) {
    auto next = std::ranges::find_if(_sitters, [](const Sitter& other) { return !other.isMadeUp && !other.hasLeft; });
    _owner = next == _sitters.end() ? 0 : next->Id();
  }
  Change();
}

void Room::ChangeSeat(std::int64_t player, int seat) {
  Sitter& sitter = Get(player);
  if (_state != State::Waiting) {
    throw Refusal(Keys::RoomStateIsNotWaiting);
  }
  if (seat < 0 || seat >= _seats) {
    throw Refusal(Keys::RoomSeatIndexOutOfRange);
  }
  if (std::ranges::find(_sitters, seat, &Sitter::seat) != _sitters.end()) {
    throw Refusal(Keys::RoomSeatIsNotEmpty);
  }
  sitter.seat = seat;
  std::ranges::sort(_sitters, {}, &Sitter::seat);
  Change();
}

void Room::SetPrivacy(std::int64_t player, bool isPrivate) {
  Get(player);
  if (player != _owner) {
    throw Refusal(Keys::PlayerNotRoomOwner);
  }
  if (isPrivate == _isPrivate) {
    throw Refusal(Keys::RoomAlreadyHasSamePrivacyState);
  }
  if (isPrivate) {
    throw Refusal(Keys::RoomCannotBeMadePrivate);  // others have come because it was open
  }
  _isPrivate = false;
  Change();
}

void Room::SendSmile(std::int64_t player, const std::string& smile) {
  React(player, data::CollectionItemType::Smile, smile);
}

void Room::SendPhrase(std::int64_t player, const std::string& phrase) {
  React(player, data::CollectionItemType::Phrase, phrase);
}

void Room::React(std::int64_t player, data::CollectionItemType type, const std::string& item) {
  Get(player);
  if (!_service.owns(player, item)) {
    throw Refusal(Keys::CollectionsPlayerDoesNotOwnsItem);
  }
  data::GameReactionPayload reaction{player, type, item};
  for (const Sitter& other : _sitters) {
    if (other.Id() != player && !other.hasLeft) {  // the player has shown it already
      _hub.Call(other.Id(), "Game_Reaction", reaction);
    }
  }
}

void Room::Connect(std::int64_t player, bool isConnected) {
  Sitter& sitter = Get(player);
  sitter.isConnected = isConnected;
  sitter.lastSeen = _time;
  Change();
}

void Room::Change() {
  ++_number;
  for (const Sitter& sitter : _sitters) {
    if (sitter.isConnected && !sitter.isMadeUp) {
      Tell(sitter);
    }
  }
  if (_match && HasPeople()) {
    Record();
  }
}

void Room::SetTimer(Sitter& sitter, double pause, double duration) {
  auto start = static_cast<std::int64_t>(_service.situation.Milliseconds() / 1000.0 + pause);
  sitter.timer = {start, start + static_cast<std::int64_t>(duration)};
  sitter.deadline = _time + pause + duration + Patience;
  sitter.asked = _number + 1;
}

// Before the game

void Room::WaitForPlayers() {
  _state = State::Waiting;
  _betToRaise.reset();
  for (Sitter& sitter : _sitters) {
    sitter.state = PlayerState::Waiting;
    sitter.timer.reset();
  }
}

bool Room::BeginChecking() {
  if (_state != State::Waiting || !IsFull() || !HasPeople()) {
    return false;
  }
  _state = State::Checking;
  auto higher = std::ranges::find_if(_config.Bets, [&](const data::BetConfig& bet) { return bet.Bet > _bet; });
  if (Stake() && higher != _config.Bets.end() && std::ranges::all_of(_sitters, [&](const Sitter& sitter) {
        return _service.accounts.CountChips(sitter.Id()) >= higher->Bet;
      })) {
    _betToRaise = higher->Bet;
  }
  for (Sitter& sitter : _sitters) {
    sitter.state = PlayerState::Confirmation;
    SetTimer(sitter, 0, _service.situation.ReadyTime);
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
  for (Sitter& other : _sitters) {
    other.state = other.state == PlayerState::Ready ? PlayerState::RaiseBetConfirmationButReady
                                                    : PlayerState::RaiseBetConfirmation;
    SetTimer(other, 0, _service.situation.ReadyTime);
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

void Room::BeginWhenReady() {
  if (!std::ranges::all_of(_sitters, data::IsReady, &Sitter::state)) {
    Change();
    return;
  }
  auto has = [this](PlayerState state) { return std::ranges::find(_sitters, state, &Sitter::state) != _sitters.end(); };
  if (has(PlayerState::RaiseBetInitiate) && !has(PlayerState::RaiseBetDecline)) {
    _bet = *_betToRaise;
  }
  SendAwayBankrupt();
  if (IsFull()) {
    std::vector<std::int64_t> players;
    std::ranges::transform(_sitters, std::back_inserter(players), &Sitter::Id);
    if (Stake()) {
      _service.stakes.Take(id, players, Stake());
    }
    Begin();
  }
}

void Room::SendAwayBankrupt() {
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

// The game

void Room::Begin() {
  const std::optional<int>& seed = _service.situation.Seed;
  _random = seed ? core::Random(*seed) : core::Random();
  _match = Deal(_random);
  _state = State::Gameplay;
  _gameId = core::NewId();
  _betToRaise.reset();
  _hasPlayed = true;
  for (Sitter& sitter : _sitters) {
    sitter.state = PlayerState::Gameplay;
    Wake(sitter.Id());
  }
  AfterMove();
}

void Room::Play(std::int64_t player, const Move& move) {
  Apply(player, move);
  Wake(player);
  AfterMove();
}

void Room::PlayAside(std::int64_t player, const Move& move) {
  Apply(player, move);
  Change();
}

void Room::Apply(std::int64_t player, const Move& move) {
  const Sitter& sitter = Get(player);
  if (!_match || _gameOver) {
    throw Refusal(Keys::RoomStateIsNotGameplay);
  }
  if (std::string refusal = move(*_match, sitter.seat); !refusal.empty()) {
    throw Refusal(refusal);
  }
}

bool Room::PlayFor(std::int64_t player, bool isCasual) {
  auto play = isCasual ? &AnyMatch::PlayCasually : &AnyMatch::PlayFor;
  if (!_match || _gameOver || !(*_match.*play)(Get(player).seat, _random)) {
    return false;
  }
  Wake(player);
  AfterMove();
  return true;
}

double Room::ThinkingTime(std::int64_t player) {
  return _match && !_gameOver ? _match->ThinkingTime(Get(player).seat, _random) : 0;
}

void Room::Surrender(std::int64_t player) {
  Play(player, [this](AnyMatch& match, int seat) -> std::string {
    if (IsOut(seat)) {
      return Keys::PlayerCantSurrenderBecauseHeAlreadyFinished;
    }
    match.Leave(seat, false);
    return "";
  });
}

void Room::AfterMove() {
  double pause = _match->Pause() * _service.situation.RoomPause;
  _pauseEnd = _time + pause;
  std::vector<int> acting = _match->Acting();
  for (Sitter& sitter : _sitters) {
    sitter.timer.reset();
    sitter.helpTime.reset();
    if (std::ranges::find(acting, sitter.seat) == acting.end()) {
      sitter.isAsleep = false;
      continue;
    }
    SetTimer(sitter, pause, _service.situation.TurnTime);
    if (!sitter.isMadeUp && (sitter.isAsleep || !_match->HasChoice(sitter.seat))) {
      sitter.helpTime = _pauseEnd + _random.Number(1, 2.5F) * _service.situation.OpponentDelay;
    }
  }
  if (auto outcomes = _match->Result()) {
    EndGame(*outcomes);
  }
  Judge();
  Change();
  if (_gameOver) {
    CloseGame();
  }
}

void Room::EndGame(const std::vector<Outcome>& outcomes) {
  _gameOver = {.PlayerResults = std::vector<data::PlayerResultData>(), .Outcome = _match->HowItEnded()};
  std::vector<std::int64_t> shares = Share(outcomes, Stake());
  std::vector<Stakes::Part> parts;
  for (Sitter& sitter : _sitters) {
    const Outcome& outcome = outcomes[sitter.seat];
    std::int64_t share = shares[sitter.seat];
    parts.push_back({sitter.Id(), share, outcome.type});
    sitter.timer.reset();
    sitter.asked = _number + 1;
    sitter.place = outcome.place;
    sitter.revenue = static_cast<int>(share - Stake());
    data::PlayerResultData result;
    result.Id = sitter.Id();
    result.Type = outcome.type;
    result.Place = outcome.place;
    result.Revenue = *sitter.revenue;
    result.Name = sitter.card.Name;
    result.AvatarUrl = sitter.card.AvatarUrl;
    result.LeagueId = sitter.card.LeagueId;
    result.ProfileStatusId = sitter.card.ProfileStatusId;
    result.CityId = sitter.card.CityId;
    result.TrophyTier = sitter.card.TrophyTier;
    _gameOver->PlayerResults->push_back(result);
  }
  _service.stakes.PayOut(id, parts);
  CountForLeagues();
  _pauseEnd += ResultsTime * _service.situation.RoomPause;
}

/// The more players are behind somebody, and the higher the stakes, the more points that brings.
void Room::CountForLeagues() {
  auto stake = std::ranges::find(_config.Bets, _bet, &data::BetConfig::Bet) - _config.Bets.begin();
  for (const Sitter& sitter : _sitters) {
    auto behind = std::ranges::count_if(_sitters, [&](const Sitter& other) { return other.place > sitter.place; });
    _service.leagues.Score(sitter.Id(), sitter.revenue > 0 ? behind * (10 + 5 * stake) : 0);
  }
}

void Room::ClearTable() {
  _match.reset();
  _gameOver.reset();
  _gameId.clear();
  _bet = _usualBet;
  std::erase_if(_sitters, &Sitter::hasLeft);
  for (Sitter& sitter : _sitters) {
    sitter.revenue.reset();
    sitter.place.reset();
    sitter.card = _service.accounts.GetCard(sitter.Id());
  }
  WaitForPlayers();
  SendAwayBankrupt();
  if (!BeginChecking()) {
    Change();
  }
}

// Time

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
