#pragma once

#include <deque>

#include "client.h"
#include "data/games.h"

namespace client {

/// The local player's picks from the boneyard that the server has not confirmed yet. The server sends the upcoming
/// tiles in advance. So whichever slot the player picks, the next tile can be shown immediately.
class SpeculativePicks {
 public:
  using TileValues = data::DominoTileSchema;

  struct Pick {
    TileValues tile;
    int slot;  // in the boneyard
    bool isSent = false;
  };

  /// True if there are neither upcoming tiles nor unconfirmed picks.
  bool IsEmpty() const { return _upcomingTiles.empty() && _unconfirmed.empty(); }

  void AddUpcomingTiles(const std::vector<TileValues>& tiles);
  void RemoveUpcomingTile(const TileValues& tile) { std::erase(_upcomingTiles, tile); }
  bool HasUpcomingTile() const { return !_upcomingTiles.empty(); }

  /// Returns the tile that the player gets for picking this slot.
  TileValues PickUpcomingTile(int slot);

  /// The picks that the server has not confirmed yet, oldest first.
  const std::deque<Pick>& Unconfirmed() const { return _unconfirmed; }

  /// Returns the slot of the next pick to send. Returns nothing if there is none, or if the server has not confirmed
  /// the previous one yet.
  std::optional<int> SlotToSend() const;
  void MarkSent(int slot);

  /// Confirms the oldest pick. Returns false if the server has given the player another tile.
  bool Confirm(int slot, const std::optional<TileValues>& tile);

  /// Drops the picks that `update` confirms, those of an earlier round, and all upcoming tiles, which the server sends
  /// again.
  void SyncWith(const data::RoomUpdateDataOf<data::DominoGame>& update, std::optional<std::int64_t> selfPlayerId);

  void Clear();

 private:
  std::deque<TileValues> _upcomingTiles;
  std::deque<Pick> _unconfirmed;
  std::pair<std::string, int> _round;  // game id and round number of the last update
};

}  // namespace client
