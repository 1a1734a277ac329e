/*
 * Turns a scope selection into request text, and derives a win rate and a short public record from
 * the profile that comes back.
 */
#include "player_profile.h"

#include <cctype>

namespace data {

std::string PlayerScopedProfileQuery::ToText() const {
  // The default, Full (4094), is the sum of 2 to 2048 and lacks bit 1, so it yields every name
  // here except "none".
  constexpr std::pair<PlayerProfileScopes, const char*> Names[] = {
      {PlayerProfileScopes::None, "none"},
      {PlayerProfileScopes::Stats, "stats"},
      {PlayerProfileScopes::Name, "name"},
      {PlayerProfileScopes::HatId, "hatid"},
      {PlayerProfileScopes::MainAvatarUrl, "mainavatarurl"},
      {PlayerProfileScopes::Avatars, "avatars"},
      {PlayerProfileScopes::LeagueData, "leaguedata"},
      {PlayerProfileScopes::Friendship, "friendship"},
      {PlayerProfileScopes::TournamentTrophy, "tournamenttrophy"},
      {PlayerProfileScopes::GrandTournamentPlace, "grandtournamentplace"},
      {PlayerProfileScopes::ProfileStatus, "profilestatus"},
      {PlayerProfileScopes::Gifts, "gifts"},
  };
  std::string text;
  for (const auto& [scope, name] : Names) {
    if (Includes(scope)) {
      text += name;
      text += ',';
    }
  }
  return text;
}

float PlayerStats::WinRate() const {
  // Widened to 64 bits before adding, so the sum of two ints can't overflow. With 3 won and 1
  // lost, the result is 0.75; with no decided games, it is 0.
  std::int64_t decidedGames = std::int64_t{GamesWon} + GamesLost;
  return decidedGames < 1 ? 0 : static_cast<float>(GamesWon) / static_cast<float>(decidedGames);
}

PlayerPublic PlayerProfileSchema::GetPlayerPublic(std::int64_t playerId) const {
  // The profile holds no player id, so the caller supplies it.
  return {.Id = playerId,
          .Name = Name,
          .AvatarUrl = AvatarUrl,
          .HatId = HatId,
          .LeagueId = LeagueData ? LeagueData->LeagueId : ""};
}

}  // namespace data
