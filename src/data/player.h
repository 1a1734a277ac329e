#pragma once

#include "engine/json/json.h"

namespace data {

/// The public part of a player's profile.
struct PlayerPublic {
  std::int64_t Id = 0;
  std::string Name;
  std::string AvatarUrl;  // base URL; the client appends the size
  std::string HatId;
  std::string LeagueId;
  std::optional<bool> IsOnline;
  std::string CityId;  // of the displayed trophy
  std::optional<int> TrophyTier;
  std::string ProfileStatusId;

  JSON(Id, Name, Named("avatar", AvatarUrl), HatId, LeagueId, IsOnline, CityId, TrophyTier, ProfileStatusId)
};

struct PlayerFriendPublic : PlayerPublic {
  std::int64_t FriendshipCreatedTimestamp = 0;

  JSON(Base<PlayerPublic>(this), FriendshipCreatedTimestamp)
};

struct PlayerPublicFromSearchResponse : PlayerPublic {
  bool IsFriend = false;

  JSON(Base<PlayerPublic>(this), IsFriend)
};

struct SearchPlayerResponse {
  std::vector<PlayerPublicFromSearchResponse> Players;

  JSON(Players)
};

// The server's protocol also has these two records, but the client uses neither.

struct Wallet {
  std::int64_t PlayerId = 0;
  std::int64_t Coins = 0;

  JSON(PlayerId, Coins)
};

struct Player {
  std::int64_t Id = 0;
  std::string Name;
  std::int64_t UserId = 0;
  std::int64_t TimerStamp = 0;
  std::optional<std::int64_t> RoomId;
  std::int64_t State = 0;
  data::Wallet Wallet;

  JSON(Id, Name, UserId, TimerStamp, RoomId, State, Wallet)
};

/// The account data of the local player.
struct CurrentPlayer {
  std::int64_t Id = 0;
  std::string Name;
  std::string Avatar;
  std::int64_t Chips = 0;
  std::int64_t Tickets = 0;
  std::string HatId;
  std::vector<std::string> CompletedTutorialSteps;
  bool DebugPanelEnabled = false;

  JSON(Id, Name, Avatar, Chips, Tickets, HatId, CompletedTutorialSteps, DebugPanelEnabled)
};

/// The result of linking an external account. If the account already belongs to another player, linking fails, and
/// AnotherAccount is that player.
struct BindWithAccountCheckResponse {
  bool Bounded = false;
  std::optional<PlayerPublic> AnotherAccount;

  JSON(Bounded, AnotherAccount)
};

}  // namespace data
