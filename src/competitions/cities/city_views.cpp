/*
 * Fills the display of a city: its colours, the next trophy with its reward multiplier, the points
 * towards it, and either the stages of a running series or the entry bets. SetData is the way in.
 * It looks up the preset, stores the city, and then calls SetupSeries or SetupBets, which CityTile
 * extends with its own icon, label and lowest bet. The helpers read the stored city, so it has to
 * be set before they run.
 */
#include "city_views.h"

#include "services/configs/presets_service.h"
#include "util/text_helper.h"

namespace client {

// CityProgressContainer

void CityProgressContainer::SetCityProgress(const data::CityProgress& progress, std::size_t maxLength) {
  // Comes before ShowPoints, which reads it to format the number. It also stays in force for the
  // numbers that AnimateProgress shows later.
  _maxLength = maxLength;
  // Equal tiers mean that there is nothing further to win. The target then stands in for the
  // points: with 120 points and a target of 500, the text and the bar both show 500.
  bool isFull = progress.AchievedTrophyTier == progress.TrophyTier;
  ShowPoints(isFull ? progress.CityPointsTarget : progress.CityPoints);
  if (_target) {
    _target->SetText(maxLength ? ToShortString(progress.CityPointsTarget, maxLength, 1)
                               : ToSeparatedString(progress.CityPointsTarget));
  }
  // The lower limit of 1 keeps the range from having no width when the target is 0.
  _bar->SetRange(0, static_cast<float>(std::max(progress.CityPointsTarget, 1)));
  _bar->SetQuietly(static_cast<float>(_points));
}

// Remembers the number as well as showing it, because AnimateProgress starts counting from the
// last one shown.
void CityProgressContainer::ShowPoints(int points) {
  _points = points;
  std::string text = _maxLength ? ToShortString(points, _maxLength, 1) : ToSeparatedString(points);
  _pointsText->SetText("<sprite=16> " + text + " /");
}

// The easing is quick at first and slow at the end: from 100 to 200 it has reached 175 after half
// of the three seconds. The task ends one second after the count does.
Task<> CityProgressContainer::AnimateProgress(int newPoints, int maxPoints) {
  constexpr float Seconds = 3;
  constexpr float SecondsAfter = 1;
  _bar->SetRange(0, static_cast<float>(std::max(maxPoints, 1)));
  co_await Play(Count(
                    static_cast<float>(_points), static_cast<float>(newPoints), Seconds,
                    [this](float points) {
                      // The text needs whole points, while the bar takes the fraction and so moves
                      // smoothly.
                      ShowPoints(static_cast<int>(std::lround(points)));
                      _bar->SetQuietly(points);
                    },
                    Ease::OutQuad))
      .Wait(SecondsAfter);
}

// Stages

void StageState::SetState(data::SeriesStageStatus status) {
  // A place may have been hidden by an earlier, shorter series, so it is switched on again here.
  SetActive(true);
  _look->ApplyItems(status);
  if (_animator) {
    // Both flags are written on each call, since a place is reused and would otherwise keep the
    // result of the stage it showed before.
    _animator->Set("IsLost", status == data::SeriesStageStatus::Defeated);
    _animator->Set("IsPassed", status == data::SeriesStageStatus::Passed);
  }
}

/// Stages and the ways between them take turns.
StageState& SeriesProgressContainer::Place(std::size_t index) {
  // Creates whatever is missing up to the index. Even places hold stages and odd ones arrows, so
  // the kind follows from the present size alone.
  while (_stages.size() <= index) {
    const char* name = _stages.size() % 2 ? "StageArrow" : "StageState";
    _stages.push_back(MakeNode(*Home(), name, *_row).Find<StageState>());
  }
  return *_stages[index];
}

// With three stages and the series at stage 2, five places are used: the first is Passed, the next
// arrow and stage take the present status, and the last two are NotStarted.
void SeriesProgressContainer::SetSeriesProgress(const data::SeriesProgress& progress, int stagesCount) {
  std::size_t used = 0;
  for (int stage = 1; stage <= stagesCount; ++stage) {
    data::SeriesStageStatus status = stage < progress.SeriesStage    ? data::SeriesStageStatus::Passed
                                     : stage == progress.SeriesStage ? progress.SeriesStageStatus
                                                                     : data::SeriesStageStatus::NotStarted;
    // An arrow takes the status of the stage it leads to. The first stage has none before it, so n
    // stages fill 2n - 1 places.
    if (stage > 1) {
      Place(used++).SetState(status);
    }
    Place(used++).SetState(status);
  }
  // Places beyond the present series are only hidden, so that a longer one can use them again.
  for (; used < _stages.size(); ++used) {
    _stages[used]->SetActive(false);
  }
}

// Cities

CityInformationContainer::CityInformationContainer() {
  _continue->Clicked.Add(this, [this] { OnContinueButtonDown.Raise(_city); });
}

// Gives nothing if no tier of the city matches, which includes an empty tier.
std::optional<double> CityInformationContainer::MultiplierOf(const data::City& city, std::optional<int> tier) {
  auto found = std::ranges::find(city.CityTrophyTiers, tier, &data::CityTrophyTier::Tier);
  return found == city.CityTrophyTiers.end() ? std::nullopt : std::optional(found->CityPointsRewardMultiplier);
}

// Without a preset the stored city stays as it was. Otherwise it is replaced before the setup
// calls, because SetupSeries takes the number of stages from it and the tile takes the bets.
bool CityInformationContainer::SetData(const data::City& city) {
  const data::CityPreset* preset = _presets->TournamentPresets.GetCityPresetOrDefault(city.CityId);
  SetActive(preset);
  if (!preset) {
    return false;
  }
  _city = city;
  int tier = city.CityProgress.TrophyTier;
  _trophy->SetData({city.CityId, tier, MultiplierOf(city, tier)});
  ShowColours(*preset);
  _progress->SetCityProgress(city.CityProgress);
  if (city.SeriesProgress) {
    SetupSeries(*city.SeriesProgress);
  } else {
    SetupBets();
  }
  return true;
}

// The background and the header are optional, so a layout may leave out either of them.
void CityInformationContainer::ShowColours(const data::CityPreset& preset) {
  const data::CityColors& colors = preset.Colors;
  _logo->SetText(colors.CityLogo);
  _title->SetText(preset.CityNameKey);
  _title->SetTint({colors.TitleGradient1, colors.TitleGradient2});
  _glow->SetFill(draw::Fill::Radial(colors.GlowColor, colors.GlowColor.Faded(0)));
  if (_background) {
    _background->SetFill({colors.BackgroundGradient1, colors.BackgroundGradient2});
    _background->SetBorder({3, colors.BorderColor});
  }
  if (_header) {
    _header->SetFill(colors.HeaderColor);
  }
}

void CityInformationContainer::SetupSeries(const data::SeriesProgress& progress) {
  _continueText->SetText(*_continueKey);
  _series->SetSeriesProgress(progress, _city.CityProgress.SeriesStagesCount);
  _series->SetActive(true);
  ShowBet(progress.SelectedBet);
}

// Leaves the bet alone. CityTile shows the lowest one in its override.
void CityInformationContainer::SetupBets() {
  _continueText->SetText(*_playKey);
  _series->SetActive(false);
}

// A click on the tile raises the same event as the continue button of the base class, so listeners
// need only one handler.
CityTile::CityTile() {
  _tile->Clicked.Add(this, [this] { OnContinueButtonDown.Raise(City()); });
}

// Holds the idle animation back each time the tile is enabled, and starts it after the delay.
// Tiles with different delays therefore move out of step.
void CityTile::OnEnable() {
  constexpr const char* Idle = "LobbyCityIdle";
  _animator->Set(Idle, 0);
  Play().Wait(_animationDelay).Then([this] { _animator->Set(Idle, 1); });
}

void CityTile::SetupSeries(const data::SeriesProgress& progress) {
  CityInformationContainer::SetupSeries(progress);
  _continueIcon->SetActive(true);
  _betLabel->SetText("ui.tournaments.text.city_bet");
}

void CityTile::SetupBets() {
  CityInformationContainer::SetupBets();
  _continueIcon->SetActive(false);
  _betLabel->SetText("ui.tournaments.text.minimum_bet");
  const std::vector<data::TournamentBet>& bets = City().AvailableBets;
  // Bets of 500, 200 and 1000 give 200. An empty list gives its end, which is shown as 0.
  auto lowest = std::ranges::min_element(bets, {}, &data::TournamentBet::Bet);
  ShowBet(lowest == bets.end() ? 0 : lowest->Bet);
}

}  // namespace client
