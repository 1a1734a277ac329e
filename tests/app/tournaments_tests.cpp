#include "app_test.h"
#include "competitions/grand_tournament/grand_tournament_group_tile.h"
#include "competitions/grand_tournament/grand_tournament_leaderboard.h"
#include "competitions/grand_tournament/grand_tournament_tile.h"
#include "competitions/grand_tournament/tournament_reel_popup.h"
#include "competitions/tournaments/city_mode_container.h"
#include "competitions/tournaments/tournament_reward_wheel_popup.h"
#include "competitions/tournaments/trophy_item.h"
#include "game/cards/release_visibility_controller.h"
#include "game/table/game_table.h"
#include "lobby/lobby_screen.h"
#include "net/hubs/social_socket_actions.h"
#include "offers/offers_service.h"
#include "offers/tournaments_offer_popup.h"
#include "room/base_game_actions.h"
#include "room/base_game_screen.h"
#include "room/game_room_actions.h"
#include "room/game_room_update_processor.h"
#include "room/tournament_series_actions.h"
#include "runtime/igame_room_actions.h"
#include "services/notifications/push_notifications_service.h"
#include "services/player/player_profile_service.h"
#include "services/texts/localization_service.h"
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
    EXPECT_FALSE(visitor->Sees("Stake")) << "it has been paid with the turn of the wheel";
    visitor->Tap(visitor->Find("Ready!"));
    visitor->WaitForPictures();
  }

  void WinStage(const std::string& picture) {
    BeginStage(picture);
    Table(R"("opponent":"surrender")");
  }

  void LoseStage() {
    BeginStage("next-stage");
    core::Start(Find<GameTable>()->Home()->Get<BaseGameActions>().Surrender());
  }

  using Game = data::QuarnGame;
  using Results = void (IRoomStateActionsHandler<Game>::*)(const RoomUpdate<Game>& update);

  /// Shows the table how a stage has ended, of which the service knows nothing.
  void EndStage(data::StageStatus status, Results results) {
    Scope& room = *Find<GameTable>()->Home();
    data::TournamentRoomUpdateData<Game> update;
    update.CityId = "london";
    update.SeriesStage = 1;
    update.StagesCount = 3;
    update.StageStatus = status;
    room.Get<GameRoomUpdateProcessor<Game>>().SpecificRoomStateActionsHandlers.Invoke(
        results, RoomUpdate<Game>(std::make_shared<data::TournamentRoomUpdateData<Game>>(update)));
  }

  void WinBeforeTheOthers() {
    EndStage(data::StageStatus::StageWon, &IRoomStateActionsHandler<Game>::OnPlayerWin);
    visitor->Wait(1);
  }

  /// The places that the ranking shows now.
  std::vector<std::string> Places() {
    std::vector<std::string> places;
    app->GetStage().Root().ForEachBelow<GrandTournamentLeaderboardPlayerTile>(
        [&](GrandTournamentLeaderboardPlayerTile& row) {
          row.GetNode().FindBelow<GrandTournamentPlaceComponent>()->GetNode().ForEachBelow<Text>([&](Text& place) {
            if (place.GetNode().IsShown()) {
              places.push_back(place.GetText());
            }
          });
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
  visitor->Press(*Find<ClickDetector>());
  visitor->Drag({0, 80}, 0.1);
  visitor->Drag({0, -80}, 0.1);
  visitor->Release();  // without a pull
  visitor->Wait(2.6);
  visitor->SavePicture("pictures/wheel-prize.png");

  WinStage("stage");
  visitor->WaitFor("Wins left");
  visitor->SavePicture("pictures/stage-won.png");
  LoseStage();
  visitor->WaitFor("You can still win");
  visitor->Wait(1.5);
  visitor->SavePicture("pictures/stage-lost.png");
  auto& pushes = Find<GameTable>()->Home()->Get<PushNotificationsService>();
  pushes.PushNotificationReceived.Raise({.Target = PushNotificationTarget::Chats});
  visitor->Wait(1);
  EXPECT_FALSE(Find<LobbyScreen>()) << "below the results";

  Change(R"({"offers":{"tournaments":{"canClaim":true,"showPopup":true,"popupWeight":1,"activeSeries":{
      "cityId":"prague","cityProgress":{"cityPoints":0,"cityPointsTarget":50,"trophyTier":1,"seriesStagesCount":2},
      "seriesProgress":{"selectedBet":100,"betReward":400,"pointsReward":50,"seriesStage":2,
      "seriesStageStatus":"Defeated"}}}}})");
  Start().WaitFor("Wins left: 1");  // after a crash in the middle
  visitor->WaitForPictures();
  visitor->SavePicture("pictures/offer-series.png");
  Change(R"({"offers":{}})");
  visitor->Tap(*Find<TournamentsOfferPopup>()->GetNode().FindBelow("continue"));
  visitor->WaitFor("You can still win");
  visitor->Wait(1.5);
  visitor->Tap(visitor->Find("🚪"));  // to look at the city
  visitor->WaitFor("Prague");
  visitor->Tap(visitor->Find("Prague"));
  visitor->WaitFor("They play here");
  visitor->SavePicture("pictures/city-series.png");
  visitor->Tap(*Find<CityModeContainerWithBetSlider>()->GetNode().FindBelow("continue"));
  visitor->WaitFor("You can still win");
  visitor->Wait(1.5);
  visitor->SavePicture("pictures/stage-again.png");
  visitor->Tap(*Find<BaseGameOverScreen>()->GetNode().FindBelow("payChips"));
  visitor->WaitFor("Ready!");
  const Node& discarded = *Find<ReleaseVisibilityController>()->GetNode().FindBelow("buttons");
  EXPECT_GE(discarded.ToStage()(Point()).x, app->GetStage().Root().Size().x) << "there is nothing to look at yet";
  WinStage("last-stage");
  visitor->WaitUntil([&] {
    auto* reel = Find<TournamentReelPopup>();
    return Find<BaseGameOverScreen>() || (reel && reel->IsActive());
  });
  EXPECT_TRUE(Find<BaseGameOverScreen>()) << "the points tell of a victory that the table has not shown yet";
  visitor->WaitFor("Victory!");
  visitor->Wait(1);
  visitor->SavePicture("pictures/series-won.png");
  visitor->Wait(3);
  visitor->SavePicture("pictures/series-points.png");
  auto place = [this] { return visitor->Find("Victory!").ToStage()({}).y; };
  float before = place();
  visitor->WaitFor("Prague trophy I");
  EXPECT_EQ(place(), before);
  visitor->Wait(0.5);
  visitor->SavePicture("pictures/trophy.png");
  visitor->Tap(*Find<BaseGameOverScreen>()->GetNode().FindBelow("getTrophy"));

  visitor->WaitFor("London");  // in the lobby, where the cities are open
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

