#pragma once

#include "grand_tournament/grand_tournament_leaderboard.h"
#include "grand_tournament/grand_tournament_tile.h"
#include "tournaments/city_mode_container.h"
#include "ui/framework/lobby_tab.h"
#include "util/rate_limiter.h"
#include "util/refresher.h"

namespace client {

class SocialSocketActions;
class TournamentsService;

/// The lobby tab with the grand tournament and the tournament cities. Tapping one of them opens its page.
class TournamentsTab : public LobbyTab {
 public:
  TournamentsTab();

  void OnEnable() override;
  void OnDisable() override { ClosePage(); }

  /// Closes the open city page or leaderboard. Returns false if neither is open.
  bool HandleBackButton() override;

 private:
  void ReloadBehindLoader();
  void Show();
  void ShowCities();
  void UpdateOpenPageIfSeriesStarted();
  void ShowCity(const data::City& city);
  void ShowLeaderboard();
  void ShowPage(const Component* page);  // if null, shows the list of cities
  void ClosePage() { ShowPage(nullptr); }

  Inject<SocialSocketActions> _social;
  Inject<GrandTournamentService> _grandTournamentService;
  Inject<TournamentsService> _tournaments;
  Child<Node> _cities{"cities"};
  Child<Node> _content{"content"};
  Child<Node> _loader{"loader"};
  Child<GrandTournamentTile> _grandTournament{"grandTournament"};
  Child<Node> _cityTiles{"cityTiles"};
  RateLimiter _updateTournamentsRateLimiter{30};
  Refresher _refresher;

  // Created when first opened.
  WeakRef<CityModeContainerWithBetSlider> _cityPanel;
  WeakRef<GrandTournamentLeaderboard> _leaderboard;
};

}  // namespace client
