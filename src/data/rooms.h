#pragma once

#include "engine/json/json.h"

namespace data {

enum class QuarnGameMode { ThrowIn = 0, Transferring = 1 };
enum class ThrowInMode { Neighbours = 0, All = 1 };
enum class DominoGameMode { Classic = 0, AllFives = 1, Goat = 2 };
enum class TeamSize { Solo = 1, Duo = 2 };

enum class RoomType { Lobby = 1, Tournament = 2 };
enum class RoomStatus { Active = 0, Rebalancing = 1 };  // Rebalancing: moving to another game server

/// The game settings that all games have in common.
struct GameSettings {
  int Seats = 0;

  JSON(Seats)

  bool operator==(const GameSettings&) const = default;
};

/// The room settings that all games have in common.
struct RoomSettings {
  int Bet = 0;  // in chips
  bool IsPrivate = false;

  JSON(Bet, IsPrivate)
};

/// Room settings, including those of the game. `Game` is one of the types in games.h.
template <class Game>
struct RoomSettingsOf : RoomSettings {
  typename Game::Settings SpecificGameSettings;

  // Save files from older clients contain these values here instead of in SpecificGameSettings.
  std::optional<int> Seats;
  std::optional<int> DeckSize;
  std::optional<QuarnGameMode> Mode;
  std::optional<data::ThrowInMode> ThrowInMode;

  JSON(Base<RoomSettings>(this), Named("gameSetting", SpecificGameSettings), Seats, DeckSize, Mode, ThrowInMode)
};

/// A request to create a room and invite players.
template <class Game>
struct RoomSettingWithInvitePlayer : RoomSettingsOf<Game> {
  std::vector<std::int64_t> InvitePlayers;

  JSON(Base<RoomSettingsOf<Game>>(this), InvitePlayers)

  /// Creates a request that invites one player. Omits the members that only occur in save files from older clients.
  static RoomSettingWithInvitePlayer Of(const RoomSettingsOf<Game>& settings, std::int64_t playerId) {
    RoomSettingWithInvitePlayer invitation;
    static_cast<RoomSettings&>(invitation) = settings;
    invitation.SpecificGameSettings = settings.SpecificGameSettings;
    invitation.InvitePlayers = {playerId};
    return invitation;
  }
};

/// A room as described by its game server.
template <class Game>
struct Room {
  std::string Id;
  RoomSettingsOf<Game> SpecificRoomSettings;

  JSON(Id, Named("settings", SpecificRoomSettings))
};

/// The status and the URLs of the player's room.
struct RoomConnectionData {
  std::string RoomId;
  data::RoomStatus RoomStatus = data::RoomStatus::Active;
  std::string ServerUrl;
  std::string SocketUrl;
  data::RoomType RoomType = data::RoomType::Lobby;

  JSON(RoomId, RoomStatus, ServerUrl, SocketUrl, RoomType)
};

/// The game server's response to every method call from the client.
struct HubInvokeResult {
  bool Success = false;
  std::string ErrorKey;
  std::string Message;

  JSON(Success, ErrorKey, Message)
};

enum class PlayerInviteStatus { Pending = 0, Rejected = 1 };

/// An invitation that was sent from a room.
struct PlayerInviteInfo {
  std::int64_t ToPlayerId = 0;
  PlayerInviteStatus Status = PlayerInviteStatus::Pending;

  JSON(ToPlayerId, Status)
};

}  // namespace data
