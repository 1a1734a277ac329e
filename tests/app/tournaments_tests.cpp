#include "app_test.h"
#include "competitions/cities/city_mode_container.h"
#include "competitions/cities/trophies_popups.h"
#include "competitions/grand_tournament/grand_tournament_leaderboard.h"
#include "competitions/grand_tournament/grand_tournament_tile.h"
#include "competitions/grand_tournament/tournament_reel_popup.h"
#include "game/room/base_game_screen.h"
#include "services/player/player_profile_service.h"
#include "ui/widgets/click_detector.h"

namespace client {

namespace {

class TournamentsAppTest : public AppTest {
 protected:
  template <class T>
  T* Find() {
    return app->GetStage().Root().FindBelow<T>();
  }

  void Table(const std::string& action) { Control("table", R"({"playerId":100001,)" + action + "}"); }

  void BeginStage(const std::string& picture) {
    visitor->WaitFor("Ready!");
    visitor->WaitForPictures();
    visitor->SavePicture("pictures/" + picture + "-ready.png");
    visitor->Tap(visitor->Find("Ready!"));
    visitor->WaitForPictures();
  }

  void WinStage(const std::string& picture) {
    BeginStage(picture);
    Table(R"("opponent":"surrender")");
  }

  void LoseStage() {
    BeginStage("next-stage");
    Table(R"("seconds":400)");  // in which nobody has made a move
  }

  /// The places that the ranking shows now.
  std::vector<std::string> Places() {
    std::vector<std::string> places;
    app->GetStage().Root().ForEachBelow<GrandTournamentLeaderboardPlayerTile>(
        [&](GrandTournamentLeaderboardPlayerTile& row) {
          if (row.GetNode().IsShown()) {
            places.push_back(row.GetNode().FindBelow("place")->FindBelow("place")->Find<Text>()->GetText());
          }
        });
    return places;
  }
};

TEST_F(TournamentsAppTest, ASeriesLeadsToItsPrize) {
  Change(R"({"opponentDelay":0,"opponentWhims":0,"roomPause":0,"readyTime":300,"turnTime":300})");
  Start().WaitFor("·");
  visitor->Tap(visitor->Find("Tournaments"));
  visitor->WaitFor("Prague");
  visitor->WaitForPictures();
  visitor->SavePicture("pictures/cities.png");
  visitor->Tap(visitor->Find("Prague"));
  visitor->WaitFor("They play here");
  visitor->WaitForPictures();
  visitor->SavePicture("pictures/city.png");
  auto* panel = Find<CityModeContainerWithBetSlider>();
  visitor->Tap(*panel->GetNode().FindBelow("continue"));
  visitor->WaitFor("Spin");
  visitor->SavePicture("pictures/wheel.png");
  visitor->Press(*Find<ClickDetector>());  // and let go without a pull
  visitor->Release();
  visitor->Tap(visitor->Find("Spin"));
  visitor->Wait(2.6);
  visitor->SavePicture("pictures/wheel-prize.png");

  WinStage("stage");
  visitor->WaitFor("Wins left");
  visitor->SavePicture("pictures/stage-won.png");
  LoseStage();
  visitor->WaitFor("You can still win");
  visitor->Wait(1.5);
  visitor->SavePicture("pictures/stage-lost.png");

  Start().WaitFor("·");  // after a crash in the middle
  visitor->Tap(visitor->Find("Tournaments"));
  visitor->WaitFor("Prague");
  visitor->Tap(visitor->Find("Prague"));
  visitor->WaitFor("They play here");
  visitor->SavePicture("pictures/city-series.png");
  visitor->Tap(*Find<CityModeContainerWithBetSlider>()->GetNode().FindBelow("continue"));
  visitor->WaitFor("You can still win");
  visitor->Wait(1.5);
  visitor->SavePicture("pictures/stage-again.png");
  visitor->Tap(*Find<BaseGameOverScreen>()->GetNode().FindBelow("payChips"));
  WinStage("last-stage");
  visitor->WaitFor("Prague trophy I");
  visitor->Wait(0.5);
  visitor->SavePicture("pictures/trophy.png");
  visitor->Tap(*Find<BaseGameOverScreen>()->GetNode().FindBelow("getTrophy"));

  visitor->WaitFor("Prague");  // among the cities, where the player has come from
  visitor->Tap(visitor->Find("Prague"));
  visitor->WaitFor("They play here");
  visitor->Tap(*Find<CityModeContainerWithBetSlider>()->GetNode().FindBelow("trophies"));
  visitor->WaitFor("Win trophies in");
  visitor->Tap(*Find<TrophyItem>());
  visitor->WaitForPictures();
  visitor->SavePicture("pictures/trophies.png");
  visitor->Tap(*Find<TrophyItem>()->GetNode().FindBelow("equip"));
  visitor->WaitForPictures();
  visitor->SavePicture("pictures/trophy-worn.png");
  EXPECT_EQ(Find<TrophyItem>()->Home()->Get<PlayerProfileService>().PlayerProfile().SelectedTrophy.CityId, "prague");
}

TEST_F(TournamentsAppTest, TheGrandTournamentIsSeenFromItsFirstPointToItsEnd) {
  Start().WaitFor("·");
  visitor->Tap(visitor->Find("Tournaments"));
  visitor->WaitFor("No place yet");
  visitor->SavePicture("pictures/grand-unranked.png");
  Control("grandTournament", R"({"playerId":100001,"amount":40})");
  for (int i = 0; i < 600 && !Find<TournamentReelPopup>(); ++i) {
    visitor->Wait(1 / 60.0);
  }
  visitor->Wait(1);
  visitor->SavePicture("pictures/grand-reel.png");
  visitor->Wait(5);

  visitor->Tap(*Find<GrandTournamentTile>());
  visitor->WaitFor("Legend");
  visitor->Wait(1);
  visitor->WaitForPictures();
  visitor->SavePicture("pictures/grand-board.png");
  visitor->Tap(visitor->Find("6 - 20"));
  visitor->Wait(1);
  visitor->WaitForPictures();
  visitor->SavePicture("pictures/grand-group.png");

  // The season ends while the next group loads, which is then that of the new one.
  Change(R"({"seasonSeconds":1,"faults":[{"path":"/api/v1/grandTournament","times":2,"delay":2}]})");
  visitor->Tap(visitor->Find("21 - 80"));
  for (int i = 0; i < 4; ++i) {
    visitor->WaitForPictures();
  }
  Change(R"({"seasonSeconds":600})");
  visitor->WaitForPictures();
  visitor->SavePicture("pictures/grand-rotated.png");
  app->OnKey(device::Key::Back, false, false);
  visitor->Wait(0.5);
  EXPECT_TRUE(Find<GrandTournamentTile>()->GetNode().IsShown());
}

}  // namespace

}  // namespace client
