#pragma once

#include "grand_tournament/grand_tournament_leaderboard.h"
#include "grand_tournament/grand_tournament_tile.h"
#include "tournaments/city_mode_container.h"
#include "ui/framework/lobby_tab.h"
#include "util/rate_limiter.h"

namespace client {

class SocialSocketActions;
class TournamentsService;

/// The lobby tab with the grand tournament and the cities. Each of them opens its own page when tapped.
class TournamentsTab : public LobbyTab {
 public:
  TournamentsTab();

  void OnEnable() override;
  void OnDisable() override { ClosePage(); }

  /// Closes the page of a city or the leaderboard. Returns false if none is open.
  bool HandleBackButton() override;

 private:
  Task<> Initialize();
  Task<> Load();
  void ShowCities();
  void ShowStartedSeries(const data::City& city);
  void ShowCity(const data::City& city);
  void ShowLeaderboard();
  void ShowPage(const Component* page);  // the list of cities if null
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

  // Created when first opened.
  WeakRef<CityModeContainerWithBetSlider> _cityPanel;
  WeakRef<GrandTournamentLeaderboard> _leaderboard;
};

}  // namespace client