TEST_F(TournamentsAppTest, ASeriesEndsOnceWhateverIsToldWhen) {
  width = 360;
  height = 640;
  Change(R"({"opponentDelay":0,"opponentWhims":0,"roomPause":0,"readyTime":300,"turnTime":300})");
  Start().WaitFor("·");
  visitor->Tap(visitor->Find("Tournaments"));
  int returns = 0;
  auto& rooms = Find<LobbyScreen>()->Home()->Get<GameRoomActions>();
  rooms.ReturnedFromTournament.Add(&rooms, [&] { ++returns; });
  const std::map<std::string, std::function<void()>> news = {
      {"prize",
       [this] {
         Control("hub", R"({"hub":"/social","method":"Tournament_SeriesCompleted","arguments":[
                     {"cityId":"london","cityPoints":60,"cityPointsDelta":20,"cityPointsTarget":50}]})");
       }},
      {"trophy",
       [this] {
         Control("hub", R"({"hub":"/social","method":"Tournament_TrophyUnlocked","arguments":[
                     {"cityId":"london","trophyTier":1}]})");
       }},
      {"results",
       [this] { EndStage(data::StageStatus::SeriesCompleted, &IRoomStateActionsHandler<Game>::OnGameResults); }},
      {"removal",
       [this] { Control("hub", R"({"hub":"/quarn/gameSocket","method":"Game_RemovedFromRoom","arguments":[7]})"); }},
  };
  const std::vector<std::vector<std::string>> orders = {{"prize", "trophy", "results", "removal"},
                                                        {"results", "removal", "trophy", "prize"},
                                                        {"results", "removal"},
                                                        {"results", "prize", "trophy"}};
  for (const std::vector<std::string>& order : orders) {
    Change(R"({"faults":[]})");
    visitor->WaitFor("London");
    visitor->Tap(visitor->Find("London"));
    visitor->WaitFor("They play here");
    visitor->Tap(*Find<CityModeContainerWithBetSlider>()->GetNode().FindBelow("continue"));
    if (returns == 0) {
      visitor->WaitFor("Spin");
      visitor->Tap(visitor->Find("Spin"));
      BeginStage("order");
    }
    visitor->WaitFor("🏳");
    Change(R"({"faults":[{"path":"/game/","status":200}]})");  // for who leaves
    int before = returns;
    for (const std::string& each : order) {
      news.at(each)();
      visitor->Wait(0.5);
    }
    if (std::ranges::find(order, "trophy") != order.end()) {
      float place = visitor->Find("Victory!").ToStage()({}).y;
      visitor->WaitFor("London trophy I");
      EXPECT_EQ(visitor->Find("Victory!").ToStage()({}).y, place) << "though it brings no more points";
      visitor->Tap(visitor->Find("Collect"));
    }
    visitor->WaitFor("London");
    visitor->Wait(5);
    EXPECT_EQ(returns, before + 1);
  }
}

