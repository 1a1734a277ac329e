#include "league_move_scroll_element.h"

#include "leagues_service.h"
#include "services/configs/presets_service.h"

namespace client {

using enum data::LeagueAction;

void LeagueMoveScrollElement::Show(const LeagueZone& zone) {
  Show(zone.rewards, zone.action, true);
  const std::string& league = _leagues->CurrentLeagueId();
  std::string next = zone.action == Rise   ? _leagues->GetLeagueAfter(league)
                     : zone.action == Fall ? _leagues->GetLeagueBefore(league)
                                           : league;
  _league->SetPicture(_pictures->FindPicture(_presets->LeaguePresets.GetLeaguePreset(next).ImageMedium));
  _title->SetText(zone.action == Rise   ? "ui.leagues.separator.move_up"
                  : zone.action == Fall ? "ui.leagues.separator.move_down"
                                        : "ui.leagues.separator.move_stay");
}

void LeagueMoveScrollElement::Show(const data::SubgroupClientConfig& places) {
  Show(places.Rewards, Stay, false);
  _places->SetText("ui.leagues.caption.other_divisions_places", {places.RangeStart, places.RangeEnd});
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
