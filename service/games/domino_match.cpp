#include "domino_match.h"

#include <algorithm>
#include <limits>

#include "domino_scores.h"
#include "util/result_keys.h"

namespace service {

namespace {

namespace Keys = client::ResultKeys;

// Clients prevent these errors, so they have no messages for them.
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
constexpr double ResultsSeconds = 2;   // to show the results of a round

/// Returns the priority of a tile for the first move of the game. The highest double has the highest priority. In Goat
/// mode, 1|1 comes first, followed by 2|2 and so on, and 0|0 comes last. If nobody has a double, the heaviest tile
/// starts, or in Goat mode the lightest.
std::pair<bool, int> LeadPriority(const data::DominoTileSchema& tile, data::DominoGameMode mode) {
  if (mode != data::DominoGameMode::Goat) {
    return {tile.IsDouble(), tile.Sum()};
  }
  constexpr int LowestPriority = -13;  // below that of 6|6
  return {tile.IsDouble(), tile.Sum() == 0 ? LowestPriority : -tile.Sum()};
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

std::string DominoMatch::LayTile(int seat, const Tile& tile, int tableIndex) {
  return TryToLay(seat, PlayerState::Attacker, tile, tableIndex);
}

std::string DominoMatch::TryToLay(int seat, PlayerState requiredState, Tile tile, std::optional<int> index) {
  tile.CanBeLeadTile.reset();  // clients send it back, but it doesn't belong on the table
  const data::DominoRoomPlayerGameData& player = _players[seat];
  if (player.State != requiredState) {
    return Keys::PlayerStateIsNotAttacker;
  }
  if (std::ranges::find(*player.Hand, tile) == player.Hand->end()) {
    return Keys::AttackCardDoesNotExist;
  }
  bool canBeLaid = index ? _line.Fits(tile, *index) : CanLead(tile);
  if (!canBeLaid) {
    return TileDoesNotFit;
  }
  Lay(seat, tile, index);
  return "";
}

void DominoMatch::Lay(int seat, const Tile& tile, std::optional<int> index) {
  data::DominoRoomPlayerGameData& player = _players[seat];
  _line.Lay(tile, index);
  std::erase(*player.Hand, tile);
  --player.HandSize;
  _openingTile.reset();
  _pauseSeconds = LayTileSeconds;
  if (_settings.Mode == data::DominoGameMode::AllFives) {
    int points = data::ScoreOpenEnds(_line.SumOfEnds());
    AddPoints(_table.Teams[player.TeamNumber], points);
    _pauseSeconds += points > 0 ? ScoreSeconds : 0;
  }
  EndTurn(seat);
}

void DominoMatch::EndTurn(int seat) {
  data::DominoRoomPlayerGameData& player = _players[seat];
  bool hasReachedTarget = _table.Teams[player.TeamNumber].Score >= _settings.TargetScore;
  if (player.IsHandEmpty()) {
    EndRound();
  } else if (hasReachedTarget) {  // only in All Fives mode; the hands no longer count
    _table.IsLastRound = true;
    FinishPlayers();
  } else if (IsBlocked()) {
    EndRound();
  } else {
    StartTurn((seat + 1) % _settings.Seats);
  }
}

/// Called as soon as the game is decided. Players may then leave, and ContinueAfterPause() ends the game after the
/// pause, because nobody has to act.
void DominoMatch::FinishPlayers() {
  for (data::DominoRoomPlayerGameData& player : _players) {
    player.State = PlayerState::Finisher;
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
  Tile nextTile = _boneyard.front();  // regardless of the slot that the player has selected
  _boneyard.erase(_boneyard.begin());
  player.Hand->push_back(nextTile);
  ++player.HandSize;
  // The new tile may have any number. If it has an open one, the player lays it next, so the rest of the hand still has
  // none of these.
  _numbersNotInHand[seat] = _line.OpenNumbers();
  _pauseSeconds = DrawTileSeconds;
  StartTurn(seat);
  return "";
}

void DominoMatch::StartTurn(int seat) {
  _turnSeat = seat;
  for (data::DominoRoomPlayerGameData& player : _players) {
    player.State = WaitingState;
  }
  data::DominoRoomPlayerGameData& player = _players[seat];
  if (std::ranges::any_of(*player.Hand, [this](const Tile& tile) { return _line.Fits(tile); })) {
    player.State = PlayerState::Attacker;
    return;
  }
  _numbersNotInHand[seat] |= _line.OpenNumbers();
  if (_boneyard.empty()) {
    player.State = PlayerState::Passer;
    _pauseSeconds += PassSeconds;
  } else {
    player.State = PlayerState::BoneyardDrawer;
  }
}

std::vector<int> DominoMatch::ActiveSeats() const {
  PlayerState state = _players[_turnSeat].State;
  if (state == PlayerState::Leader || state == PlayerState::Attacker || state == PlayerState::BoneyardDrawer) {
    return {_turnSeat};
  }
  return {};  // also for a player who has to pass, because ContinueAfterPause() does that
}

// Rounds

void DominoMatch::BeginRound() {
  _line = DominoLine(_settings.Mode);
  _numbersNotInHand.assign(_settings.Seats, {});
  _table.State = data::DominoRoomGameplayState::OneAttacks;
  for (data::DominoTeamSchema& team : _table.Teams) {
    team.RoundScore = 0;
    team.State = data::DominoRoomTeamGameplayState::Gameplay;
  }
  Deal();
  ++_table.RoundNumber;
  if (_table.RoundNumber == 1) {
    ChooseFirstLeader();  // in later rounds, _turnSeat is the winner of the previous one
  }
  for (int seat = 0; seat < _settings.Seats; ++seat) {
    _players[seat].State = seat == _turnSeat ? PlayerState::Leader : WaitingState;
  }
  _pauseSeconds = DealTilesSeconds;
}

/// Deals seven tiles to each player. If more than two players play without partners, deals only five, so that some
/// tiles are left to draw.
void DominoMatch::Deal() {
  _boneyard = MakeFullTileSet();
  _random.Shuffle(_boneyard);
  bool isFreeForAll = _table.Teams.size() > 2;
  int handSize = isFreeForAll ? 5 : 7;
  for (data::DominoRoomPlayerGameData& player : _players) {
    player.HandSize = handSize;
    player.Hand.emplace(_boneyard.end() - handSize, _boneyard.end());
    _boneyard.resize(_boneyard.size() - handSize);
  }
  _table.Boneyard.assign(_boneyard.size(), {});
}

/// Gives the first turn to the player who has the tile with the highest LeadPriority.
void DominoMatch::ChooseFirstLeader() {
  for (int seat = 0; seat < _settings.Seats; ++seat) {
    for (const Tile& tile : *_players[seat].Hand) {
      if (!_openingTile || LeadPriority(tile, _settings.Mode) > LeadPriority(*_openingTile, _settings.Mode)) {
        _openingTile = tile;
        _turnSeat = seat;
      }
    }
  }
}

void DominoMatch::AddPoints(data::DominoTeamSchema& team, int points) {
  team.Score += points;
  team.RoundScore += points;
}

/// Returns true if no tile fits any more, not even one in the boneyard.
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
  bool isDraw = score.winners.size() > 1;
  UpdateFrozenScores(isDraw);
  bool wasBlocked = !_players[_turnSeat].IsHandEmpty();
  if (wasBlocked) {
    _turnSeat = FindLeaderAfterBlock(score.winners);
  }
  _pauseSeconds += RoundEndSeconds;
  if (_table.IsLastRound) {
    FinishPlayers();
  } else {
    for (data::DominoRoomPlayerGameData& player : _players) {
      player.State = score.winners.contains(player.TeamNumber) ? PlayerState::RoundWinner : PlayerState::RoundFinisher;
    }
    _pauseSeconds += ResultsSeconds;  // after the last round, End() adds this pause
  }
}

/// In Goat mode, the pips of a drawn round are frozen. The winner of the next round also gets those of the losers.
void DominoMatch::UpdateFrozenScores(bool isDraw) {
  bool isFreezing = isDraw && _settings.Mode == data::DominoGameMode::Goat;
  for (data::DominoTeamSchema& team : _table.Teams) {
    team.FrozenScore = 0;
  }
  for (data::DominoRoomPlayerGameData& player : _players) {
    player.FrozenScore = isFreezing ? player.FrozenScore + CountPips(player) : 0;
    _table.Teams[player.TeamNumber].FrozenScore += player.FrozenScore;
  }
}

/// Returns the seat of the player who leads the next round: of this round's winners, the one with the fewest pips.
int DominoMatch::FindLeaderAfterBlock(const std::set<int>& winners) const {
  std::optional<int> leader;
  for (int seat = 0; seat < _settings.Seats; ++seat) {
    bool isWinner = winners.contains(_players[seat].TeamNumber);
    if (isWinner && (!leader || CountPips(_players[seat]) < CountPips(_players[*leader]))) {
      leader = seat;
    }
  }
  return leader.value();
}

bool DominoMatch::ContinueAfterPause() {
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

/// Only players in first place win. All others lose, whatever their place.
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
  if (_players[seat].State == PlayerState::Finisher) {
    return;
  }
  using Type = data::PlayerGameResultType;
  auto isOpponent = [team = _players[seat].TeamNumber](const data::DominoRoomPlayerGameData& player) {
    return player.TeamNumber != team;
  };
  int partnerPlace = static_cast<int>(std::ranges::count_if(_players, isOpponent)) + 1;
  int lastPlace = static_cast<int>(_players.size());
  std::vector<Outcome> result;
  for (const data::DominoRoomPlayerGameData& player : _players) {
    result.push_back(isOpponent(player) ? Outcome{Type::Win, 1} : Outcome{Type::BetReturn, partnerPlace});
  }
  result[seat] = {isTimeout ? Type::Timeout : Type::Surrender, lastPlace};
  End(isTimeout ? data::GameOverOutcome::Timeout : data::GameOverOutcome::Surrender, std::move(result));
}

void DominoMatch::End(data::GameOverOutcome endReason, std::vector<Outcome> result) {
  _endReason = endReason;
  _result = std::move(result);
  FinishPlayers();
  for (data::DominoTeamSchema& team : _table.Teams) {
    team.State = data::DominoRoomTeamGameplayState::Finishers;
  }
  _pauseSeconds = endReason == data::GameOverOutcome::Normal ? ResultsSeconds : 0;
}

// Player views

data::DominoRoomGameData DominoMatch::GetTableView(int viewer) const {
  data::DominoRoomGameData table = _table;
  table.Table = _line.Tiles();
  if (viewer != Spectator && _players[viewer].State == PlayerState::BoneyardDrawer) {
    table.BoneyardFate = GetTilesToDraw();
  }
  return table;
}

/// Returns the tiles that the player is going to draw. Players must draw until a tile fits, so the client can be told
/// all of these tiles in advance.
std::vector<data::DominoTileSchema> DominoMatch::GetTilesToDraw() const {
  std::vector<Tile> tiles;
  for (const Tile& tile : _boneyard) {
    tiles.push_back(tile);
    if (_line.Fits(tile)) {
      break;
    }
  }
  return tiles;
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

bool DominoMatch::PlayAsBot(int seat, bool isCareless, core::Random& random) {
  PlayerState state = _players[seat].State;
  if (state == PlayerState::BoneyardDrawer) {
    return DrawBoneyard(seat, PickBoneyardSlot(random)).empty();
  }
  if (state != PlayerState::Leader && state != PlayerState::Attacker) {
    return false;
  }
  std::vector<data::DominoRoomPlayerGameData> visiblePlayers;
  for (int other = 0; other < _settings.Seats; ++other) {
    visiblePlayers.push_back(GetSeatView(other, seat));
  }
  DominoBot bot(_settings.Mode, _line, visiblePlayers, _numbersNotInHand, seat);
  DominoMove move = isCareless ? bot.ChooseCarelessMove(random) : bot.ChooseMove(random);
  std::string errorKey = move.index ? LayTile(seat, move.tile, *move.index) : Lead(seat, move.tile);
  return errorKey.empty();
}

int DominoMatch::PickBoneyardSlot(core::Random& random) const {
  while (true) {
    int slot = random.Integer(0, static_cast<int>(_table.Boneyard.size()));
    if (!_table.Boneyard[slot].IsEmpty) {
      return slot;
    }
  }
}

}  // namespace service
