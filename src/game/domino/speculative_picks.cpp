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
void SpeculativePicks::Add(const std::vector<TileValues>& tiles) {
  for (const TileValues& tile : tiles) {
    if (std::ranges::find(_picks, tile, &Pick::tile) == _picks.end()) {
      _picks.push_back({tile});
    }
  }
}

const SpeculativePicks::TileValues& SpeculativePicks::Take(int slot) {
  Pick& next = *std::ranges::find_if_not(_picks, &Pick::HasSlot);
  next.slot = slot;
  return next.tile;
}

std::optional<int> SpeculativePicks::SlotToSend() const {
  return HasUnconfirmed() && !_picks.front().isSent ? _picks.front().slot : std::nullopt;
}

void SpeculativePicks::MarkSent(int slot) {
  // If an update has confirmed the pick before the server's response arrives, the next pick is now the oldest.
  if (!IsEmpty() && _picks.front().slot == slot) {
    _picks.front().isSent = true;
  }
}

bool SpeculativePicks::Confirm(int slot, const std::optional<TileValues>& tile) {
  constexpr const char* UnknownTile = "|";  // a tile's text without its numbers
  Pick pick = _picks.front();
  _picks.pop_front();
  bool isCorrect = tile == pick.tile && slot == pick.slot;
  if (!isCorrect) {
    LogError("Speculative boneyard pick mismatch! Expected tile {0} at index {1}, got tile {2} at index {3}",
             pick.tile.ToText(), *pick.slot, tile ? tile->ToText() : UnknownTile, slot);
  }
  return isCorrect;
}

void SpeculativePicks::Remove(const TileValues& tile) {
  std::erase_if(_picks, [&](const Pick& pick) { return pick.tile == tile; });
}

void SpeculativePicks::Reset(const data::RoomUpdateDataOf<data::DominoGame>& update,
                             std::optional<std::int64_t> selfPlayerId) {
  std::pair round{update.GameId, update.GameData ? update.GameData->RoundNumber : 0};
  bool isNewRound = std::exchange(_round, round) != round;
  const data::DominoRoomPlayerGameData* self = update.GetPlayerGameDataById(selfPlayerId);
  std::erase_if(_picks, [&](const Pick& pick) {
    bool isConfirmed = update.GameData && self && HasPicked(*self, *update.GameData, pick.tile);
    return isNewRound || !pick.HasSlot() || isConfirmed;
  });
}

}  // namespace client
