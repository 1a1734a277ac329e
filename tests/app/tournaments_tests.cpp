#include "app_test.h"
#include "competitions/grand_tournament/grand_tournament_leaderboard.h"
#include "competitions/grand_tournament/grand_tournament_tile.h"
#include "competitions/grand_tournament/tournament_reel_popup.h"

namespace client {

namespace {

class TournamentsAppTest : public AppTest {
 protected:
  template <class T>
  T* Find() {
    return app->GetStage().Root().FindBelow<T>();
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
