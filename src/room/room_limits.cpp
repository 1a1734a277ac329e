#include "room_limits.h"

#include <algorithm>
#include <limits>

namespace client {

namespace {

constexpr int MostPlayers = 6;
constexpr int AllCards = 52;
constexpr int AllTiles = 28;
constexpr int MostPips = 6;
constexpr int MostPoints = 1'000'000;  // and rounds: more than anybody can play, and few enough to be added up

void Limit(int& number, int most) { number = std::clamp(number, 0, most); }

void Limit(data::DominoTileSchema& tile) {
  Limit(tile.FirstEnd, MostPips);
  Limit(tile.SecondEnd, MostPips);
}

}  // namespace

void Limit(data::RoomUpdateData& update) { Limit(update.SequentialNumber, std::numeric_limits<int>::max() - 1); }

void Limit(data::RoomUpdatePlayerData& player) {
  constexpr std::int64_t EndOfTime = 100'000'000'000;
  if (player.SeatIndex && (*player.SeatIndex < 0 || *player.SeatIndex >= MostPlayers)) {
    player.SeatIndex.reset();
  }
  if (player.Timer) {
    player.Timer->StartTime = std::clamp<std::int64_t>(player.Timer->StartTime, 0, EndOfTime);
    player.Timer->EndTime = std::clamp<std::int64_t>(player.Timer->EndTime, 0, EndOfTime);
  }
}

void Limit(data::QuarnSettings& settings) {
  Limit(settings.Seats, MostPlayers);
  Limit(settings.DeckSize, AllCards);
}

void Limit(data::QuarnRoomGameData& table) {
  Limit(table.DeckCount, AllCards);
  Limit(table.ReleaseCount, AllCards);
}

void Limit(data::QuarnRoomPlayerGameData& player) { Limit(player.CardsCount, AllCards); }

void Limit(data::DominoSettings& settings) { Limit(settings.Seats, MostPlayers); }

void Limit(data::DominoRoomGameData& table) {
  Limit(table.RoundNumber, MostPoints);
  for (data::DominoTableTileSchema& each : table.Table) {
    Limit(each.Tile);
  }
  table.Boneyard.resize(std::min(table.Boneyard.size(), std::size_t{AllTiles}));
  for (data::DominoBoneyardSlotSchema& slot : table.Boneyard) {
    if (slot.Tile) {
      Limit(*slot.Tile);
    }
  }
  std::ranges::for_each(table.BoneyardFate, [](data::DominoTileSchema& tile) { Limit(tile); });
  for (data::DominoTeamSchema& team : table.Teams) {
    Limit(team.Score, MostPoints);
    Limit(team.FrozenScore, MostPoints);
    Limit(team.RoundScore, MostPoints);
  }
}

void Limit(data::DominoRoomPlayerGameData& player) {
  Limit(player.HandSize, AllTiles);
  Limit(player.FrozenScore, MostPoints);
  if (player.Hand) {
    std::ranges::for_each(*player.Hand, [](data::DominoTileSchema& tile) { Limit(tile); });
  }
}

}  // namespace client
