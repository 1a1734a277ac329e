/*
 * Fills the heading of a leaderboard section through two public Show overloads that share a
 * private one. The overload for a LeagueZone picks the league and title that match the zone's
 * action, and the one for a subgroup sets a range of places. The private overload decides which of
 * these parts are visible, and sets the zone's look and the rewards.
 */
#include "league_move_scroll_element.h"

#include "leagues_service.h"
#include "services/configs/presets_service.h"

namespace client {

using enum data::LeagueAction;

void LeagueMoveScrollElement::Show(const LeagueZone& zone) {
  std::string leagueId = _leagues->CurrentLeagueId();
  std::string_view title = "ui.leagues.separator.move_stay";
  if (zone.action == Rise) {
    leagueId = _leagues->GetLeagueAfter(leagueId);
    title = "ui.leagues.separator.move_up";
  } else if (zone.action == Fall) {
    leagueId = _leagues->GetLeagueBefore(leagueId);
    title = "ui.leagues.separator.move_down";
  }
  _league->SetPicture(_pictures->FindPicture(_presets->LeaguePresets.GetLeaguePreset(leagueId).ImageMedium));
  _title->SetText(title);
  Show(zone.rewards, zone.action, /*isOwnLeague=*/true);
}

void LeagueMoveScrollElement::Show(const data::SubgroupClientConfig& subgroup) {
  Show(subgroup.Rewards, Stay, /*isOwnLeague=*/false);  // the action only colours the title, which is hidden
  _places->SetText("ui.leagues.caption.other_divisions_places", {subgroup.RangeStart, subgroup.RangeEnd});
}

void LeagueMoveScrollElement::Show(const std::vector<data::ResourceData>& rewards, data::LeagueAction action,
                                   bool isOwnLeague) {
  _zone->ApplyItems(action);
  _league->SetActive(isOwnLeague);
  _title->SetActive(isOwnLeague);
  _places->SetActive(!isOwnLeague);
  // In the player's own league, an empty list gets no such notice.
  _noRewards->SetActive(!isOwnLeague && rewards.empty());
  _rewards->SetData(rewards);
}

}  // namespace client
