/*
 * Fills the panel of a tournament city and starts or continues its series of games. SetData shows
 * what is known at once and leaves the recent players to a request that ends later. The slider's
 * index decides which bet is shown, saved per city and used for a new series. Once the city has a
 * series in progress, that takes the place of the selected bet, both in the rewards and behind the
 * continue button.
 */
#include "city_mode_container.h"

#include "runtime/iplayer_storage_service.h"
#include "services/configs/presets_service.h"
#include "services/player/player_profile_service.h"
#include "tournaments_service.h"
#include "trophies_popups.h"
#include "util/result_keys.h"
#include "util/text_helper.h"

namespace client {

// CityRecentPlayersWidget

Task<> CityRecentPlayersWidget::Initialize(std::string cityId) {
  _loader->SetActive(true);
  _players->SetActive(false);
  auto result = co_await _tournaments->GetCityRecentPlayers(cityId, static_cast<int>(_avatars.size()), Lifetime());
  if (!result.Success) {
    LogWarning("Failed to get city recent players for city: {0}", cityId);
    co_return;
  }
  _loader->SetActive(false);
  _players->SetActive(!result.Item.Players.empty());
  Show(result.Item.Players);
}

/// From the middle outwards, in pairs.
void CityRecentPlayersWidget::Show(const std::vector<data::TournamentCityRecentPlayer>& players) {
  // Avatars are filled from the outermost visible pair inwards, and the last player takes the
  // middle. With 7 avatars and 5 players there are 2 pairs: avatars 1 and 5 get the first two
  // players, 2 and 4 the next two, and 3 the last. With an even count, the player before the last
  // is left out. The middle stays out of the pairs only if the number of avatars is odd.
  std::size_t middle = _avatars.size() / 2;
  // The check for an empty list comes first because size() - 1 would wrap around to a huge number.
  std::size_t pairs = players.empty() ? 0 : std::min((players.size() - 1) / 2, middle);
  auto next = players.begin();
  auto show = [&](std::size_t index, bool isShown) {
    _avatars[index]->SetActive(isShown);
    if (isShown) {
      _avatars[index]->SetOwner(next->PlayerId);
      _avatars[index]->SetAvatar(next->AvatarUrl, "");
      ++next;
    }
  };
  for (std::size_t i = 0; i < middle; ++i) {
    show(i, i >= middle - pairs);
    show(_avatars.size() - 1 - i, i >= middle - pairs);
  }
  if (!players.empty()) {
    next = std::prev(players.end());
    show(middle, true);
  }
}

// CityModeContainerWithBetSlider

CityModeContainerWithBetSlider::CityModeContainerWithBetSlider() {
  _close->Clicked.Add(this, [this] { CloseButtonClicked.Raise(); });
  _info->Clicked.Add(this, [this] { _uiController->EnqueuePopup<TournamentsHintPopup>(); });
  _trophies->Clicked.Add(this, [this] { _uiController->EnqueuePopup<TrophiesPopup>(City().CityId); });
  _stake->BetSliderValueChanged.Add(this, &CityModeContainerWithBetSlider::ShowSelectedBet);
  _profile->ProfileUpdated.Add(this, &CityModeContainerWithBetSlider::ShowAffordable);
  // Nothing awaits this task, so StartOrContinue has to handle its own failures.
  OnContinueButtonDown.Add(this, [this] { core::Start(StartOrContinue()); });
}

bool CityModeContainerWithBetSlider::SetData(const data::City& city) {
  if (!CityInformationContainer::SetData(city)) {
    return false;
  }
  _started->ApplyItems(city.SeriesProgress ? "Started" : "NotStarted");
  _seriesCount->SetText(std::to_string(city.CityProgress.SeriesStagesCount));
  _rewardsTitle->SetText("ui.tournaments.text.rewards_for_sequences", {city.CityProgress.SeriesStagesCount});
  ShowRules();
  ShowTrophies();
  // Not awaited: SetData returns while the avatars may still be loading.
  core::Start(_recentPlayers->Initialize(city.CityId));
  return true;
}

void CityModeContainerWithBetSlider::ShowRules() {
  std::vector<TableOption::Value> rules = DescribeAll(City().GameSettings.ToQuarnSettings());
  for (std::size_t i = 0; i < _rules.size(); ++i) {
    // Widgets left over from a city with more rules are hidden, and rules beyond the last widget
    // are not shown.
    _rules[i]->SetActive(i < rules.size());
    if (i < rules.size()) {
      _rules[i]->Show(rules[i]);
    }
  }
}

void CityModeContainerWithBetSlider::ShowTrophies() {
  const data::City& city = City();
  const data::CityPreset& preset = *_presets->TournamentPresets.GetCityPresetOrDefault(city.CityId);
  int target = city.CityProgress.TrophyTier;
  std::optional<int> achieved = city.CityProgress.AchievedTrophyTier;
  std::optional<double> boost = MultiplierOf(city, achieved);
  std::optional<double> nextBoost = MultiplierOf(city, target);
  // Both multipliers must exist and the target's must be higher, so a player without an achieved
  // tier's boost sees no comparison.
  _trophy->SetBetterBoost(boost && nextBoost && *boost < *nextBoost);
  _trophyName->SetTextOfKeys(preset.Texts.TrophyWithLevelKey, {preset.CityNameKey, ToRoman(target)});
  if (target > 1) {
    _currentTrophy->SetData({city.CityId, achieved, boost});
  } else {
    _currentTrophy->Clear();
  }
}

void CityModeContainerWithBetSlider::SetupSeries(const data::SeriesProgress& progress) {
  constexpr std::size_t MaxLength = 3;
  // A series in progress has one fixed reward, while ShowSelectedBet gives a range for a bet not
  // yet placed.
  CityInformationContainer::SetupSeries(progress);
  _pointsReward->SetText("<sprite=16> " + std::to_string(progress.PointsReward));
  _betReward->SetText("<sprite=4> " + ToShortString(progress.BetReward, MaxLength));
}

void CityModeContainerWithBetSlider::SetupBets() {
  CityInformationContainer::SetupBets();
  _stake->SetValues(City().AvailableBets);
  // The index must be set before ShowSelectedBet, which reads it back from the slider. That call
  // also saves it, so a bet first chosen by the player's chips counts as the last one from then
  // on.
  _stake->UpdateSelectedBetIndex(FirstBet());
  ShowSelectedBet();
  ShowAffordable();
}

/// The last one here or, at the first time, the highest that the player can pay.
std::size_t CityModeContainerWithBetSlider::FirstBet() const {
  const std::vector<data::TournamentBet>& bets = City().AvailableBets;
  const auto& saved = _storage->Saved().TournamentsCitiesLastSelectedBetsIndex;
  // Gives 0 for an empty list, where size() - 1 would wrap around.
  std::size_t last = std::max<std::size_t>(bets.size(), 1) - 1;
  if (auto found = saved.find(City().CityId); found != saved.end()) {
    // The saved index may not fit the present list: with 5 bets, 7 becomes 4 and -2 becomes 0.
    return std::min(static_cast<std::size_t>(std::max(found->second, 0)), last);
  }
  std::int64_t chips = _profile->PlayerProfile().Wallet.Chips;
  std::size_t first = 0;
  // Relies on bets in ascending order, as the last affordable one wins. With bets of 100, 500 and
  // 2000 and 700 chips, the result is 1. If none is affordable, it stays 0.
  for (std::size_t i = 0; i < bets.size(); ++i) {
    first = bets[i].Bet <= chips ? i : first;
  }
  return first;
}

// The pointer leads into the city's own list, so it must not be kept across a change of city. Null
// if the index is past the end, as with an empty list.
const data::TournamentBet* CityModeContainerWithBetSlider::SelectedBet() const {
  std::size_t index = _stake->SelectedBetIndex();
  return index < City().AvailableBets.size() ? &City().AvailableBets[index] : nullptr;
}

void CityModeContainerWithBetSlider::ShowSelectedBet() {
  constexpr std::size_t MaxLength = 3;
  // During a series the slider must neither replace the rewards from SetupSeries nor change the
  // saved index.
  const data::TournamentBet* bet = City().SeriesProgress ? nullptr : SelectedBet();
  if (!bet) {
    return;
  }
  _pointsReward->SetText("<sprite=16> " + std::to_string(bet->PointsReward));
  _betReward->SetText("<sprite=4> " + ToShortString(bet->MinReward, MaxLength) + " - " +
                      ToShortString(bet->MaxReward, MaxLength));
  ShowBet(bet->Bet);
  // A copy of the whole map, so that the other cities keep their entries when it is stored again.
  auto saved = _storage->Saved().TournamentsCitiesLastSelectedBetsIndex;
  // The distance from the start of the list is the index, which works only because SelectedBet
  // points into that same list.
  saved[City().CityId] = static_cast<int>(bet - City().AvailableBets.data());
  _storage->Set(&data::PlayerSave::TournamentsCitiesLastSelectedBetsIndex, saved);
}

void CityModeContainerWithBetSlider::ShowAffordable() {
  _stake->UpdateAvailableBets(_profile->PlayerProfile().Wallet.Chips);
}

Task<> CityModeContainerWithBetSlider::StartOrContinue() {
  // Stays off until the service has answered, so that a second tap can't start another series
  // meanwhile. The catch below lets the code reach the line that turns it on again.
  _continue->SetInteractable(false);
  try {
    if (City().SeriesProgress) {
      co_await ContinueSeries(City());
    } else if (const data::TournamentBet* bet = SelectedBet()) {
      co_await StartSeries(City(), *bet);
    }
  } catch (const std::exception&) {
    LogFailure(std::current_exception());
  }
  _continue->SetInteractable(true);
}

// Takes copies, because the panel may get another city while this waits, and references into the
// old one would then dangle.
Task<> CityModeContainerWithBetSlider::StartSeries(data::City city, data::TournamentBet bet) {
  OperationResult result = co_await _series->StartTournamentSeries(city, bet);
  // Too few chips is the one failure that doesn't fetch the tournaments again.
  if (!result.Success && result.Key != ResultKeys::PlayerNotEnoughChips) {
    co_await _tournaments->GetTournaments(Lifetime());
  }
}

Task<> CityModeContainerWithBetSlider::ContinueSeries(data::City city) {
  // Needs a series in progress, which StartOrContinue has checked. A lost stage is resumed by a
  // call of its own.
  if (city.SeriesProgress->SeriesStageStatus == data::SeriesStageStatus::Defeated) {
    co_await _series->ResumeTournamentSeriesAfterDefeat(city);
  } else {
    co_await _series->ResumeTournamentSeries(city);
  }
}

}  // namespace client
