#pragma once

#include "engine/json/json.h"

namespace data {

enum class QuarnGameMode { ThrowIn = 0, Transferring = 1 };
enum class ThrowInMode { Neighbours = 0, All = 1 };
enum class DominoGameMode { Classic = 0, AllFives = 1, Goat = 2 };
enum class TeamSize { Solo = 1, Duo = 2 };

enum class RoomType { Lobby = 1, Tournament = 2 };
enum class RoomStatus { Active = 0, Rebalancing = 1 };

/// What is set for a game of any kind.
struct GameSettings {
  int Seats = 0;

  JSON(Seats)

  bool operator==(const GameSettings&) const = default;
};

/// What is set for a room, whatever is played there.
struct RoomSettings {
  int Bet = 0;  // in chips
  bool IsPrivate = false;

  JSON(Bet, IsPrivate)
};

/// What is set for a room of a game; see games.h.
template <class Game>
struct RoomSettingsOf : RoomSettings {
  typename Game::Settings SpecificGameSettings;

  // Where old saves have what the game's own settings lack.
  std::optional<int> Seats;
  std::optional<int> DeckSize;
  std::optional<QuarnGameMode> Mode;
  std::optional<data::ThrowInMode> ThrowInMode;

  JSON(Base<RoomSettings>(this), Named("gameSetting", SpecificGameSettings), Seats, DeckSize, Mode, ThrowInMode)
};

/// Makes a room and invites players there.
template <class Game>
struct RoomSettingWithInvitePlayer : RoomSettingsOf<Game> {
  std::vector<std::int64_t> InvitePlayers;

  JSON(Base<RoomSettingsOf<Game>>(this), InvitePlayers)

  /// What only old saves have stays behind.
  static RoomSettingWithInvitePlayer Of(const RoomSettingsOf<Game>& settings, std::int64_t playerId) {
    RoomSettingWithInvitePlayer invitation;
    static_cast<RoomSettings&>(invitation) = settings;
    invitation.SpecificGameSettings = settings.SpecificGameSettings;
    invitation.InvitePlayers = {playerId};
    return invitation;
  }
};

/// A room as its own server knows it.
template <class Game>
struct Room {
  std::string Id;
  RoomSettingsOf<Game> SpecificRoomSettings;

  JSON(Id, Named("settings", SpecificRoomSettings))
};

/// Where the room of the player is.
struct RoomConnectionData {
  std::string RoomId;
  data::RoomStatus RoomStatus = data::RoomStatus::Active;
  std::string ServerUrl;
  std::string SocketUrl;
  data::RoomType RoomType = data::RoomType::Lobby;

  JSON(RoomId, RoomStatus, ServerUrl, SocketUrl, RoomType)
};

/// What the hub of a room answers to every call.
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
