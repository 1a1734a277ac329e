#include "domino_match.h"

#include <algorithm>
#include <limits>

#include "domino_scores.h"
#include "util/result_keys.h"

namespace service {

namespace {

namespace Keys = client::ResultKeys;

constexpr int HighestNumber = 6;

// What the clients have no words for, because their tables offer no such move.
constexpr const char* TileDoesNotFit = "tile_does_not_fit";
constexpr const char* PlayerStateIsNotBoneyardDrawer = "player_state_is_not_boneyard_drawer";
constexpr const char* BoneyardSlotIsEmpty = "boneyard_slot_is_empty";

// What clients show, and for how many seconds.
constexpr double DealingTiles = 1.5;
constexpr double LayingTile = 0.8;
constexpr double Scoring = 2.3;
constexpr double Drawing = 0.4;
constexpr double Passing = 1.5;
constexpr double EndingRound = 8;  // all hands, and what they bring
constexpr double Results = 2;      // of a round

/// The higher, the sooner a tile begins the game. In Classic and All Fives that is the highest double, in Goat 1|1 and
/// then the next higher, 0|0 being the last; without doubles it is the heaviest tile, or the lightest.
std::pair<bool, int> RankAsFirst(const data::DominoTileSchema& tile, data::DominoGameMode mode) {
  int sum = tile.Sum();
  return {tile.IsDouble(), mode != data::DominoGameMode::Goat ? sum : -(sum ? sum : 2 * HighestNumber + 1)};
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
  _pause = LayingTile;

  data::DominoTeamSchema& team = _table.Teams[player.TeamNumber];
  if (_settings.Mode == data::DominoGameMode::AllFives) {
    int points = data::CountFives(_line.SumOfEnds());
    AddPoints(team, points);
    _pause += points ? Scoring : 0;
  }
  if (player.IsHandEmpty()) {
    EndRound();
  } else if (team.Score >= _settings.TargetScore) {
    _table.IsLastRound = true;
    player.State = PlayerState::Cuckold;
  } else if (IsBlocked()) {
    EndRound();
  } else {
    GiveTurn((seat + 1) % _settings.Seats);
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
  _missing[seat] = _line.OpenNumbers();  // but for a tile that fits, which he will lay now
  _pause = Drawing;
  GiveTurn(seat);
  return "";
}

void DominoMatch::GiveTurn(int seat) {
  _turn = seat;
  for (data::DominoRoomPlayerGameData& player : _players) {
    player.State = PlayerState::Cuckold;
  }
  data::DominoRoomPlayerGameData& player = _players[seat];
  if (std::ranges::any_of(*player.Hand, [this](const Tile& tile) { return _line.Fits(tile); })) {
    player.State = PlayerState::Attacker;
    return;
  }
  _missing[seat] |= _line.OpenNumbers();
  if (_boneyard.empty()) {
    player.State = PlayerState::Passer;
    _pause += Passing;
  } else {
    player.State = PlayerState::BoneyardDrawer;
  }
}

std::vector<int> DominoMatch::Acting() const {
  PlayerState state = _players[_turn].State;
  bool isActing =
      state == PlayerState::Leader || state == PlayerState::Attacker || state == PlayerState::BoneyardDrawer;
  return isActing ? std::vector{_turn} : std::vector<int>();
}

// Rounds

void DominoMatch::BeginRound() {
  _line = DominoLine(_settings.Mode);
  _missing.assign(_settings.Seats, 0);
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
    _players[seat].State = seat == _turn ? PlayerState::Leader : PlayerState::Cuckold;
  }
  _pause = DealingTiles;
}

/// Seven tiles each, and five where more than two play alone, so that there is something to draw.
void DominoMatch::Deal() {
  _boneyard.clear();
  for (int first = 0; first <= HighestNumber; ++first) {
    for (int second = first; second <= HighestNumber; ++second) {
      _boneyard.push_back({.FirstEnd = first, .SecondEnd = second});
    }
  }
  _random.Shuffle(_boneyard);
  int size = _table.Teams.size() > 2 ? 5 : 7;
  for (data::DominoRoomPlayerGameData& player : _players) {
    player.HandSize = size;
    player.Hand.emplace(_boneyard.end() - size, _boneyard.end());
    _boneyard.resize(_boneyard.size() - size);
  }
  _table.Boneyard.assign(_boneyard.size(), {});
}

void DominoMatch::FindFirstLead() {
  for (int seat = 0; seat < _settings.Seats; ++seat) {
    for (const Tile& tile : *_players[seat].Hand) {
      if (!_firstLead || RankAsFirst(tile, _settings.Mode) > RankAsFirst(*_firstLead, _settings.Mode)) {
        _firstLead = tile;
        _turn = seat;
      }
    }
  }
}

void DominoMatch::AddPoints(data::DominoTeamSchema& team, int points) {
  team.Score += points;
  team.RoundScore += points;
}

/// Nobody draws when that can't help any more.
bool DominoMatch::IsBlocked() const {
  auto fits = [this](const Tile& tile) { return _line.Fits(tile); };
  return std::ranges::none_of(_boneyard, fits) &&
         std::ranges::none_of(_players, [&](const auto& player) { return std::ranges::any_of(*player.Hand, fits); });
}

void DominoMatch::EndRound() {
  DominoRoundScore score = CountRound(_settings.Mode, _players);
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
  if (!_players[_turn].IsHandEmpty()) {
    _turn = FindLightestWinner();
  }
  _pause += EndingRound + (_table.IsLastRound ? 0 : Results);  // which the clients show when the game is over
}

/// In Goat the points of a round that nobody has won go to the winner of the next one.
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

bool DominoMatch::GoOn() {
  if (_result || !Acting().empty()) {
    return false;
  }
  _pause = 0;
  if (_players[_turn].State == PlayerState::Passer) {
    GiveTurn((_turn + 1) % _settings.Seats);
  } else if (_table.IsLastRound) {
    End(data::GameOverOutcome::Normal, RankByPoints());
  } else {
    BeginRound();
  }
  return true;
}

// The end

/// The winner takes all: the others have lost, whatever their places are.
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
  auto winners = std::ranges::count_if(_players, [&](const auto& player) { return player.TeamNumber != team; });
  std::vector<Outcome> result;
  for (const data::DominoRoomPlayerGameData& player : _players) {
    result.push_back(player.TeamNumber == team ? Outcome{Type::BetReturn, static_cast<int>(winners) + 1}
                                               : Outcome{Type::Win, 1});
  }
  result[seat] = {isTimeout ? Type::Timeout : Type::Surrender, static_cast<int>(_players.size())};
  End(isTimeout ? data::GameOverOutcome::Timeout : data::GameOverOutcome::Surrender, std::move(result));
}

void DominoMatch::End(data::GameOverOutcome howItEnded, std::vector<Outcome> result) {
  _howItEnded = howItEnded;
  _result = std::move(result);
  for (data::DominoRoomPlayerGameData& player : _players) {
    player.State = PlayerState::Finisher;
  }
  for (data::DominoTeamSchema& team : _table.Teams) {
    team.State = data::DominoRoomTeamGameplayState::Finishers;
  }
  _pause = howItEnded == data::GameOverOutcome::Normal ? Results : 0;
}

// What is seen

data::DominoRoomGameData DominoMatch::ShowTable(int receiver) const {
  data::DominoRoomGameData table = _table;
  table.Table = _line.Tiles();
  if (receiver >= 0 && _players[receiver].State == PlayerState::BoneyardDrawer) {
    auto last = std::ranges::find_if(_boneyard, [this](const Tile& tile) { return _line.Fits(tile); });
    table.BoneyardFate.assign(_boneyard.begin(), last == _boneyard.end() ? last : last + 1);
  }
  return table;
}

data::DominoRoomPlayerGameData DominoMatch::ShowSeat(int seat, int receiver) const {
  data::DominoRoomPlayerGameData player = _players[seat];
  if (seat != receiver && _table.State != data::DominoRoomGameplayState::RoundFinished) {
    player.Hand.reset();
  } else if (player.State == PlayerState::Leader) {
    for (Tile& tile : *player.Hand) {
      tile.CanBeLeadTile = CanLead(tile);
    }
  }
  return player;
}

// Opponents

bool DominoMatch::Play(int seat, DominoMove (DominoOpponent::*choose)(core::Random&) const, core::Random& random) {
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
    players.push_back(ShowSeat(other, seat));
  }
  DominoMove move = (DominoOpponent(_settings.Mode, _line, players, _missing, seat).*choose)(random);
  return (move.index ? Attack(seat, move.tile, *move.index) : Lead(seat, move.tile)).empty();
}

}  // namespace service
