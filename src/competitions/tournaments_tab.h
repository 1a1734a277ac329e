#pragma once

#include "grand_tournament/grand_tournament_leaderboard.h"
#include "grand_tournament/grand_tournament_tile.h"
#include "tournaments/city_mode_container.h"
#include "ui/framework/lobby_tab.h"
#include "util/rate_limiter.h"

namespace client {

class SocialSocketActions;
class TournamentsService;

/// The cities with their series, and the grand tournament above them. Behind each waits a page of its own.
class TournamentsTab : public LobbyTab {
 public:
  TournamentsTab();

  void OnEnable() override;
  void OnDisable() override { ShowPage(nullptr); }

  /// Goes back from a city or the ranking.
  bool HandleBackButton() override;

 private:
  Task<> Initialize();
  Task<> Load();
  void ShowCities();
  void ShowCity(const data::City& city);
  void ShowLeaderboard();

  /// None for the cities themselves.
  void ShowPage(const Component* page);

  Inject<SocialSocketActions> _social;
  Inject<GrandTournamentService> _grandTournamentService;
  Inject<TournamentsService> _tournaments;
  Child<Node> _cities{"cities"};
  Child<Node> _content{"content"};
  Child<Node> _loader{"loader"};
  Child<GrandTournamentTile> _grandTournament{"grandTournament"};
  Child<Node> _cityTiles{"cityTiles"};
  RateLimiter _updateTournamentsRateLimiter{30};

  // They are made when they are first seen.
  Ref<CityModeContainerWithBetSlider> _cityPanel;
  Ref<GrandTournamentLeaderboard> _leaderboard;
};

}  // namespace client
