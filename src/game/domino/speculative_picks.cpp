#include "speculative_picks.h"

#include <algorithm>

#include "engine/core/log.h"

namespace client {

namespace {

/// True if the tile is in the player's hand, or has already been played.
bool HasPicked(const data::DominoRoomPlayerGameData& player, const data::DominoRoomGameData& table,
               const data::DominoTileSchema& tile) {
  bool isInHand = player.Hand && std::ranges::find(*player.Hand, tile) != player.Hand->end();
  bool isOnTable = std::ranges::find(table.Table, tile, &data::DominoTableTileSchema::Tile) != table.Table.end();
  return isInHand || isOnTable;
}

}  // namespace

/// Ignores tiles that are already known, because the server repeats them until the player has picked them.
void SpeculativePicks::AddUpcomingTiles(const std::vector<TileValues>& tiles) {
  for (const TileValues& tile : tiles) {
    bool isUpcoming = std::ranges::find(_upcomingTiles, tile) != _upcomingTiles.end();
    bool isPicked = std::ranges::find(_unconfirmed, tile, &Pick::tile) != _unconfirmed.end();
    if (!isUpcoming && !isPicked) {
      _upcomingTiles.push_back(tile);
    }
  }
}

SpeculativePicks::TileValues SpeculativePicks::PickUpcomingTile(int slot) {
  TileValues tile = _upcomingTiles.front();
  _upcomingTiles.pop_front();
  _unconfirmed.push_back({tile, slot});
  return tile;
}

std::optional<int> SpeculativePicks::SlotToSend() const {
  bool canSend = !_unconfirmed.empty() && !_unconfirmed.front().isSent;
  return canSend ? std::optional(_unconfirmed.front().slot) : std::nullopt;
}

void SpeculativePicks::MarkSent(int slot) {
  // If an update has confirmed the pick before the server's response arrives, the next pick is now the oldest.
  if (!_unconfirmed.empty() && _unconfirmed.front().slot == slot) {
    _unconfirmed.front().isSent = true;
  }
}

bool SpeculativePicks::Confirm(int slot, const std::optional<TileValues>& tile) {
  constexpr const char* UnknownTile = "|";  // a tile's text without its numbers
  Pick pick = _unconfirmed.front();
  _unconfirmed.pop_front();
  bool isCorrect = tile == pick.tile && slot == pick.slot;
  if (!isCorrect) {
    LogError("Speculative boneyard pick mismatch! Expected tile {0} at index {1}, got tile {2} at index {3}",
             pick.tile.ToText(), pick.slot, tile ? tile->ToText() : UnknownTile, slot);
  }
  return isCorrect;
}

void SpeculativePicks::SyncWith(const data::RoomUpdateDataOf<data::DominoGame>& update,
                                std::optional<std::int64_t> selfPlayerId) {
  std::pair round{update.GameId, update.GameData ? update.GameData->RoundNumber : 0};
  if (round != _round) {
    _unconfirmed.clear();
    _round = std::move(round);
  }
  _upcomingTiles.clear();
  const data::DominoRoomPlayerGameData* self = update.GetPlayerGameDataById(selfPlayerId);
  std::erase_if(_unconfirmed, [&](const Pick& pick) {
    return update.GameData && self && HasPicked(*self, *update.GameData, pick.tile);
  });
}

void SpeculativePicks::Clear() {
  _upcomingTiles.clear();
  _unconfirmed.clear();
}

}  // namespace client
