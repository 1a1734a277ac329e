#pragma once

#include "data/games.h"

namespace client {

/// What a table tells of a player, whatever is played there and for what.
struct LobbySeat {
  std::optional<int> Revenue;
  std::optional<int> Place;
  data::LobbyRoomPlayerState State = data::LobbyRoomPlayerState::None;
};

/// What the lobby's rooms add to a player, or none for one of a tournament.
inline std::optional<LobbySeat> FindLobbySeat(const data::RoomUpdatePlayerData& player) {
  std::optional<LobbySeat> seat;
  auto take = [&](const auto* found) {
    if (found) {
      seat = LobbySeat{found->Revenue, found->Place, found->State};
    }
  };
  take(dynamic_cast<const data::LobbyRoomUpdatePlayerData<data::QuarnGame>*>(&player));
  take(dynamic_cast<const data::LobbyRoomUpdatePlayerData<data::DominoGame>*>(&player));
  if (const auto* found = dynamic_cast<const data::TournamentRoomUpdatePlayerData<data::QuarnGame>*>(&player)) {
    seat = LobbySeat{.State = static_cast<data::LobbyRoomPlayerState>(found->State)};  // the first ones are the same
  }
  return seat;
}

}  // namespace client
