#pragma once

#include "domino.h"
#include "quarn.h"
#include "room_update.h"

namespace data {

struct DominoLobbyConfig;
struct QuarnLobbyConfig;

/// Traits of the card game, for templates that support both games.
struct QuarnGame {
  static constexpr const char* Name = "Quarn";
  static constexpr const char* Route = "quarn";  // in the server's URLs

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

/// Traits of lobby rooms, for templates that support both lobby and tournament rooms.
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
