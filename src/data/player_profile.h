#pragma once

#include "avatars.h"
#include "friends.h"
#include "gifts.h"
#include "grand_tournament.h"
#include "player.h"

namespace data {

/// The parts of a profile that can be requested.
enum class PlayerProfileScopes {
  None = 1,
  Stats = 2,
  Name = 4,
  HatId = 8,
  MainAvatarUrl = 16,
  Avatars = 32,
  LeagueData = 64,
  Friendship = 128,
  TournamentTrophy = 256,
  GrandTournamentPlace = 512,
  ProfileStatus = 1024,
  Gifts = 2048,
  Full = 4094,
};

/// Selects the parts of a profile to request. In the response, all other parts are empty, even if the player has such
/// data.
class PlayerScopedProfileQuery {
 public:
  PlayerScopedProfileQuery() = default;
  explicit PlayerScopedProfileQuery(PlayerProfileScopes scopes) : _scopes(scopes) {}

  bool Includes(PlayerProfileScopes scope) const {
    return (static_cast<int>(_scopes) & static_cast<int>(scope)) == static_cast<int>(scope);
  }

  /// Returns the query parameter for the server, like "stats,name,".
  std::string ToText() const;

 private:
  PlayerProfileScopes _scopes = PlayerProfileScopes::Full;
};

struct PlayerStats {
  int GamesTotal = 0;
  int GamesWon = 0;
  int GamesDraw = 0;
  int GamesLost = 0;

  JSON(GamesTotal, GamesWon, GamesDraw, GamesLost)

  /// Returns the fraction of games that the player won, from 0 to 1. Ignores draws.
  float WinRate() const;
};

struct PlayerLeagueAndPlace {
  bool IsInParty = false;
  std::string LeagueId;
  int Place = 0;

  JSON(IsInParty, LeagueId, Place)

  std::optional<int> PlaceIfRanked() const { return IsInParty ? std::optional(Place) : std::nullopt; }
};

/// A player's profile. Only the parts selected by RequestedScopes are filled in.
struct PlayerProfileSchema {
  PlayerScopedProfileQuery RequestedScopes;
  bool IsVip = false;
  std::optional<PlayerStats> Stats;
  std::string Name;
  std::string HatId;
  std::optional<data::GrandTournamentPlace> GrandTournamentPlace;
  std::optional<PlayerLeagueAndPlace> LeagueData;
  std::string AvatarUrl;
  std::optional<int> AvatarPhotoId;
  std::vector<ProfilePhoto> Photos;
  std::optional<data::PhotosProfileLimit> PhotosProfileLimit;
  std::optional<bool> PhotoLikesVisible;
  std::optional<data::FriendStatus> FriendStatus;
  std::optional<std::int64_t> FriendshipRequestCooldown;  // in seconds
  std::string CityId;                                     // of the displayed trophy
  std::optional<int> TrophyTier;
  std::string ProfileStatusId;
  std::vector<GiftedGiftFromPlayer> Gifts;

  JSON(Local(RequestedScopes), IsVip, Stats, Name, HatId, GrandTournamentPlace, LeagueData, AvatarUrl, AvatarPhotoId,
       Photos, Named("photosLimits", PhotosProfileLimit), PhotoLikesVisible, As<ByName>(FriendStatus),
       FriendshipRequestCooldown, CityId, TrophyTier, ProfileStatusId, Gifts)

  /// Returns the player's name, avatar, hat and league. Callers add the trophy and the status if they need them.
  PlayerPublic GetPlayerPublic(std::int64_t playerId) const;
};

}  // namespace data
