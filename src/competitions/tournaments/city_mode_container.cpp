/*
 * Runs the view of one city, from its rewards, trophies, rules and bets to starting or resuming a
 * series. ShowCity runs the base version first, which calls SetupSeries or SetupBets, and only
 * then fills the parts that depend on them. A click on the continue button arrives through
 * OnContinueButtonDown and ends in ContinueSeries or StartSeries, depending on whether the city
 * has a series. The slider holds the chosen bet, and the player's save keeps its index for each
 * city.
 */
#include "city_mode_container.h"

#include "runtime/iplayer_storage_service.h"
#include "services/configs/presets_service.h"
#include "services/player/player_profile_service.h"
#include "tournaments_hint_popup.h"
#include "trophies_popup.h"
#include "ui/widgets/busy_guard.h"
#include "util/result_keys.h"
#include "util/text_helper.h"

namespace client {

namespace {

// Applies to chip rewards only; points are written in full.
constexpr std::size_t MaxRewardLength = 3;

}  // namespace

CityModeContainer::CityModeContainer() {
  OnContinueButtonDown.Add(this, [this] { Start(StartOrContinue()); });
}

void CityModeContainer::ShowCity(const data::CityPreset& preset) {
  CityInformationContainer::ShowCity(preset);
  std::optional<double> currentBoost = FindPointsMultiplier(City().CityProgress.AchievedTrophyTier);
  std::optional<double> nextBoost = FindPointsMultiplier(City().CityProgress.TrophyTier);
  // Both tiers need a multiplier for a comparison. With 1.5 now and 2 next, the boost counts as
  // better; with 2 and 2, or if either is missing, it doesn't.
  _trophy->SetBetterBoost(currentBoost && nextBoost && *currentBoost < *nextBoost);
  // Has to follow the base call: SetupBets fills the slider there, and CanStartSeries may depend
  // on the bet selected in it.
  UpdateContinueButton();
}

void CityModeContainer::SetupSeries(const data::SeriesProgress& progress) {
  CityInformationContainer::SetupSeries(progress);
  ShowRewards(std::to_string(progress.PointsReward), ToShortString(progress.BetReward, MaxRewardLength));
}

/// An empty string hides the reward.
void CityModeContainer::ShowRewards(const std::string& points, const std::string& chips) {
  _pointsReward->SetText(points.empty() ? "" : "<sprite=resource_points> " + points);
  _betReward->SetText(chips.empty() ? "" : "<sprite=resource_chips> " + chips);
}

void CityModeContainer::UpdateContinueButton() {
  // A started series can always be continued. A new one needs CanStartSeries, which is false
  // unless a subclass overrides it.
  _continueButton->SetInteractable(City().SeriesProgress || CanStartSeries());
}

Task<> CityModeContainer::StartOrContinue() {
  // A local of the coroutine, so it lives through either await and is released when the request
  // ends, also if that throws.
  BusyGuard busy({&*_continueButton});
  if (City().SeriesProgress) {
    co_await ContinueSeries(City());
  } else {
    co_await StartSeries();
  }
}

// Takes the city by value, so that a SetData during the await can't change the one being resumed.
// Its SeriesProgress must be set, which StartOrContinue checks.
Task<> CityModeContainer::ContinueSeries(data::City city) {
  if (city.SeriesProgress->SeriesStageStatus == data::SeriesStageStatus::Defeated) {
    co_await _series->ResumeTournamentSeriesAfterDefeat(city);
  } else {
    co_await _series->ResumeTournamentSeries(city);
  }
}

CityModeContainerWithBetSlider::CityModeContainerWithBetSlider() {
  _closeButton->Clicked.Add(this, [this] { CloseButtonClicked.Raise(); });
  _infoButton->Clicked.Add(this, [this] { _uiController->EnqueuePopup<TournamentsHintPopup>(); });
  _trophiesButton->Clicked.Add(this, [this] { _uiController->EnqueuePopup<TrophiesPopup>(City().CityId); });
  _betSlider->BetSliderValueChanged.Add(this, &CityModeContainerWithBetSlider::ShowAndSaveSelectedBet);
  // The player's chips can change while the city is shown, so the affordable bets are updated with
  // the profile.
  _profile->ProfileUpdated.Add(this, &CityModeContainerWithBetSlider::ShowAffordableBets);
}

void CityModeContainerWithBetSlider::ShowCity(const data::CityPreset& preset) {
  CityModeContainer::ShowCity(preset);
  int stageCount = City().CityProgress.SeriesStagesCount;
  _seriesLook->ApplyItems(City().SeriesProgress ? "Started" : "NotStarted");  // shows the stages or the bet slider
  _stageCount->SetText(std::to_string(stageCount));
  _rewardsTitle->SetText("ui.tournaments.text.rewards_for_sequences", {stageCount});
  ShowRules();
  ShowTrophies(preset);
  Start(_recentPlayers->Initialize(City().CityId));
}

void CityModeContainerWithBetSlider::ShowRules() {
  std::vector<TableSetting::Value> rules = DescribeAll(City().GameSettings.ToQuarnSettings());
  // The layout has a fixed number of cells. With 6 cells and 4 rules, cells 4 and 5 are hidden;
  // rules beyond the last cell are not shown.
  for (std::size_t i = 0; i < _rules.size(); ++i) {
    _rules[i]->SetActive(i < rules.size());
    if (i < rules.size()) {
      _rules[i]->Show(rules[i]);
    }
  }
}

void CityModeContainerWithBetSlider::ShowTrophies(const data::CityPreset& preset) {
  constexpr int FirstTier = 1;
  const data::CityProgress& progress = City().CityProgress;
  int nextTier = progress.TrophyTier;
  _trophyName->SetTextWithLocalizedValues(preset.Texts.TrophyWithLevelKey, {preset.CityNameKey, ToRoman(nextTier)});
  bool hasTrophy = nextTier > FirstTier;  // because trophies are won in order
  if (hasTrophy) {
    _currentTrophy->SetData(
        {City().CityId, progress.AchievedTrophyTier, FindPointsMultiplier(progress.AchievedTrophyTier)});
  } else {
    _currentTrophy->Clear();
  }
}

void CityModeContainerWithBetSlider::SetupBets() {
  CityModeContainer::SetupBets();
  // The bets go in first, because the index that follows refers to them.
  _betSlider->SetValues(City().AvailableBets);
  _betSlider->UpdateSelectedBetIndex(GetInitialBetIndex());
  // Called directly, so that the bet and rewards are filled in before the player moves the slider.
  // It also saves the initial index, even if that was only the default.
  ShowAndSaveSelectedBet();
  ShowAffordableBets();
}

/// Returns the bet that the player last selected in this city. If there is none, returns the highest bet that they can
/// afford.
std::size_t CityModeContainerWithBetSlider::GetInitialBetIndex() const {
  const std::vector<data::TournamentBet>& bets = City().AvailableBets;  // in ascending order
  const auto& savedIndices = _playerStorage->PlayerSave().TournamentsCitiesLastSelectedBetsIndex;
  if (auto saved = savedIndices.find(City().CityId); saved != savedIndices.end()) {
    int lastIndex = std::max(static_cast<int>(bets.size()) - 1, 0);  // the city may have fewer bets than before
    // For example, a saved index of 7 becomes 4 if the city has 5 bets. Without bets, both limits
    // are 0, because clamp needs a lower limit that isn't above the upper one.
    return static_cast<std::size_t>(std::clamp(saved->second, 0, lastIndex));
  }
  std::int64_t chips = _profile->PlayerProfile().Wallet.Chips;
  std::size_t highestAffordable = 0;
  // The last match is the highest bet, because the list is ascending. With bets of 100, 500 and
  // 2000 and 700 chips, the result is 1; with 50 chips, nothing matches and it stays 0.
  for (std::size_t i = 0; i < bets.size(); ++i) {
    if (bets[i].Bet <= chips) {
      highestAffordable = i;
    }
  }
  return highestAffordable;
}

const data::TournamentBet* CityModeContainerWithBetSlider::SelectedBet() const {
  std::size_t index = _betSlider->SelectedBetIndex();
  // The pointer leads into the list of the stored city, so don't keep it past the next SetData.
  return index < City().AvailableBets.size() ? &City().AvailableBets[index] : nullptr;
}

void CityModeContainerWithBetSlider::ShowAndSaveSelectedBet() {
  if (City().SeriesProgress) {  // the player is still dragging the slider, which has just been hidden
    return;
  }
  const data::TournamentBet* bet = SelectedBet();
  // Without a bet, the texts are cleared and nothing is saved, so an index saved earlier survives.
  if (!bet) {
    ShowBet(0);
    ShowRewards("", "");
    return;
  }
  ShowBet(bet->Bet);
  ShowRewards(std::to_string(bet->PointsReward),
              ToShortString(bet->MinReward, MaxRewardLength) + " - " + ToShortString(bet->MaxReward, MaxRewardLength));
  // This is a copy. It is changed and handed back as a whole through Set, which keeps the entries
  // of the other cities.
  auto savedIndices = _playerStorage->PlayerSave().TournamentsCitiesLastSelectedBetsIndex;
  savedIndices[City().CityId] = static_cast<int>(_betSlider->SelectedBetIndex());
  _playerStorage->Set(&data::PlayerSave::TournamentsCitiesLastSelectedBetsIndex, savedIndices);
}

void CityModeContainerWithBetSlider::ShowAffordableBets() {
  _betSlider->UpdateAvailableBets(_profile->PlayerProfile().Wallet.Chips);
}

Task<> CityModeContainerWithBetSlider::StartSeries() {
  const data::TournamentBet* bet = SelectedBet();
  if (!bet) {
    co_return;
  }
  OperationResult result = co_await _series->StartTournamentSeries(City(), *bet);
  // A lack of chips is the one failure that doesn't raise CityOutdated. After another one, the
  // city shown here may no longer match the server's.
  if (!result.Success && result.Key != ResultKeys::PlayerNotEnoughChips) {
    CityOutdated.Raise();
  }
}

}  // namespace client