TEST_F(TournamentsAppTest, NoWheelComesOverAnotherGame) {
  Change(R"({"faults":[{"path":"/api/v1/tournaments/rollRewardWheel","delay":3}]})");
  Start().WaitFor("·");
  auto openCity = [this](const std::string& player) {
    visitor->Tap(visitor->Find("Tournaments"));
    visitor->WaitFor("London");
    visitor->Tap(visitor->Find("London"));
    visitor->WaitFor("They play here");
    visitor->Tap(*Find<CityModeContainerWithBetSlider>()->GetNode().FindBelow("continue"));
    visitor->WaitForPictures();
    Control("pay", R"({"playerId":)" + player + R"(,"currency":"Chips","amount":50000,"reason":"game_end"})");
    visitor->Wait(0.5);
  };
  openCity("100001");
  app->OnKey(device::Key::Back, false, false);
  visitor->Tap(visitor->Find("Prague"));
  auto* panel = Find<CityModeContainerWithBetSlider>();
  EXPECT_FALSE(panel->GetNode().FindBelow("continue")->Find<Button>()->IsInteractable()) << "as a stake is on its way";
  core::Start(Find<LobbyScreen>()->Home()->Get<IGameRoomActions>().Play());
  for (int i = 0; i < 5; ++i) {
    visitor->WaitForPictures();
    EXPECT_FALSE(Find<TournamentRewardWheelPopup>());
  }
  EXPECT_TRUE(Find<GameTable>());
  visitor->SavePicture("pictures/wheel-too-late.png");

  End();
  std::filesystem::remove_all(folder / "client");
  Change(R"({"faults":[]})");
  Start().WaitFor("·");
  openCity("100002");
  visitor->WaitFor("Spin");
  core::Start(Find<LobbyScreen>()->Home()->Get<IGameRoomActions>().Play());  // as an invitation does
  for (int i = 0; i < 600 && !Find<GameTable>(); ++i) {
    visitor->Wait(1 / 60.0);
  }
  visitor->Wait(1);
  EXPECT_FALSE(Find<TournamentRewardWheelPopup>());
  visitor->WaitForPictures();
  EXPECT_TRUE(Find<GameTable>());
}

