#pragma once

#include <deque>
#include <ranges>

#include "client.h"
#include "data/games.h"

namespace client {

/// The tiles that the local player gets from the boneyard, in this order. The server sends them in advance. So
/// whichever slot the player picks, the next tile can be shown immediately, before the server confirms it.
class SpeculativePicks {
 public:
  using TileValues = data::DominoTileSchema;

  struct Pick {
    TileValues tile;
    std::optional<int> slot{};  // in the boneyard; empty until the player picks the tile
    bool isSent = false;

    bool HasSlot() const { return slot.has_value(); }
  };

  bool IsEmpty() const { return _picks.empty(); }

  /// Adds tiles that the server has sent.
  void Add(const std::vector<TileValues>& tiles);

  /// True if the player can pick another tile. Take() then returns it, and stores its slot.
  bool HasNext() const { return !IsEmpty() && !_picks.back().HasSlot(); }
  const TileValues& Take(int slot);

  // The picks that the server has not confirmed yet.
  bool HasUnconfirmed() const { return !IsEmpty() && _picks.front().HasSlot(); }
  auto Unconfirmed() const { return _picks | std::views::filter(&Pick::HasSlot); }

  /// Returns the slot of the next pick to send. Returns nothing if there is none, or if the server has not confirmed
  /// the previous one yet.
  std::optional<int> SlotToSend() const;
  void MarkSent(int slot);

  /// Confirms the oldest pick. Returns false if the server has given the player another tile.
  bool Confirm(int slot, const std::optional<TileValues>& tile);

  void Remove(const TileValues& tile);
  void Clear() { _picks.clear(); }

  /// Keeps only the picks that are from the same round as `update` and that it does not confirm.
  void Reset(const data::RoomUpdateDataOf<data::DominoGame>& update, std::optional<std::int64_t> selfPlayerId);

 private:
  std::deque<Pick> _picks;             // the unconfirmed ones come first
  std::pair<std::string, int> _round;  // game id and round number at the last reset
};

}  // namespace client
