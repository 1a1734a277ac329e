/*
 * Makes the views and services of leagues, tournaments and the grand tournament known to a Scope.
 * One function registers the view classes, and the other registers the services as singletons,
 * some of them under an interface.
 */
#include "register_competitions.h"

#include "grand_tournament/grand_tournament_end_popup.h"
#include "grand_tournament/grand_tournament_hint_popup.h"
#include "grand_tournament/grand_tournament_service.h"
#include "grand_tournament/tournament_reel_popup.h"
#include "leagues/league_hint_popup.h"
#include "leagues/league_reel_popup.h"
#include "leagues/league_reel_popup_model.h"
#include "leagues/league_reward_popup.h"
#include "leagues/league_scroll_chip.h"
#include "leagues/league_tab.h"
#include "leagues/league_widget.h"
#include "leagues/leagues_service.h"
#include "players/badge/trophy_group_preview.h"
#include "tournaments/city_mode_container.h"
#include "tournaments/city_recent_players_widget.h"
#include "tournaments/city_tile.h"
#include "tournaments/my_trophies_popup.h"
#include "tournaments/tournament_reward_wheel_popup.h"
#include "tournaments/tournaments_hint_popup.h"
#include "tournaments/tournaments_offer_gallery.h"
#include "tournaments/tournaments_service.h"
#include "tournaments/trophies_popup.h"
#include "tournaments/trophy_item.h"
#include "tournaments/wheel_slot.h"
#include "tournaments_tab.h"

namespace client {

// The first list goes directly to the scope's Templates, the others through helpers that take the
// scope. Each class is named as a template argument, so a new view has to be added to one of these
// lists and its header included above.
void RegisterCompetitionViews(Scope& scope) {
  scope.Get<Templates>()
      .RegisterComponents<CityModeContainer, CityProgressContainer, CityRecentPlayersWidget, GrandTournamentTile,
                          LeagueBreakthroughTile, LeagueReelPositionComponent, LeagueRewardsTile, LeagueTab,
                          LeagueWidget, LeaguesSlider, SeriesProgressContainer, StageState, TournamentsOfferGallery,
                          TournamentsOfferGalleryItem, TournamentsTab, WheelSlot>();
  RegisterViews<CityModeContainerWithBetSlider, CityTile, MyTrophiesPopup, TournamentRewardWheelPopup,
                TournamentsHintPopup, TrophiesPopup, TrophyItem>(scope);
  // Registered on its own because it passes a string along, which the lists of types have no room
  // for.
  RegisterView<TrophyGroupPreview>(scope, "CityTab");
  RegisterViews<GrandTournamentEndPopup, GrandTournamentGroupTile, GrandTournamentHintPopup, GrandTournamentLeaderboard,
                GrandTournamentLeaderboardPlayerTile, GrandTournamentStatusStand, TournamentReelPopup>(scope);
  RegisterViews<LeagueHintPopup, LeagueMoveScrollElement, LeaguePlayerTile, LeagueReelPopup, LeagueRewardPopup,
                LeagueScrollChip>(scope);
}

void RegisterCompetitionServices(Scope& scope) {
  // No constructor arguments are passed in these calls. LeaguesService, for example, has a default
  // constructor and declares what it needs as Inject members.
  scope.Singleton<LeaguesService>();
  scope.Singleton<LeagueReelPopupModel>();
  scope.Singleton<TournamentsService>();
  scope.Singleton<TournamentWheel>().As<ITournamentWheel>();
  scope.Singleton<GrandTournamentService>();
  // This and the next registration share the interface IMailHandler, so the interface alone does
  // not identify one of them.
  scope.Singleton<LeagueMailHandler>().As<IMailHandler>();
  // The popup and the mail type are both template arguments, so this pairing needs no handler
  // class of its own.
  scope.Singleton<MailPopupHandler<GrandTournamentEndPopup, data::MailType::GrandTournamentReward>>()
      .As<IMailHandler>();
}

}  // namespace client
