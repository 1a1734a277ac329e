/*
 * Fills one row of the league leaderboard. Show stores row.isSelf, and takes the local player from
 * the profile service, so that a later ProfileUpdated can redraw them. Other players are converted
 * with ToPlayerPublic. Place, score and zone come from the row for everyone.
 */
#include "league_player_tile.h"

#include "services/player/player_profile_service.h"
#include "util/text_helper.h"

namespace client {

namespace {

std::string ToScoreText(std::int64_t score) {
  constexpr std::int64_t MinShortenedScore = 10'000'000;
  // 9,999,999 is still written in full; 10,000,000 is the first score to be shortened.
  std::string text = score < MinShortenedScore ? ToSeparatedString(score) : ToShortString(score);
  return GetCurrencyString(text, data::Currency::LeaguePoints);
}

// Fields that are not copied here keep their default values.
data::PlayerPublic ToPlayerPublic(const data::LeaderboardPlayer& player) {
  data::PlayerPublic result;
  result.Id = player.PlayerId;
  result.Name = player.Name;
  result.AvatarUrl = player.AvatarUrl;
  result.HatId = player.HatId;
  result.CityId = player.CityId;
  result.TrophyTier = player.TrophyTier;
  result.ProfileStatusId = player.ProfileStatusId;
  return result;
}

}  // namespace

LeaguePlayerTile::LeaguePlayerTile() { _profile->ProfileUpdated.Add(this, &LeaguePlayerTile::UpdateSelfPlayer); }

void LeaguePlayerTile::UpdateSelfPlayer() {
  if (_isSelf) {
    _player->SetPlayer(_profile->GetPlayerPublic());
  }
}

void LeaguePlayerTile::Show(const LeaderboardRow& row) {
  _isSelf = row.isSelf;
  if (_isSelf) {
    UpdateSelfPlayer();
  } else {
    _player->SetPlayer(ToPlayerPublic(row.player));
  }
  _place->SetText(std::to_string(row.place));
  _score->SetText(ToScoreText(row.player.Score));
  // The shade alternates by place: place 3 gives the action's name followed by "Dark", and place 4
  // the same with "Light".
  bool isOddRow = row.place % 2 != 0;
  std::string zone(json::NameOf(row.action));
  _zone->ApplyItems(zone + (isOddRow ? "Dark" : "Light"));
  _owner->ApplyItems(_isSelf ? "Self" : "Default");
}

}  // namespace client
