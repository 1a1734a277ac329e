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

/// A city in which a series goes on, with what that brings and the way there.
class CityModeContainer : public CityInformationContainer {
 public:
  CityModeContainer();

  bool SetData(const data::City& city) override;

 protected:
  void SetupSeries(const data::SeriesProgress& progress) override;
  void ShowRewards(const std::string& points, const std::string& chips);

  // Where none goes on.
  virtual bool MayStartSeries() const { return false; }
  virtual Task<> StartSeries() { co_return; }

  InjectLater<TournamentSeriesActions> _series;  // Domino has none

 private:
  void ShowWay();
  Task<> StartOrContinue();
  Task<> ContinueSeries(data::City city);

  Child<Text> _pointsReward{"pointsReward"};
  Child<Text> _betReward{"betReward"};
};

/// Where a series is also begun, for a stake that the player chooses.
class CityModeContainerWithBetSlider : public CityModeContainer {
 public:
  CityModeContainerWithBetSlider();

  Event<> CloseButtonClicked;
  Event<> StartFailed;  // of a series, of which the server may know more than is shown

  bool SetData(const data::City& city) override;

 private:
  void SetupBets() override;
  bool MayStartSeries() const override { return SelectedBet() && !_series->IsStarting(); }
  Task<> StartSeries() override;
  void ShowRules();
  void ShowTrophies();
  void ShowAffordable();
  void ShowSelectedBet();
  const data::TournamentBet* SelectedBet() const;
  std::size_t FirstBet() const;
  Task<> StartSeries(data::City city, data::TournamentBet bet);

  Inject<IPlayerStorageService> _storage;
  Inject<IUIController> _uiController;
  Inject<PlayerProfileService> _profile;
  Child<States> _started{"started"};
  Child<Button> _close{"close"};
  Child<Button> _info{"info"};
  Child<Button> _trophies{"trophies"};
  Child<TrophyContainer> _currentTrophy{"currentTrophy"};
  Child<LocalizedText> _trophyName{"trophyName"};
  Child<BetSlider> _stake{"stake"};
  Child<LocalizedText> _rewardsTitle{"rewardsTitle"};
  Child<Text> _seriesCount{"seriesCount"};
  Children<TableSettingCell> _rules{"rules"};
  Child<CityRecentPlayersWidget> _recentPlayers{"recentPlayers"};
};

}  // namespace client
