/*
 * Compares the player's league score with the score that a breakthrough needs. Refresh reads both
 * from LeaguesService, then fills the bar, caption, next league and rewards. It also sets
 * _isBreakthroughEnabled, which starts as false and blocks SetActive, so Refresh must run before
 * the tile can be shown.
 */
#include "league_breakthrough_tile.h"

#include "leagues_service.h"
#include "services/configs/presets_service.h"
#include "util/text_helper.h"

namespace client {

void LeagueBreakthroughTile::Refresh() {
  LeaguesService::Party party = _leagues->PlayerPartyData();
  // No party, a disabled breakthrough and a missing score all give 0. That hides the tile and
  // keeps 0 out of the division below.
  std::int64_t requiredScore = party && party->BreakthroughEnabled ? party->BreakthroughScore.value_or(0) : 0;
  _isBreakthroughEnabled = requiredScore > 0;
  if (!_isBreakthroughEnabled) {
    SetActive(false);
    return;
  }
  std::int64_t score = _leagues->Score();
  // At 750 of 1000 points, 250 are missing and the bar is set to 75. A score above the requirement
  // counts as 0 missing.
  std::int64_t missingScore = std::max<std::int64_t>(requiredScore - score, 0);
  float progressPercent = static_cast<float>(score) * 100 / static_cast<float>(requiredScore);
  _progress->SetWithoutNotifying(progressPercent);
  _caption->SetTextWithLocalizedValues("{0} <sprite=resource_rating> {1} {2}",
                                       {"ui.leagues.text.breakthrough_bar_earn", ToSeparatedString(missingScore),
                                        "ui.leagues.text.breakthrough_bar_move_on"});
  const std::string nextLeagueId = _leagues->GetLeagueAfter(party->LeagueId);
  _league->SetPicture(_pictures->FindPicture(_presets->LeaguePresets.GetLeaguePreset(nextLeagueId).ImageMedium));
  _rewards->SetData(party->BreakthroughRewards);
}

}  // namespace client
