/*
 * Looks up a league's preset by id and applies its picture, name and colour to the child widgets.
 * UpdateLeague() prepares the old icon and the animation, then goes through SetLeague() like a
 * first display. The variant with a place adds a number and a matching caption.
 */
#include "league_component.h"

#include "services/configs/presets_service.h"

namespace client {

void LeagueComponent::SetLeague(const std::string& leagueId) {
  _leagueId = leagueId;
  const data::LeaguePreset& preset = _presets->LeaguePresets.GetLeaguePreset(leagueId);
  _leagueIconImage->SetPicture(_pictures->FindPicture(preset.ImageMedium));
  if (_leagueText) {
    _leagueText->SetText(preset.NameKey);
    _leagueText->SetColour(preset.Color);
  }
}

void LeagueComponent::UpdateLeague(const std::string& leagueId) {
  if (_oldLeagueIconImage) {
    // `_leagueId` is still the old league here. SetLeague() overwrites it, so it has to come last.
    const data::LeaguePreset& old = _presets->LeaguePresets.GetLeaguePreset(_leagueId);
    _oldLeagueIconImage->SetPicture(_pictures->FindPicture(old.ImageMedium));
  }
  if (_animator) {
    _animator->Fire("Breakthrough");
  }
  SetLeague(leagueId);
}

void LeagueAndPlaceComponent::SetLeagueAndPlace(const std::string& leagueId, std::optional<int> place) {
  SetLeague(leagueId);
  _leaguePlaceText->SetActive(place.has_value());
  _leaguePlaceText->SetText(place ? std::to_string(*place) : "");
  // The caption also explains a missing place, while the number itself is hidden.
  _caption->SetText(place ? "ui.profile.caption.comparison_league_place" : "ui.leagues.text.place_unidentified");
}

}  // namespace client
