#pragma once

#include "grand_tournament/grand_tournament_leaderboard.h"
#include "grand_tournament/grand_tournament_tile.h"
#include "ui/framework/lobby_tab.h"
#include "util/rate_limiter.h"

namespace client {

class AnalService;
class TournamentsService;

/// The grand tournament, with its ranking behind it.
class TournamentsTab : public LobbyTab {
 public:
  TournamentsTab();

  void OnEnable() override;
  void OnDisable() override { ShowLeaderboard(false); }

  /// Goes back from the ranking.
  bool HandleBackButton() override;

 private:
  Task<> Initialize();
  void ShowLeaderboard(bool isShown);

  Inject<AnalService> _analService;
  Inject<GrandTournamentService> _grandTournamentService;
  Inject<TournamentsService> _tournaments;
  Child<Node> _cities{"cities"};
  Child<Node> _content{"content"};
  Child<Node> _loader{"loader"};
  Child<GrandTournamentTile> _grandTournament{"grandTournament"};
  Child<GrandTournamentLeaderboard> _leaderboard{"leaderboard"};
  RateLimiter _updateTournamentsRateLimiter{30};
};

}  // namespace client
