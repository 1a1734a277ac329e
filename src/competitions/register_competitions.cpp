#include "register_competitions.h"

#include "cities/tournaments_service.h"
#include "grand_tournament/grand_tournament_end_popup.h"
#include "grand_tournament/grand_tournament_service.h"
#include "grand_tournament/tournament_reel_popup.h"
#include "leagues/league_reel_popup.h"
#include "leagues/league_reel_popup_model.h"
#include "leagues/league_reward_popup.h"
#include "leagues/league_tab.h"
#include "leagues/league_widget.h"
#include "leagues/leagues_service.h"
#include "tournaments_tab.h"

namespace client {

void RegisterCompetitionsViews(Scope& scope) {
  scope.Get<Templates>()
      .Add<GrandTournamentLeaderboard, GrandTournamentTile, LeagueBreakthroughTile, LeagueReelPositionComponent,
           LeagueRewardsTile, LeagueTab, LeagueWidget, LeaguesSlider, TournamentsTab>();
  RegisterViews<GrandTournamentEndPopup, GrandTournamentGroupTile, GrandTournamentHintPopup,
                GrandTournamentLeaderboardPlayerTile, GrandTournamentStatusStand, TournamentReelPopup>(scope);
  RegisterViews<LeagueHintPopup, LeagueMoveScrollElement, LeaguePlayerTile, LeagueReelPopup, LeagueRewardPopup,
                LeagueScrollChip>(scope);
}

void RegisterCompetitionsServices(Scope& scope) {
  scope.Singleton<LeaguesService>();
  scope.Singleton<LeagueReelPopupModel>();
  scope.Singleton<TournamentsService>();
  scope.Singleton<GrandTournamentService>();
  scope.Singleton<LeagueMailHandler>().As<IMailHandler>();
  scope.Singleton<MailPopupHandler<GrandTournamentEndPopup, data::MailType::GrandTournamentReward>>()
      .As<IMailHandler>();
}

}  // namespace client
