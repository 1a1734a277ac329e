/*
 * Shows a city's points as text and on a bar, either at once or animated. SetCityProgress stores
 * the points and the number length, and AnimateProgress starts from them, so it should be called
 * second.
 */
#include "city_progress_container.h"

#include "data/tournaments.h"
#include "util/text_helper.h"

namespace client {

void CityProgressContainer::SetCityProgress(const data::CityProgress& progress, std::size_t maxNumberLength) {
  _maxNumberLength = maxNumberLength;
  ShowPoints(progress.HasAllTrophies() ? progress.CityPointsTarget : progress.CityPoints);
  if (_targetText) {
    _targetText->SetText(FormatPoints(progress.CityPointsTarget));
  }
  // At least 1, so that a target of 0 doesn't leave the bar with an empty range.
  _bar->SetRange(0, static_cast<float>(std::max(progress.CityPointsTarget, 1)));
  _bar->SetWithoutNotifying(static_cast<float>(_points));
}

std::string CityProgressContainer::FormatPoints(int points) const {
  constexpr int MaxDecimals = 1;
  return _maxNumberLength > 0 ? ToShortString(points, _maxNumberLength, MaxDecimals) : ToSeparatedString(points);
}

void CityProgressContainer::ShowPoints(int points) {
  _points = points;
  _pointsText->SetText("<sprite=resource_points> " + FormatPoints(points) + " /");
}

Task<> CityProgressContainer::AnimateProgress(int newPoints, int maxPoints) {
  constexpr float Seconds = 3;
  constexpr float HoldSeconds = 1;
  auto showProgress = [this](float points) {
    // The text shows whole points while the bar moves smoothly. This also updates _points, so a
    // later animation starts from the number on the screen.
    ShowPoints(static_cast<int>(std::lround(points)));
    _bar->SetWithoutNotifying(points);
  };
  // Changes only the range of the bar; the target text stays as SetCityProgress left it.
  _bar->SetRange(0, static_cast<float>(std::max(maxPoints, 1)));
  co_await Play(
      AnimateValue(static_cast<float>(_points), static_cast<float>(newPoints), Seconds, showProgress, Ease::OutQuad))
      .Wait(HoldSeconds);
}

}  // namespace client