TEST_F(TournamentsAppTest, AStageThatIsOverLeadsOnAlsoAfterABreak) {
  width = 360;
  height = 640;
  Change(R"({"opponentDelay":0,"opponentWhims":0,"roomPause":0,"readyTime":300,"turnTime":300})");
  Start().WaitFor("·");
  visitor->Tap(visitor->Find("Tournaments"));
  visitor->WaitFor("Prague");
  visitor->Tap(visitor->Find("Prague"));
  visitor->WaitFor("They play here");
  visitor->Tap(*Find<CityModeContainerWithBetSlider>()->GetNode().FindBelow("continue"));
  visitor->WaitFor("Spin");
  Change(R"({"faults":[{"path":"/api/v1/tournamentLobby/resumeSeries","status":500}]})");
  visitor->Tap(visitor->Find("Spin"));
  visitor->WaitFor("Go on");  // as the stake is paid
  app->OnKey(device::Key::Back, false, false);
  visitor->WaitFor("Go on");  // among the cities, too
  Change(R"({"faults":[]})");
  visitor->Tap(visitor->Find("Prague"));
  visitor->Tap(visitor->Find("Go on"));

  auto loseLine = [this] {
    // As whoever comes back too late is told, unless the client finds that out before.
    Control("hub", R"({"hub":"/quarn/gameSocket","method":"Game_RemovedFromRoom","arguments":[5]})");
    Control("hub", R"({"hub":"/quarn/gameSocket","method":"drop"})");
    visitor->Wait(1.5);
  };
  auto expectTable = [this] {
    visitor->WaitFor("Ready!");
    visitor->Wait(2);
    EXPECT_TRUE(visitor->Sees("Ready!")) << "the removal was from the table before";
  };
  WinStage("break");
  visitor->WaitFor("Wins left");
  loseLine();
  expectTable();
  LoseStage();
  visitor->WaitFor("You can still win");
  loseLine();
  visitor->Tap(*Find<BaseGameOverScreen>()->GetNode().FindBelow("payChips"));
  expectTable();

  LoseStage();
  visitor->WaitFor("You can still win");
  Change(R"({"faults":[{"path":"/api/v1/tournaments/exitSeries","status":500,"delay":2}]})");
  Task<bool> isOut = Find<BaseGameOverScreen>()->Home()->Get<TournamentSeriesActions>().ExitSeries();
  loseLine();
  while (!isOut.IsDone()) {
    visitor->Wait(0.1);
  }
  EXPECT_FALSE(isOut.Result());
  visitor->Wait(0.5);
  EXPECT_TRUE(visitor->Sees("You can still win"));
  EXPECT_TRUE(Find<BaseGameOverScreen>());

  // In a tunnel the attempt to leave is given up before the lines are back.
  Change(R"({"faults":[{"path":"/api","delay":60},{"path":"/social","status":503},{"path":"/quarn","status":503}]})");
  Control("hub", R"({"hub":"/","method":"drop"})");
  isOut = Find<BaseGameOverScreen>()->Home()->Get<TournamentSeriesActions>().ExitSeries();
  visitor->WaitFor("No connection");
  while (!isOut.IsDone()) {
    visitor->Wait(0.1);
  }
  Change(R"({"faults":[]})");
  EXPECT_TRUE(visitor->WaitUntil([this] { return !visitor->Sees("No connection"); }));
  EXPECT_TRUE(Find<BaseGameOverScreen>());

  core::Start(Find<BaseGameOverScreen>()->Home()->Get<TournamentSeriesActions>().ExitSeries());
  visitor->WaitFor("London");  // in the lobby, where the cities are open
  visitor->Wait(1);
  auto* offer = static_cast<const data::TournamentsOfferResponse*>(
      Find<LobbyScreen>()->Home()->Get<OffersService>().FindHandler("tournaments")->Offer());
  EXPECT_FALSE(offer && offer->ActiveSeries) << "nobody is to go on with a series that he has given up";
}

TEST_F(TournamentsAppTest, TheCitiesAreOffered) {
  Change(R"({"offers":{"tournaments":{"canClaim":true,"showPopup":true,"popupWeight":1,
      "greatestRewardChipsCount":3200000}}})");
  Start().WaitFor("3 200 000");
  visitor->WaitForPictures();
  visitor->SavePicture("pictures/offer-cities.png");
  std::string first = Find<TournamentsOfferGalleryItem>()->GetNode().FindBelow("name")->Find<Text>()->GetText();
  visitor->Wait(2.3);
  visitor->SavePicture("pictures/offer-cities-passing.png");
  visitor->Wait(1);
  EXPECT_NE(Find<TournamentsOfferGalleryItem>()->GetNode().FindBelow("name")->Find<Text>()->GetText(), first);
  visitor->Tap(*Find<TournamentsOfferPopup>()->GetNode().FindBelow("play"));
  visitor->WaitFor("Prague");
  visitor->Tap(visitor->Find("Prague"));
  visitor->WaitFor("They play here");
  auto* panel = Find<CityModeContainerWithBetSlider>();
  data::City poor = panel->City();
  poor.AvailableBets.clear();
  panel->SetData(poor);
  visitor->WaitForPictures();
  visitor->SavePicture("pictures/city-without-stakes.png");
  EXPECT_FALSE(panel->GetNode().FindBelow("continue")->Find<Button>()->IsInteractable());
}

