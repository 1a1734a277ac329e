// The part of Room that runs a game, from the deal until the bets are paid out and the table is cleared.

#include <algorithm>

#include "room.h"
#include "service/leagues/league_rules.h"
#include "service/service.h"
#include "util/result_keys.h"

namespace service {

namespace {

namespace Keys = client::ResultKeys;

using PlayerState = Room::PlayerState;

constexpr double GameResultsSeconds = 6.5;  // how long clients show the results

}  // namespace

void Room::StartGame() {
  const std::optional<int>& seed = _service.settings.Seed;
  _random = seed ? core::Random(*seed) : core::Random();
  _match = MakeMatch(_random);
  _state = State::Gameplay;
  _gameId = core::NewId();
  _nextHigherBet.reset();
  _hasStartedGame = true;
  for (RoomPlayer& roomPlayer : _players) {
    roomPlayer.state = PlayerState::Gameplay;
    ResetMissedTurns(roomPlayer.Id());
  }
  UpdateAfterMove();
}

void Room::Play(std::int64_t player, const Move& move) {
  ApplyMove(player, move);
  ResetMissedTurns(player);
  UpdateAfterMove();
}

void Room::PlayOutOfTurn(std::int64_t player, const Move& move) {
  ApplyMove(player, move);
  BroadcastUpdate();
}

void Room::ApplyMove(std::int64_t player, const Move& move) {
  const RoomPlayer& roomPlayer = Get(player);
  if (!_match || _gameOver) {
    throw ApiError(Keys::RoomStateIsNotGameplay);
  }
  std::string errorKey = move(*_match, roomPlayer.seat);
  if (!errorKey.empty()) {
    throw ApiError(errorKey);
  }
}

bool Room::PlayFor(std::int64_t player, bool isCareless) {
  if (!_match || _gameOver) {
    return false;
  }
  int seat = Get(player).seat;
  bool hasMoved = isCareless ? _match->PlayCarelessly(seat, _random) : _match->PlayFor(seat, _random);
  if (!hasMoved) {
    return false;
  }
  ResetMissedTurns(player);
  UpdateAfterMove();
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
    match.Leave(seat, /*isTimeout=*/false);
    return NoError;
  });
}

void Room::UpdateAfterMove() {
  double pauseSeconds = _match->PauseSeconds() * _service.settings.PauseFactor;  // while clients show the move
  _pauseEnd = _time + pauseSeconds;
  RestartTurnTimers(pauseSeconds);
  if (auto outcomes = _match->Result()) {
    EndGame(*outcomes);
  }
  OnMove();  // first, because it can change what the update contains
  BroadcastUpdate();
  if (_gameOver) {
    OnGameOver();
  }
}

/// Starts the timers of all players who have to act, and stops all other timers.
void Room::RestartTurnTimers(double pauseSeconds) {
  std::vector<int> activeSeats = _match->ActiveSeats();
  for (RoomPlayer& roomPlayer : _players) {
    roomPlayer.timer.reset();
    roomPlayer.autoPlayTime.reset();
    bool isActive = std::ranges::find(activeSeats, roomPlayer.seat) != activeSeats.end();
    if (isActive) {
      SetTimer(roomPlayer, pauseSeconds, _service.settings.TurnTime);
      UpdateAutoPlay(roomPlayer);
    } else {
      roomPlayer.hasTimedOut = false;  // only now, because the rest of a missed turn is played automatically
    }
  }
}

/// Schedules an automatic move if waiting for a human is pointless. Otherwise cancels it.
void Room::UpdateAutoPlay(RoomPlayer& roomPlayer) {
  bool canBeSkipped = !roomPlayer.isConnected && _match->CanPass(roomPlayer.seat);
  bool needsAutoPlay = roomPlayer.hasTimedOut || canBeSkipped || _match->CanOnlyPass(roomPlayer.seat);
  if (needsAutoPlay && !roomPlayer.isBot) {
    roomPlayer.autoPlayTime = std::max(_time, _pauseEnd) + _random.Number(1, 2.5F) * _service.settings.BotDelayFactor;
  } else {
    roomPlayer.autoPlayTime.reset();
  }
}

