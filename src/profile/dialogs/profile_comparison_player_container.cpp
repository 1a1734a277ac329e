/*
 * Fills one side of the comparison from the values passed in, and looks up the league's icon
 * through its preset.
 */
#include "profile_comparison_player_container.h"

#include "services/configs/presets_service.h"

namespace client {

void ProfileComparisonPlayerContainer::SetValue(const data::PlayerPublic& player, const data::PlayerStats& stats,
                                                const std::string& leagueId, std::optional<int> leaguePlace) {
  _playerInfoComponent->SetPlayer(player);
  _leagueIcon->SetPicture(_pictures->FindPicture(_presets->LeaguePresets.GetLeaguePreset(leagueId).ImageMedium));
  // A player without a place gets a question mark, so the text of an earlier player doesn't
  // remain.
  _leaguePlaceText->SetText(leaguePlace ? std::to_string(*leaguePlace) : "?");
  _profileStatisticsBlock->SetValue(stats);
}

}  // namespace client