/// At a table of three, one may have won while the others still play.
TEST_F(TournamentsAppTest, WhoHasWonGoesOnWithTheOthersOrBeforeThem) {
  Change(R"({"opponentDelay":0,"opponentWhims":0,"roomPause":0,"readyTime":300,"turnTime":300})");
  Start().WaitFor("·");
  visitor->Tap(visitor->Find("Tournaments"));
  visitor->WaitFor("London");
  visitor->Tap(visitor->Find("London"));
  visitor->WaitFor("They play here");
  visitor->Tap(*Find<CityModeContainerWithBetSlider>()->GetNode().FindBelow("continue"));
  visitor->WaitFor("Spin");
  visitor->Tap(visitor->Find("Spin"));

  BeginStage("three");
  WinBeforeTheOthers();
  visitor->SavePicture("pictures/three-won.png");
  visitor->Wait(4);
  visitor->SavePicture("pictures/three-watch.png");
  EXPECT_TRUE(visitor->Sees("Go on"));
  EXPECT_FALSE(Find<BaseGameOverScreen>());
  Table(R"("opponent":"surrender")");
  visitor->WaitFor("Ready!");
  EXPECT_FALSE(visitor->Sees("Go on"));

  BeginStage("three-next");
  WinBeforeTheOthers();
  visitor->Wait(4);
  visitor->Tap(visitor->Find("Go on"));  // but the service knows that he has cards
  visitor->Wait(2);
  Change(R"({"faults":[{"path":"/game/","status":200}]})");
  Ref<GameTable> table = Find<GameTable>();
  visitor->Tap(visitor->Find("Go on"));
  visitor->Wait(4);
  EXPECT_FALSE(table);
  EXPECT_TRUE(Find<GameTable>());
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
  for (int i = 0; i < 2; ++i) {  // which is there already at the second time
    visitor->Tap(visitor->Find("6 - 20"));
    visitor->WaitForPictures();
    visitor->SavePicture("pictures/grand-group.png");
    EXPECT_EQ(Places().at(0), "6");
  }

  // The season ends while the next group loads, which is then that of the new one.
  Change(R"({"seasonSeconds":1,"faults":[{"path":"/api/v1/grandTournament","times":2,"delay":2}]})");
  visitor->Tap(visitor->Find("21 - 80"));
  for (int i = 0; i < 4; ++i) {
    visitor->WaitForPictures();
  }
  Change(R"({"seasonSeconds":600})");
  for (int i = 0; i < 3; ++i) {  // until the last of the short seasons is over
    visitor->WaitForPictures();
  }
  visitor->SavePicture("pictures/grand-rotated.png");

  // What changes while the hub is away is asked for.
  visitor->WaitFor("Nobody is here yet");
  Control("hub", R"({"hub":"/social","method":"hush"})");
  Control("grandTournament", R"({"playerId":100001,"amount":50})");
  Control("hub", R"({"hub":"/social","method":"drop"})");
  for (int i = 0; i < 60 && visitor->Sees("Nobody is here yet"); ++i) {
    visitor->WaitForPictures();
  }
  EXPECT_FALSE(visitor->Sees("Nobody is here yet"));
  EXPECT_TRUE(visitor->Sees("Legend"));
  Find<GrandTournamentGroupTile>()->Show({.ProfileStatusIdReward = "new to the client"}, false);
  EXPECT_FALSE(visitor->Sees("Legend"));
  Find<LobbyScreen>()->Home()->Get<LocalizationService>().UpdateAndSave(
      "key,en\ncurrency.text.days_other,{value} days of VIP\n", "that of the server");
  Find<GrandTournamentGroupTile>()->Show({.VipStatusRewardDurationDays = 30}, false);
  EXPECT_TRUE(visitor->Sees("30 days of VIP"));
  app->OnKey(device::Key::Back, false, false);
  visitor->Wait(0.5);
  EXPECT_TRUE(Find<GrandTournamentTile>()->GetNode().IsShown());
}

/// Soon after each start and each break all is loaded anew.
TEST_F(TournamentsAppTest, ARankingThatIsLoadedAnewStaysBeforeWhoReadsIt) {
  Start().WaitFor("·");
  auto& social = Find<LobbyScreen>()->Home()->Get<SocialSocketActions>();
  WaitForNews(social);
  visitor->Tap(visitor->Find("Tournaments"));
  visitor->WaitFor("No place yet");
  visitor->Tap(*Find<GrandTournamentTile>());
  visitor->WaitFor("21 - 80");
  visitor->Tap(visitor->Find("21 - 80"));
  visitor->WaitForPictures();
  auto& ranking = *Find<GrandTournamentLeaderboard>()->GetNode().FindBelow("leaderboard")->Find<List>();
  ranking.ScrollBy(500);
  float seen = ranking.Before();
  Change(R"({"faults":[{"path":"/api/v1/grandTournament","delay":1}]})");
  social.NewsMissed.Raise();
  visitor->Wait(0.5);
  EXPECT_TRUE(ranking.GetNode().IsShown());
  visitor->Wait(2);
  visitor->WaitForPictures();
  EXPECT_NEAR(ranking.Before(), seen, 1);
}

}  // namespace

}  // namespace client
