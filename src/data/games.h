#pragma once

#include "domino.h"
#include "quarn.h"
#include "room_update.h"

namespace data {

struct DominoLobbyConfig;
struct QuarnLobbyConfig;

/// The card game, for all that is the same in both games but for its types.
struct QuarnGame {
  static constexpr const char* Name = "Quarn";
  static constexpr const char* Route = "quarn";  // in the paths of the server

  using Settings = QuarnSettings;
  using RoomData = QuarnRoomGameData;
  using PlayerData = QuarnRoomPlayerGameData;
  using LobbyConfig = QuarnLobbyConfig;
};

struct DominoGame {
  static constexpr const char* Name = "Domino";
  static constexpr const char* Route = "domino";

  using Settings = DominoSettings;
  using RoomData = DominoRoomGameData;
  using PlayerData = DominoRoomPlayerGameData;
  using LobbyConfig = DominoLobbyConfig;
};

/// What a room of a game is played for.
template <class G>
struct LobbyRoom {
  using Game = G;
  using Update = LobbyRoomUpdateData<G>;
  using Player = LobbyRoomUpdatePlayerData<G>;
  static constexpr RoomType Type = RoomType::Lobby;
};

template <class G>
struct TournamentRoom {
  using Game = G;
  using Update = TournamentRoomUpdateData<G>;
  using Player = TournamentRoomUpdatePlayerData<G>;
  static constexpr RoomType Type = RoomType::Tournament;
};

}  // namespace data
