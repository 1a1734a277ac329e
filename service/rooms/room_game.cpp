// The game at a table, from the first deal until everybody has his share and the table is cleared.

#include <algorithm>

#include "room.h"
#include "service/leagues/league_rules.h"
#include "service/service.h"
#include "util/result_keys.h"

namespace service {

namespace {

namespace Keys = client::ResultKeys;

using PlayerState = Room::PlayerState;

constexpr double ResultsTime = 6.5;  // in seconds, in which the clients show them

}  // namespace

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
  std::vector<Pots::Part> parts;
  for (Sitter& sitter : _sitters) {
    const Outcome& outcome = outcomes[sitter.seat];
    std::int64_t share = shares[sitter.seat];
    parts.push_back({sitter.Id(), share, outcome.type});
    sitter.timer.reset();
    sitter.asked = _number + 1;
    sitter.place = outcome.place;
    sitter.revenue = static_cast<int>(share - Stake());
  }
  _service.pots.PayOut(id, parts);
  CountForLeagues();
  for (const Sitter& sitter : _sitters) {
    data::PlayerResultData& result = _gameOver->PlayerResults->emplace_back();
    sitter.Introduce(result);
    result.Type = outcomes[sitter.seat].type;
    result.Place = *sitter.place;
    result.Revenue = *sitter.revenue;
  }
  _pauseEnd += ResultsTime * _service.situation.RoomPause;
}

void Room::CountForLeagues() {
  auto stake = std::ranges::find(_config.Bets, _bet, &data::BetConfig::Bet) - _config.Bets.begin();
  for (Sitter& sitter : _sitters) {
    auto behind = std::ranges::count_if(_sitters, [&](const Sitter& other) { return other.place > sitter.place; });
    _service.leagues.Score(sitter.Id(), sitter.revenue > 0 ? PointsOfVictory(behind, stake) : 0);
    sitter.card = _service.accounts.GetCard(sitter.Id());  // who has risen is in another league
  }
}

void Room::ClearTable() {
  _match.reset();
  _gameOver.reset();
  _gameId.clear();
  _bet = _usualBet;
  std::erase_if(_sitters, [](const Sitter& sitter) { return sitter.hasLeft; });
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

}  // namespace service
