#include "domino_match.h"

#include <algorithm>
#include <limits>

#include "domino_scores.h"
#include "util/result_keys.h"

namespace service {

namespace {

namespace Keys = client::ResultKeys;

constexpr int MaxNumber = 6;

// Clients have no texts for these errors, because their tables don't offer such moves.
constexpr const char* TileDoesNotFit = "tile_does_not_fit";
constexpr const char* PlayerStateIsNotBoneyardDrawer = "player_state_is_not_boneyard_drawer";
constexpr const char* BoneyardSlotIsEmpty = "boneyard_slot_is_empty";

// How long clients take to show each event.
constexpr double DealTilesSeconds = 1.5;
constexpr double LayTileSeconds = 0.8;
constexpr double ScoreSeconds = 2.3;
constexpr double DrawTileSeconds = 0.4;
constexpr double PassSeconds = 1.5;
constexpr double RoundEndSeconds = 8;  // to show all hands and their points
constexpr double ResultsSeconds = 2;   // to show the results of a round, in seconds

/// The tile with the highest priority starts the game. In Classic and All Fives, that is the highest double. In Goat,
/// it is 1|1, then the next higher ones, and 0|0 last. If nobody has a double, the heaviest tile starts, or in Goat the
/// lightest.
std::pair<bool, int> LeadPriority(const data::DominoTileSchema& tile, data::DominoGameMode mode) {
  int sum = tile.Sum();
  return {tile.IsDouble(), mode != data::DominoGameMode::Goat ? sum : -(sum ? sum : 2 * MaxNumber + 1)};
}

}  // namespace

DominoMatch::DominoMatch(const data::DominoSettings& settings, core::Random& random)
    : _settings(settings),
      _random(random.Integer(0, std::numeric_limits<int>::max())),
      _players(settings.Seats),
      _line(settings.Mode) {
  bool isInPairs = settings.TeamSize == data::TeamSize::Duo;
  _table.Teams.resize(isInPairs ? 2 : settings.Seats);
  for (int team = 0; team < std::ssize(_table.Teams); ++team) {
    _table.Teams[team].TeamNumber = team;
  }
  for (int seat = 0; seat < settings.Seats; ++seat) {
    _players[seat].TeamNumber = seat % static_cast<int>(_table.Teams.size());
  }
  BeginRound();
}

// Moves

std::string DominoMatch::Lead(int seat, const Tile& tile) { return TryToLay(seat, PlayerState::Leader, tile, {}); }

std::string DominoMatch::Attack(int seat, const Tile& tile, int tableIndex) {
  return TryToLay(seat, PlayerState::Attacker, tile, tableIndex);
}

std::string DominoMatch::TryToLay(int seat, PlayerState state, const Tile& tile, std::optional<int> index) {
  const data::DominoRoomPlayerGameData& player = _players[seat];
  if (player.State != state) {
    return Keys::PlayerStateIsNotAttacker;
  }
  if (std::ranges::find(*player.Hand, tile) == player.Hand->end()) {
    return Keys::AttackCardDoesNotExist;
  }
  if (index ? !_line.Fits(tile, *index) : !CanLead(tile)) {
    return TileDoesNotFit;
  }
  Lay(seat, {.FirstEnd = tile.FirstEnd, .SecondEnd = tile.SecondEnd}, index);
  return "";
}

void DominoMatch::Lay(int seat, const Tile& tile, std::optional<int> index) {
  data::DominoRoomPlayerGameData& player = _players[seat];
  _line.Lay(tile, index);
  std::erase(*player.Hand, tile);
  --player.HandSize;
  _firstLead.reset();
  _pauseSeconds = LayTileSeconds;

  data::DominoTeamSchema& team = _table.Teams[player.TeamNumber];
  if (_settings.Mode == data::DominoGameMode::AllFives) {
    int points = data::ScoreOpenEnds(_line.SumOfEnds());
    AddPoints(team, points);
    _pauseSeconds += points ? ScoreSeconds : 0;
  }
  if (player.IsHandEmpty()) {
    EndRound();
  } else if (team.Score >= _settings.TargetScore) {
    _table.IsLastRound = true;
    player.State = PlayerState::Cuckold;
  } else if (IsBlocked()) {
    EndRound();
  } else {
    StartTurn((seat + 1) % _settings.Seats);
  }
}

std::string DominoMatch::DrawBoneyard(int seat, int slot) {
  data::DominoRoomPlayerGameData& player = _players[seat];
  if (player.State != PlayerState::BoneyardDrawer) {
    return PlayerStateIsNotBoneyardDrawer;
  }
  if (slot < 0 || slot >= std::ssize(_table.Boneyard) || _table.Boneyard[slot].IsEmpty) {
    return BoneyardSlotIsEmpty;
  }
  _table.Boneyard[slot].IsEmpty = true;
  player.Hand->push_back(_boneyard.front());
  ++player.HandSize;
  _boneyard.erase(_boneyard.begin());
  // Only the open numbers are still known to be missing. If the new tile has one of them, the player has to lay it
  // next.
  _missingNumbers[seat] = _line.OpenNumbers();
  _pauseSeconds = DrawTileSeconds;
  StartTurn(seat);
  return "";
}

void DominoMatch::StartTurn(int seat) {
  _turnSeat = seat;
  for (data::DominoRoomPlayerGameData& player : _players) {
    player.State = PlayerState::Cuckold;
  }
  data::DominoRoomPlayerGameData& player = _players[seat];
  if (std::ranges::any_of(*player.Hand, [this](const Tile& tile) { return _line.Fits(tile); })) {
    player.State = PlayerState::Attacker;
    return;
  }
  _missingNumbers[seat] |= _line.OpenNumbers();
  if (_boneyard.empty()) {
    player.State = PlayerState::Passer;
    _pauseSeconds += PassSeconds;
  } else {
    player.State = PlayerState::BoneyardDrawer;
  }
}

std::vector<int> DominoMatch::ActiveSeats() const {
  PlayerState state = _players[_turnSeat].State;
  bool isActing =
      state == PlayerState::Leader || state == PlayerState::Attacker || state == PlayerState::BoneyardDrawer;
  return isActing ? std::vector{_turnSeat} : std::vector<int>();
}

// Rounds

void DominoMatch::BeginRound() {
  _line = DominoLine(_settings.Mode);
  _missingNumbers.assign(_settings.Seats, 0);
  _table.State = data::DominoRoomGameplayState::OneAttacks;
  for (data::DominoTeamSchema& team : _table.Teams) {
    team.RoundScore = 0;
    team.State = data::DominoRoomTeamGameplayState::Gameplay;
  }
  Deal();
  if (++_table.RoundNumber == 1) {
    FindFirstLead();
  }
  for (int seat = 0; seat < _settings.Seats; ++seat) {
    _players[seat].State = seat == _turnSeat ? PlayerState::Leader : PlayerState::Cuckold;
  }
  _pauseSeconds = DealTilesSeconds;
}

/// Deals seven tiles to each player, or five if more than two play alone, so that some are left to draw.
void DominoMatch::Deal() {
  _boneyard.clear();
  for (int first = 0; first <= MaxNumber; ++first) {
    for (int second = first; second <= MaxNumber; ++second) {
      _boneyard.push_back({.FirstEnd = first, .SecondEnd = second});
    }
  }
  _random.Shuffle(_boneyard);
  int handSize = _table.Teams.size() > 2 ? 5 : 7;
  for (data::DominoRoomPlayerGameData& player : _players) {
    player.HandSize = handSize;
    player.Hand.emplace(_boneyard.end() - handSize, _boneyard.end());
    _boneyard.resize(_boneyard.size() - handSize);
  }
  _table.Boneyard.assign(_boneyard.size(), {});
}

void DominoMatch::FindFirstLead() {
  for (int seat = 0; seat < _settings.Seats; ++seat) {
    for (const Tile& tile : *_players[seat].Hand) {
      if (!_firstLead || LeadPriority(tile, _settings.Mode) > LeadPriority(*_firstLead, _settings.Mode)) {
        _firstLead = tile;
        _turnSeat = seat;
      }
    }
  }
}

void DominoMatch::AddPoints(data::DominoTeamSchema& team, int points) {
  team.Score += points;
  team.RoundScore += points;
}

/// True if no tile fits any more, not even one in the boneyard.
bool DominoMatch::IsBlocked() const {
  auto fits = [this](const Tile& tile) { return _line.Fits(tile); };
  return std::ranges::none_of(_boneyard, fits) &&
         std::ranges::none_of(_players, [&](const auto& player) { return std::ranges::any_of(*player.Hand, fits); });
}

void DominoMatch::EndRound() {
  DominoRoundScore score = ScoreRound(_settings.Mode, _players);
  _table.State = data::DominoRoomGameplayState::RoundFinished;
  for (data::DominoTeamSchema& team : _table.Teams) {
    bool hasWon = score.winners.contains(team.TeamNumber);
    team.State =
        hasWon ? data::DominoRoomTeamGameplayState::RoundWinners : data::DominoRoomTeamGameplayState::RoundFinishers;
    AddPoints(team, hasWon ? score.points : 0);
    _table.IsLastRound = _table.IsLastRound || team.Score >= _settings.TargetScore;
  }
  for (data::DominoRoomPlayerGameData& player : _players) {
    player.State = score.winners.contains(player.TeamNumber) ? PlayerState::RoundWinner : PlayerState::RoundFinisher;
  }
  FreezePoints(score.winners.size() > 1);
  if (!_players[_turnSeat].IsHandEmpty()) {
    _turnSeat = FindLightestWinner();
  }
  _pauseSeconds +=
      RoundEndSeconds + (_table.IsLastRound ? 0 : ResultsSeconds);  // after the last round, End() adds this pause
}

/// In Goat, the points of a drawn round go to the winner of the next one.
void DominoMatch::FreezePoints(bool isDraw) {
  for (data::DominoTeamSchema& team : _table.Teams) {
    team.FrozenScore = 0;
  }
  for (data::DominoRoomPlayerGameData& player : _players) {
    bool isFrozen = isDraw && _settings.Mode == data::DominoGameMode::Goat;
    player.FrozenScore = isFrozen ? player.FrozenScore + CountPips(player) : 0;
    _table.Teams[player.TeamNumber].FrozenScore += player.FrozenScore;
  }
}

int DominoMatch::FindLightestWinner() const {
  auto rank = [](const data::DominoRoomPlayerGameData& player) {
    return std::pair(player.State != PlayerState::RoundWinner, CountPips(player));
  };
  return static_cast<int>(std::ranges::min_element(_players, {}, rank) - _players.begin());
}

bool DominoMatch::Advance() {
  if (_result || !ActiveSeats().empty()) {
    return false;
  }
  _pauseSeconds = 0;
  if (_players[_turnSeat].State == PlayerState::Passer) {
    StartTurn((_turnSeat + 1) % _settings.Seats);
  } else if (_table.IsLastRound) {
    End(data::GameOverOutcome::Normal, RankByPoints());
  } else {
    BeginRound();
  }
  return true;
}

// End of the game

/// Only the first place wins. Everybody else loses, whatever their place.
std::vector<Outcome> DominoMatch::RankByPoints() const {
  std::vector<Outcome> result;
  for (const data::DominoRoomPlayerGameData& player : _players) {
    auto isBetter = [&](const data::DominoRoomPlayerGameData& other) {
      return _table.Teams[other.TeamNumber].Score > _table.Teams[player.TeamNumber].Score;
    };
    auto place = static_cast<int>(std::ranges::count_if(_players, isBetter)) + 1;
    result.push_back({place == 1 ? data::PlayerGameResultType::Win : data::PlayerGameResultType::Lose, place});
  }
  return result;
}

void DominoMatch::Leave(int seat, bool isTimeout) {
  if (_result) {
    return;
  }
  using Type = data::PlayerGameResultType;
  int team = _players[seat].TeamNumber;
  auto winnerCount = std::ranges::count_if(_players, [&](const auto& player) { return player.TeamNumber != team; });
  std::vector<Outcome> result;
  for (const data::DominoRoomPlayerGameData& player : _players) {
    result.push_back(player.TeamNumber == team ? Outcome{Type::BetReturn, static_cast<int>(winnerCount) + 1}
                                               : Outcome{Type::Win, 1});
  }
  result[seat] = {isTimeout ? Type::Timeout : Type::Surrender, static_cast<int>(_players.size())};
  End(isTimeout ? data::GameOverOutcome::Timeout : data::GameOverOutcome::Surrender, std::move(result));
}

void DominoMatch::End(data::GameOverOutcome endReason, std::vector<Outcome> result) {
  _endReason = endReason;
  _result = std::move(result);
  for (data::DominoRoomPlayerGameData& player : _players) {
    player.State = PlayerState::Finisher;
  }
  for (data::DominoTeamSchema& team : _table.Teams) {
    team.State = data::DominoRoomTeamGameplayState::Finishers;
  }
  _pauseSeconds = endReason == data::GameOverOutcome::Normal ? ResultsSeconds : 0;
}

// Views of the players

data::DominoRoomGameData DominoMatch::GetTableView(int viewer) const {
  data::DominoRoomGameData table = _table;
  table.Table = _line.Tiles();
  if (viewer >= 0 && _players[viewer].State == PlayerState::BoneyardDrawer) {
    auto lastDrawn = std::ranges::find_if(_boneyard, [this](const Tile& tile) { return _line.Fits(tile); });
    table.BoneyardFate.assign(_boneyard.begin(), lastDrawn == _boneyard.end() ? lastDrawn : lastDrawn + 1);
  }
  return table;
}

data::DominoRoomPlayerGameData DominoMatch::GetSeatView(int seat, int viewer) const {
  data::DominoRoomPlayerGameData player = _players[seat];
  if (seat != viewer && _table.State != data::DominoRoomGameplayState::RoundFinished) {
    player.Hand.reset();
  } else if (player.State == PlayerState::Leader) {
    for (Tile& tile : *player.Hand) {
      tile.CanBeLeadTile = CanLead(tile);
    }
  }
  return player;
}

// Bots

bool DominoMatch::Play(int seat, DominoMove (DominoBot::*choose)(core::Random&) const, core::Random& random) {
  PlayerState state = _players[seat].State;
  if (state == PlayerState::BoneyardDrawer) {
    int slot = 0;
    do {
      slot = random.Integer(0, static_cast<int>(_table.Boneyard.size()));
    } while (_table.Boneyard[slot].IsEmpty);
    return DrawBoneyard(seat, slot).empty();
  }
  if (state != PlayerState::Leader && state != PlayerState::Attacker) {
    return false;
  }
  std::vector<data::DominoRoomPlayerGameData> players;
  for (int other = 0; other < _settings.Seats; ++other) {
    players.push_back(GetSeatView(other, seat));
  }
  DominoMove move = (DominoBot(_settings.Mode, _line, players, _missingNumbers, seat).*choose)(random);
  return (move.index ? Attack(seat, move.tile, *move.index) : Lead(seat, move.tile)).empty();
}

}  // namespace service