void Room::FinishGame() {
  while (_match && !_gameOver) {
    std::vector<int> activeSeats = _match->ActiveSeats();
    auto bot = std::ranges::find_if(activeSeats, [this](int seat) { return _players[seat].isBot; });
    bool hasBotMoved = bot != activeSeats.end() && _match->PlayFor(*bot, _random);
    bool hasChanged = hasBotMoved || _match->ContinueAfterPause();
    if (!hasChanged) {
      return;  // a human has to act
    }
    UpdateAfterMove();
  }
}

void Room::EndGame(const std::vector<Outcome>& outcomes) {
  _gameOver = {.PlayerResults = std::vector<data::PlayerResultData>(), .Outcome = _match->EndReason()};
  std::vector<std::int64_t> shares = SplitPot(outcomes, EntryFee());
  std::vector<Pots::Payout> payouts;
  for (RoomPlayer& roomPlayer : _players) {
    const Outcome& outcome = outcomes[roomPlayer.seat];
    std::int64_t share = shares[roomPlayer.seat];
    payouts.push_back({roomPlayer.Id(), share, outcome.type});
    roomPlayer.timer.reset();
    Prompt(roomPlayer);  // makes the bots decide whether to leave
    roomPlayer.place = outcome.place;
    roomPlayer.revenue = static_cast<int>(share - EntryFee());
  }
  _service.pots.PayOut(id, payouts);
  for (const RoomPlayer& roomPlayer : _players) {
    _service.globalChat.OnGameCounted(roomPlayer.Id());  // PayOut has counted the game, which can unlock the chat
  }
  AwardLeaguePoints(outcomes);
  FillPlayerResults(outcomes);
  _pauseEnd += GameResultsSeconds * _service.settings.PauseFactor;
}

void Room::AwardLeaguePoints(const std::vector<Outcome>& outcomes) {
  auto betIndex = std::ranges::find(_config.Bets, _bet, &data::BetConfig::Bet) - _config.Bets.begin();
  std::vector<std::int64_t> beatenCounts = CountBeatenPlayers(outcomes);
  for (RoomPlayer& roomPlayer : _players) {
    // Called for all players, because even without points, their first game of a season adds them to a leaderboard.
    _service.leagues.AddPoints(roomPlayer.Id(), WinPoints(beatenCounts[roomPlayer.seat], betIndex));
    // The player may have moved to another league.
    roomPlayer.publicInfo = _service.accounts.GetPublicInfo(roomPlayer.Id());
  }
}

void Room::FillPlayerResults(const std::vector<Outcome>& outcomes) {
  for (const RoomPlayer& roomPlayer : _players) {
    data::PlayerResultData& result = _gameOver->PlayerResults->emplace_back();
    roomPlayer.FillPlayerInfo(result);
    result.Type = outcomes[roomPlayer.seat].type;
    result.Place = *roomPlayer.place;
    result.Revenue = *roomPlayer.revenue;
  }
}

void Room::ClearTable() {
  _match.reset();
  _gameOver.reset();
  _gameId.clear();
  std::erase_if(_players, [](const RoomPlayer& roomPlayer) { return roomPlayer.hasLeft; });
  for (RoomPlayer& roomPlayer : _players) {
    roomPlayer.revenue.reset();
    roomPlayer.place.reset();
    roomPlayer.publicInfo = _service.accounts.GetPublicInfo(roomPlayer.Id());
  }
  ResetToWaiting();
  KickBankruptPlayers();
  KickUnavailablePlayers();  // before the others are asked to get ready
  StartReadyCheck();
  BroadcastUpdate();
}

}  // namespace service
