#include "league_move_scroll_element.h"

#include "leagues_service.h"
#include "services/configs/presets_service.h"

namespace client {

using enum data::LeagueAction;

void LeagueMoveScrollElement::Show(const LeagueZone& zone) {
  Show(zone.rewards, zone.action, true);
  const std::string& leagueId = _leagues->CurrentLeagueId();
  std::string targetLeagueId = zone.action == Rise   ? _leagues->GetLeagueAfter(leagueId)
                               : zone.action == Fall ? _leagues->GetLeagueBefore(leagueId)
                                                     : leagueId;
  _league->SetPicture(_pictures->FindPicture(_presets->LeaguePresets.GetLeaguePreset(targetLeagueId).ImageMedium));
  _title->SetText(zone.action == Rise   ? "ui.leagues.separator.move_up"
                  : zone.action == Fall ? "ui.leagues.separator.move_down"
                                        : "ui.leagues.separator.move_stay");
}

void LeagueMoveScrollElement::Show(const data::SubgroupClientConfig& subgroup) {
  Show(subgroup.Rewards, Stay, false);
  _places->SetText("ui.leagues.caption.other_divisions_places", {subgroup.RangeStart, subgroup.RangeEnd});
}

void LeagueMoveScrollElement::Show(const std::vector<data::ResourceData>& rewards, data::LeagueAction action,
                                   bool hasLeague) {
  _zone->ApplyItems(action);
  _league->SetActive(hasLeague);
  _title->SetActive(hasLeague);
  _places->SetActive(!hasLeague);
  _noRewards->SetActive(!hasLeague && rewards.empty());
  _rewards->SetData(rewards);
}

}  // namespace client
