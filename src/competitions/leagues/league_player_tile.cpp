#include "league_player_tile.h"

#include "services/player/player_profile_service.h"
#include "util/text_helper.h"

namespace client {

namespace {

std::string ToScoreText(std::int64_t score) {
  constexpr std::int64_t FirstShort = 10'000'000;
  return GetCurrencyString(score < FirstShort ? ToSeparatedString(score) : ToShortString(score),
                           data::Currency::LeaguePoints);
}

}  // namespace

LeaguePlayerTile::LeaguePlayerTile() { _profile->ProfileUpdated.Add(this, &LeaguePlayerTile::ShowSelf); }

void LeaguePlayerTile::ShowSelf() {
  if (_isSelf) {
    _player->SetPlayer(_profile->GetPlayerPublic());
  }
}

void LeaguePlayerTile::Show(const LeaderBoardPlayer& player) {
  _isSelf = player.isSelf;
  if (_isSelf) {
    ShowSelf();
  } else {
    const data::LeaderboardPlayer& other = player.player;
    data::PlayerPublic card;
    card.Id = other.PlayerId;
    card.Name = other.Name;
    card.AvatarUrl = other.AvatarUrl;
    card.HatId = other.HatId;
    card.CityId = other.CityId;
    card.TrophyTier = other.TrophyTier;
    card.ProfileStatusId = other.ProfileStatusId;
    _player->SetPlayer(card);
  }
  _place->SetText(std::to_string(player.place));
  _score->SetText(ToScoreText(player.player.Score));
  _zone->ApplyItems(std::string(json::NameOf(player.action)) + (player.place % 2 ? "Dark" : "Light"));
  _owner->ApplyItems(_isSelf ? "Self" : "Default");
}

}  // namespace client
