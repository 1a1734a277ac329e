#include "league_player_tile.h"

#include "services/player/player_profile_service.h"
#include "util/text_helper.h"

namespace client {

namespace {

std::string ToScoreText(std::int64_t score) {
  constexpr std::int64_t MinShortenedScore = 10'000'000;
  return GetCurrencyString(score < MinShortenedScore ? ToSeparatedString(score) : ToShortString(score),
                           data::Currency::LeaguePoints);
}

}  // namespace

LeaguePlayerTile::LeaguePlayerTile() { _profile->ProfileUpdated.Add(this, &LeaguePlayerTile::UpdateSelfPlayer); }

void LeaguePlayerTile::UpdateSelfPlayer() {
  if (_isSelf) {
    _player->SetPlayer(_profile->GetPlayerPublic());
  }
}

void LeaguePlayerTile::Show(const LeaderboardRow& player) {
  _isSelf = player.isSelf;
  if (_isSelf) {
    UpdateSelfPlayer();
  } else {
    const data::LeaderboardPlayer& other = player.player;
    data::PlayerPublic publicInfo;
    publicInfo.Id = other.PlayerId;
    publicInfo.Name = other.Name;
    publicInfo.AvatarUrl = other.AvatarUrl;
    publicInfo.HatId = other.HatId;
    publicInfo.CityId = other.CityId;
    publicInfo.TrophyTier = other.TrophyTier;
    publicInfo.ProfileStatusId = other.ProfileStatusId;
    _player->SetPlayer(publicInfo);
  }
  _place->SetText(std::to_string(player.place));
  _score->SetText(ToScoreText(player.player.Score));
  _zone->ApplyItems(std::string(json::NameOf(player.action)) + (player.place % 2 ? "Dark" : "Light"));
  _owner->ApplyItems(_isSelf ? "Self" : "Default");
}

}  // namespace client
