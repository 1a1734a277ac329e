/*
 * Fills one leaderboard row from a server response. Show records in _isSelf whether the row
 * belongs to the local player. Such a row takes its player from the profile service instead of the
 * response, and does so again on each ProfileUpdated. Place, score and group come from the
 * response in both cases.
 */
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
  std::string groupId = player.GroupId.empty() ? "default" : player.GroupId;  // an empty id would hide the place
  _place->SetData(player.Place, groupId);
  _score->SetText(ToShortString(player.Points, MaxScoreLength));
  _groupColour->ApplyItems(groupId);
  _highlight->ApplyItems(_isSelf ? "ActivePosition" : "StatusGroup");
}

void GrandTournamentLeaderboardPlayerTile::ShowPinned(const data::GrandTournamentLeaderboardPlayerResponse& player) {
  Show(player);
  // Show has just applied the group's colour and a highlight, so these two calls must follow it to
  // replace them.
  _groupColour->ApplyItems("default");
  _highlight->ApplyItems("Player");
}

}  // namespace client
