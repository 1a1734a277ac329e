/*
 * Forces the numbers in room data into fixed ranges, with one overload per data type. Counts,
 * scores and times are clamped, an invalid seat is removed, and an overlong boneyard is cut off.
 * SanitizeUpdate applies the overloads to a whole update, and nested tiles are handled by the tile
 * overload.
 */
#include "room_limits.h"

#include <algorithm>
#include <limits>

namespace client {

namespace {

constexpr int MaxPlayers = 6;
constexpr int MaxCards = 52;
constexpr int MaxTiles = 28;
constexpr int MaxPips = 6;
constexpr int MaxPoints = 1'000'000;  // small enough that sums don't overflow
constexpr int MaxRounds = 1'000'000;
constexpr int MaxSequentialNumber = std::numeric_limits<int>::max() - 1;  // leaves room for the next number

// Number is deduced from both arguments, so their types must match. That is why the time limit is
// a std::int64_t. With a maximum of 52, -3 becomes 0 and 60 becomes 52.
template <class Number>
void Clamp(Number& number, Number max) {
  number = std::clamp<Number>(number, 0, max);
}

void Sanitize(data::DominoTileSchema& tile) {
  Clamp(tile.FirstEnd, MaxPips);
  Clamp(tile.SecondEnd, MaxPips);
}

}  // namespace

void Sanitize(data::RoomUpdateData& update) { Clamp(update.SequentialNumber, MaxSequentialNumber); }

void Sanitize(data::RoomUpdatePlayerData& player) {
  constexpr std::int64_t MaxSecondsSince1970 = 100'000'000'000;
  // Valid seats are 0 to 5. Clamping 9 to 5 could put two players in the same seat, so the index
  // is dropped instead.
  if (player.SeatIndex && (*player.SeatIndex < 0 || *player.SeatIndex >= MaxPlayers)) {
    player.SeatIndex.reset();
  }
  if (player.Timer) {
    Clamp(player.Timer->StartTime, MaxSecondsSince1970);
    Clamp(player.Timer->EndTime, MaxSecondsSince1970);
  }
}

void Sanitize(data::QuarnSettings& settings) {
  Clamp(settings.Seats, MaxPlayers);
  Clamp(settings.DeckSize, MaxCards);
}

void Sanitize(data::QuarnRoomGameData& table) {
  Clamp(table.DeckCount, MaxCards);
  Clamp(table.ReleaseCount, MaxCards);
}

void Sanitize(data::QuarnRoomPlayerGameData& player) { Clamp(player.CardsCount, MaxCards); }

void Sanitize(data::DominoSettings& settings) { Clamp(settings.Seats, MaxPlayers); }

void Sanitize(data::DominoRoomGameData& gameData) {
  Clamp(gameData.RoundNumber, MaxRounds);
  for (data::DominoTableTileSchema& tableTile : gameData.Table) {
    Sanitize(tableTile.Tile);
  }
  // Taking the minimum ensures that resize only shortens the list: 30 slots become 28, while 10
  // stay 10.
  gameData.Boneyard.resize(std::min(gameData.Boneyard.size(), std::size_t{MaxTiles}));
  for (data::DominoBoneyardSlotSchema& slot : gameData.Boneyard) {
    if (slot.Tile) {
      Sanitize(*slot.Tile);
    }
  }
  for (data::DominoTileSchema& tile : gameData.BoneyardFate) {
    Sanitize(tile);
  }
  for (data::DominoTeamSchema& team : gameData.Teams) {
    Clamp(team.Score, MaxPoints);
    Clamp(team.FrozenScore, MaxPoints);
    Clamp(team.RoundScore, MaxPoints);
  }
}

void Sanitize(data::DominoRoomPlayerGameData& player) {
  Clamp(player.HandSize, MaxTiles);
  Clamp(player.FrozenScore, MaxPoints);
  // The hand is optional, so its tiles are checked only if it is present.
  if (player.Hand) {
    for (data::DominoTileSchema& tile : *player.Hand) {
      Sanitize(tile);
    }
  }
}

}  // namespace client
