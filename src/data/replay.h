#pragma once

#include <map>

#include "game_over.h"
#include "quarn.h"

namespace data {

struct GameReplayPlayer {
  std::int64_t Id = 0;
  std::string Name;
  QuarnRoomPlayerGameplayState Role = QuarnRoomPlayerGameplayState::Cuckold;
  std::vector<int> Cards;
  std::optional<int> Place;

  JSON(Id, Name, Role, Cards, Place)
};

/// The state of a recorded card game after a move.
struct GameReplayStep {
  std::vector<int> Deck;
  std::vector<int> Release;
  std::vector<TableSlot> Table;
  std::vector<GameReplayPlayer> Players;
  std::int64_t ActionTimestamp = 0;
  std::optional<std::vector<BasePlayerGameResult>> PlayerResults;

  JSON(Deck, Release, Table, Players, ActionTimestamp, PlayerResults)
};

/// A recorded card game.
struct QuarnGameReplayData {
  json::Date StartDateTime;
  QuarnSettings GameSettings;
  std::vector<GameReplayStep> RoomUpdates;
  std::map<int, int> Ordinals;  // the position of each card in the dealing order, by card code

  JSON(StartDateTime, GameSettings, RoomUpdates, Ordinals)

  /// Returns the card that shows the trump suit. This is the last card of the initial deck or, if all cards were dealt,
  /// the last one in the first player's hand.
  int TrumpCard() const;
};

}  // namespace data
