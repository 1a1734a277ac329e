#pragma once

#include "engine/json/json.h"

namespace data {

/// What everybody sees of a player.
struct PlayerPublic {
  std::int64_t Id = 0;
  std::string Name;
  std::string AvatarUrl;  // the beginning of the address, without the size
  std::string HatId;
  std::string LeagueId;
  std::optional<bool> IsOnline;
  std::string CityId;  // of the trophy that is shown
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

/// What a player owns, as it goes with Player.
struct Wallet {
  std::int64_t PlayerId = 0;
  std::int64_t Coins = 0;

  JSON(PlayerId, Coins)
};

/// A player as the rooms know one.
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

/// The player who is signed in.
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

/// Tells whether an account elsewhere is bound to the player now, or who has it already.
struct BindWithAccountCheckResponse {
  bool Bounded = false;
  std::optional<PlayerPublic> AnotherAccount;

  JSON(Bounded, AnotherAccount)
};

}  // namespace data
