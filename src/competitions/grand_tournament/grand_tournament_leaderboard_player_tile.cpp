#include "grand_tournament_leaderboard_player_tile.h"

#include "services/player/player_profile_service.h"
#include "util/text_helper.h"

namespace client {

GrandTournamentLeaderboardPlayerTile::GrandTournamentLeaderboardPlayerTile() {
  _profile->ProfileUpdated.Add(this, &GrandTournamentLeaderboardPlayerTile::UpdateSelfPlayer);
}

void GrandTournamentLeaderboardPlayerTile::UpdateSelfPlayer() {
  if (_isSelf) {
    _player->SetPlayer(_profile->GetPlayerPublic());
  }
}

void GrandTournamentLeaderboardPlayerTile::Show(const data::GrandTournamentLeaderboardPlayerResponse& player) {
  constexpr std::size_t MaxScoreLength = 6;
  _isSelf = player.PlayerPublic.Id == _profile->PlayerProfile().Id;
  if (_isSelf) {
    UpdateSelfPlayer();
  } else {
    _player->SetPlayer(player.PlayerPublic);
  }
  _place->SetData(player.Place, player.GroupId.empty() ? "default" : player.GroupId);
  _score->SetText(ToShortString(player.Points, MaxScoreLength));
  _group->ApplyItems(player.GroupId);
  _type->ApplyItems(_isSelf ? "ActivePosition" : "StatusGroup");
}

void GrandTournamentLeaderboardPlayerTile::ShowPinned(const data::GrandTournamentLeaderboardPlayerResponse& player) {
  Show(player);
  _group->ApplyItems("default");
  _type->ApplyItems("Player");
}

}  // namespace client
