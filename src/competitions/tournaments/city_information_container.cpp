/*
 * Fills the view of one city from its data and its client preset. SetData stores the city and then
 * calls the virtual ShowCity, which sets the trophy, colours and progress and ends in SetupSeries
 * or SetupBets. Overrides of these methods read the stored city through City() and call their base
 * version first, so that the shared parts are filled before they add their own.
 */
#include "city_information_container.h"

#include "services/configs/presets_service.h"

namespace client {

CityInformationContainer::CityInformationContainer() {
  _continueButton->Clicked.Add(this, [this] { OnContinueButtonDown.Raise(_city); });
}

std::optional<double> CityInformationContainer::FindPointsMultiplier(std::optional<int> tier) const {
  auto found = std::ranges::find(_city.CityTrophyTiers, tier, &data::CityTrophyTier::Tier);
  if (found == _city.CityTrophyTiers.end()) {
    return std::nullopt;
  }
  return found->CityPointsRewardMultiplier;
}

void CityInformationContainer::SetData(const data::City& city) {
  const data::CityPreset* preset = _presets->TournamentPresets.GetCityPresetOrDefault(city.CityId);
  SetActive(preset);
  if (preset) {
    // Stored before ShowCity, because that method and its overrides read the city from here. If
    // there is no preset, City() keeps the previous city.
    _city = city;
    ShowCity(*preset);
  }
}

void CityInformationContainer::ShowCity(const data::CityPreset& preset) {
  int nextTier = _city.CityProgress.TrophyTier;
  _trophy->SetData({_city.CityId, nextTier, FindPointsMultiplier(nextTier)});
  ApplyPreset(preset);
  _progress->SetCityProgress(_city.CityProgress);
  if (_city.SeriesProgress) {
    SetupSeries(*_city.SeriesProgress);
  } else {
    SetupBets();
  }
}

void CityInformationContainer::ApplyPreset(const data::CityPreset& preset) {
  const data::CityColors& colours = preset.Colors;
  _logoEmoji->SetText(colours.CityLogo);
  _title->SetText(preset.CityNameKey);
  _title->SetTint({colours.TitleGradient1, colours.TitleGradient2});
  _glow->SetFill(draw::Fill::Radial(colours.GlowColor, colours.GlowColor.Faded(0)));
  // The background and header are optional children, so a layout may leave them out.
  if (_background) {
    _background->SetFill({colours.BackgroundGradient1, colours.BackgroundGradient2});
    _background->SetBorder({.width = 3, .colour = colours.BorderColor});
  }
  if (_header) {
    _header->SetFill(colours.HeaderColor);
  }
}

void CityInformationContainer::SetupSeries(const data::SeriesProgress& progress) {
  _continueText->SetText(*_continueKey);
  _seriesProgress->SetSeriesProgress(progress, _city.CityProgress.SeriesStagesCount);
  _seriesProgress->SetActive(true);
  ShowBet(progress.SelectedBet);
}

void CityInformationContainer::SetupBets() {
  _continueText->SetText(*_playKey);
  // The same view can show another city later, so a row left over from a series has to be hidden.
  // The bet text isn't touched here; subclasses with bets call ShowBet themselves.
  _seriesProgress->SetActive(false);
}

}  // namespace client
