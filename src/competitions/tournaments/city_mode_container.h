#pragma once

#include "city_information_container.h"
#include "city_recent_players_widget.h"
#include "matchmaking/bet_slider.h"
#include "matchmaking/table_setting_cell.h"
#include "room/tournament_series_actions.h"

namespace client {

class IPlayerStorageService;
class IUIController;
class PlayerProfileService;

/// Shows a city in which the player has started a series of games. Contains the rewards, and a button to continue the
/// series.
class CityModeContainer : public CityInformationContainer {
 public:
  CityModeContainer();

 protected:
  void ShowCity(const data::CityPreset& preset) override;
  void SetupSeries(const data::SeriesProgress& progress) override;
  void ShowRewards(const std::string& points, const std::string& chips);

  // Overridden by subclasses that can also start a series.
  virtual bool CanStartSeries() const { return false; }
  virtual Task<> StartSeries() { co_return; }

  InjectLazy<TournamentSeriesActions> _series;  // not registered in Domino

 private:
  void UpdateContinueButton();
  Task<> StartOrContinue();
  Task<> ContinueSeries(data::City city);

  Child<Text> _pointsReward{"pointsReward"};
  Child<Text> _betReward{"betReward"};
};

/// A CityModeContainer that also lets the player choose a bet and start a series.
class CityModeContainerWithBetSlider : public CityModeContainer {
 public:
  CityModeContainerWithBetSlider();

  Event<> CloseButtonClicked;
  Event<> CityOutdated;  // the server may have started a series although the request has failed

 private:
  void ShowCity(const data::CityPreset& preset) override;
  void SetupBets() override;
  bool CanStartSeries() const override { return SelectedBet() && !_series->IsStarting(); }
  Task<> StartSeries() override;
  void ShowRules();
  void ShowTrophies(const data::CityPreset& preset);
  void ShowAffordableBets();
  void ShowAndSaveSelectedBet();
  const data::TournamentBet* SelectedBet() const;  // null if the city has no bets
  std::size_t GetInitialBetIndex() const;

  Inject<IPlayerStorageService> _playerStorage;
  Inject<IUIController> _uiController;
  Inject<PlayerProfileService> _profile;
  Child<States> _seriesLook{"started"};
  Child<Button> _closeButton{"close"};
  Child<Button> _infoButton{"info"};
  Child<Button> _trophiesButton{"trophies"};
  Child<TrophyContainer> _currentTrophy{"currentTrophy"};
  Child<LocalizedText> _trophyName{"trophyName"};
  Child<BetSlider> _betSlider{"betSlider"};
  Child<LocalizedText> _rewardsTitle{"rewardsTitle"};
  Child<Text> _stageCount{"stageCount"};
  Children<TableSettingCell> _rules{"rules"};
  Child<CityRecentPlayersWidget> _recentPlayers{"recentPlayers"};
};

}  // namespace client
