#pragma once

#include <string_view>

#include "rooms.h"

namespace data {

struct DominoSettings : GameSettings {
  DominoGameMode Mode = DominoGameMode::Classic;
  int TargetScore = 0;
  data::TeamSize TeamSize = data::TeamSize::Solo;

  JSON(Base<GameSettings>(this), Mode, TargetScore, As<ByName>(TeamSize))

  std::string_view GetSeatsString() const;

  bool operator==(const DominoSettings&) const = default;
};

/// Returns the label for the number of players: "2×2" or "1×1" in Classic mode, or an empty string if the label should
/// be a plain number.
std::string_view GetSeatsString(DominoGameMode mode, TeamSize teamSize, int seats);

/// The parts of a tile to which another tile can connect.
enum class DominoTileConnectionId { None = -1, FirstEnd = 0, Side1 = 1, SecondEnd = 2, Side2 = 3 };

struct DominoTileSchema {
  int FirstEnd = 0;  // in pips
  int SecondEnd = 0;
  std::optional<bool> CanBeLeadTile;  // whether it may begin the round; only known in the leader's hand

  JSON(FirstEnd, SecondEnd, CanBeLeadTile)

  bool IsDouble() const { return FirstEnd == SecondEnd; }
  int Sum() const { return FirstEnd + SecondEnd; }
  int MaxEnd() const { return FirstEnd > SecondEnd ? FirstEnd : SecondEnd; }

  /// Compares only the ends, in their order: 2|5 is not equal to 5|2.
  bool operator==(const DominoTileSchema& other) const {
    return FirstEnd == other.FirstEnd && SecondEnd == other.SecondEnd;
  }

  /// Returns the part of this tile that connects to an open end with `parentValue` pips. For doubles, this is a side,
  /// because they are placed crosswise.
  DominoTileConnectionId GetCompatibleConnectionIndex(int parentValue) const;

  /// Returns the number of pips at one end of the tile or, for a side, the sum of both ends.
  int GetValueOrSumByConnectionIndex(DominoTileConnectionId connection) const;

  std::string ToText() const { return std::to_string(FirstEnd) + '|' + std::to_string(SecondEnd); }
};

struct DominoTableTileSchema {
  std::optional<int> ConnectedToIndex;  // index in DominoRoomGameData::Table; none for the first tile
  DominoTileSchema Tile;
  bool IsSpinner = false;  // tiles can connect to all four sides

  JSON(ConnectedToIndex, Tile, IsSpinner)
};

struct DominoBoneyardSlotSchema {
  std::optional<DominoTileSchema> Tile;
  bool IsEmpty = false;

  JSON(Tile, IsEmpty)
};

enum class DominoRoomTeamGameplayState {
  None = 0,
  Gameplay = 1,
  RoundFinishers = 2,
  RoundWinners = 3,
  Finishers = 4,
};

struct DominoTeamSchema {
  int TeamNumber = 0;
  int Score = 0;        // of the whole game
  int FrozenScore = 0;  // points of drawn rounds in Goat mode, which go to the winner of the next round
  int RoundScore = 0;
  DominoRoomTeamGameplayState State = DominoRoomTeamGameplayState::None;

  JSON(TeamNumber, Score, FrozenScore, RoundScore, As<ByName>(State))
};

enum class DominoRoomPlayerGameplayState {
  None = 0,
  Cuckold = 1,
  Leader = 2,
  Attacker = 3,
  BoneyardDrawer = 4,
  Passer = 5,
  RoundFinisher = 6,
  RoundWinner = 7,
  Finisher = 8,
};

/// The state of a player at a Domino table.
struct DominoRoomPlayerGameData {
  DominoRoomPlayerGameplayState State = DominoRoomPlayerGameplayState::None;
  int TeamNumber = 0;
  int HandSize = 0;
  std::optional<std::vector<DominoTileSchema>> Hand;  // none if hidden from the local player
  int FrozenScore = 0;                                // the player's part of DominoTeamSchema::FrozenScore

  JSON(As<ByName>(State), TeamNumber, HandSize, Hand, FrozenScore)

  bool IsHandEmpty() const { return HandSize == 0; }
  bool IsGameFinished() const { return State == DominoRoomPlayerGameplayState::Finisher; }
};

enum class DominoRoomGameplayState { OneAttacks = 0, RoundFinished = 1 };

/// The state of a Domino table.
struct DominoRoomGameData {
  int RoundNumber = 0;
  bool IsLastRound = false;
  DominoRoomGameplayState State = DominoRoomGameplayState::OneAttacks;
  std::vector<DominoTableTileSchema> Table;  // in the order in which they were played
  std::vector<DominoBoneyardSlotSchema> Boneyard;
  std::vector<DominoTileSchema> BoneyardFate;  // the tiles that the local player will draw
  std::vector<DominoTeamSchema> Teams;

  JSON(RoundNumber, IsLastRound, As<ByName>(State), Table, Boneyard, BoneyardFate, Teams)

  /// Returns null if there is no such team.
  const DominoTeamSchema* GetTeam(int teamNumber) const;

  bool IsFinished(const DominoRoomPlayerGameData& player) const { return Boneyard.empty() && player.IsHandEmpty(); }
};

}  // namespace data
