#include "player_profile.h"

#include <cctype>

namespace data {

std::string PlayerScopedProfileQuery::ToText() const {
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
    if (With(scope)) {
      text += name;
      text += ',';
    }
  }
  return text;
}

float PlayerStats::WinRate() const {
  std::int64_t decided = std::int64_t{GamesWon} + GamesLost;
  return decided < 1 ? 0 : static_cast<float>(GamesWon) / static_cast<float>(decided);
}

PlayerPublic PlayerProfileSchema::GetPlayerPublic(std::int64_t playerId) const {
  return {.Id = playerId,
          .Name = Name,
          .AvatarUrl = AvatarUrl,
          .HatId = HatId,
          .LeagueId = LeagueData ? LeagueData->LeagueId : ""};
}

}  // namespace data
