/*
 * Plays tournaments in the whole client against a test service, tapping and waiting like a player.
 * ConfigureService sets rules, offers and failures, and Control makes the service act, for example
 * by adding points or dropping a hub. Stages are either really finished by the service or ended in
 * the client alone with EndStage, which leaves the service believing that the game still runs;
 * several tests depend on that difference. The tests cover the series of a city, its wheel and
 * trophies, the offer, the grand tournament, and what the player sees when connections fail or
 * events arrive in another order.
 */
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
#include "room/game_room_update_processor.h"
#include "room/room_transitions.h"
#include "room/tournament_series_actions.h"
#include "runtime/igame_room_actions.h"
#include "services/notifications/push_notifications_service.h"
#include "services/player/player_profile_service.h"
#include "services/texts/localization_service.h"
#include "ui/widgets/click_detector.h"

namespace client {

namespace {

// Services are reached through the scope of a component on the stage, so a test must first wait
// until a screen with that component is open.
class TournamentsAppTest : public AppTest {
 protected:
  // Gives null if the tree has no such component, and tests use this to check that a screen is
  // closed. Look the component up again after a change of screen instead of keeping the pointer.
  template <class T>
  T* Find() {
    return app->GetStage().Root().FindInTree<T>();
  }

  // The action is a raw JSON member that is spliced in after the player's ID:
  // "opponent":"surrender" becomes {"playerId":100001,"opponent":"surrender"}.
  void ControlTable(const std::string& action) { Control("table", R"({"playerId":100001,)" + action + "}"); }

  /// Opponents and timers don't end the stages, so that the test decides when they end.
  void StartSeriesInLondon() {
    ConfigureService(R"({"opponentDelay":0,"opponentWhims":0,"roomPause":0,"readyTime":300,"turnTime":300})");
    Start().WaitFor("·");
    driver->Tap(driver->Find("Tournaments"));
    driver->WaitFor("London");
    driver->Tap(driver->Find("London"));
    driver->WaitFor("Recent players");
    driver->Tap(*Find<CityModeContainerWithBetSlider>()->GetNode().FindInTree("continue"));
    driver->WaitFor("Spin");
    // Returns right after the tap; BeginStage is what waits for the table.
    driver->Tap(driver->Find("Spin"));
  }

  // Leaves the stage running, with nothing decided yet. Call it once the table is about to open,
  // because it waits for the ready button.
  void BeginStage(const std::string& screenshotName) {
    driver->WaitFor("Ready!");
    driver->WaitForPictures();
    driver->SaveScreenshot("pictures/" + screenshotName + "-ready.png");
    EXPECT_FALSE(driver->IsVisible("Stake")) << "the bet was already paid when the wheel was spun";
    driver->Tap(driver->Find("Ready!"));
    driver->WaitForPictures();
  }

  // The opponent gives up in the service, so the victory is real there too, unlike one made with
  // EndStage. It doesn't wait for the results, so callers wait for the text that they expect.
  void WinStage(const std::string& screenshotName) {
    BeginStage(screenshotName);
    ControlTable(R"("opponent":"surrender")");
  }

  // Surrenders through the room's actions instead of the buttons, and returns before the results
  // appear. The picture has a fixed name, so a later call overwrites it.
  void LoseStage() {
    BeginStage("next-stage");
    core::Start(Find<GameTable>()->GetScope()->Get<BaseGameActions>().Surrender());
  }

  using Game = data::QuarnGame;
  using ResultsHandler = void (IRoomStateActionsHandler<Game>::*)(const RoomUpdate<Game>& update);

  /// Simulates the end of a stage in the client only.
  void EndStage(data::StageStatus status, ResultsHandler handler) {
    // The update is built by hand and passed to the handlers of the open table, as if it had come
    // from the service. The handler argument chooses which of their methods runs, so the same data
    // can stand for a win, for final results or for a table that was just created.
    Scope& room = *Find<GameTable>()->GetScope();
    data::TournamentRoomUpdateData<Game> update;
    update.CityId = "london";
    // The same for all callers: an update with SeriesCompleted also says stage 1 of 3, so only the
    // status tells that the series is over.
    update.SeriesStage = 1;
    update.StagesCount = 3;
    update.StageStatus = status;
    // Makes the optional result present, with default values.
    update.GameResult.emplace();
    room.Get<GameRoomUpdateProcessor<Game>>().SpecificRoomStateActionsHandlers.Invoke(
        handler, RoomUpdate<Game>(std::make_shared<data::TournamentRoomUpdateData<Game>>(update)));
  }

  // The service still counts the player as playing, so the next stage doesn't begin until the
  // opponent gives up or the player continues.
  void WinBeforeTheOthers() {
    EndStage(data::StageStatus::StageWon, &IRoomStateActionsHandler<Game>::OnPlayerWin);
    driver->Wait(1);
  }

  // Lists the visible rank texts in the order of the tree. A row may hold several texts for its
  // place, and the hidden ones are skipped, so a row with none visible adds nothing.
  std::vector<std::string> GetShownRanks() {
    std::vector<std::string> ranks;
    app->GetStage().Root().ForEachInTree<GrandTournamentLeaderboardPlayerTile>(
        [&](GrandTournamentLeaderboardPlayerTile& row) {
          row.GetNode().FindInTree<GrandTournamentPlaceComponent>()->GetNode().ForEachInTree<Text>([&](Text& rank) {
            if (rank.GetNode().IsShown()) {
              ranks.push_back(rank.GetText());
            }
          });
        });
    return ranks;
  }
};

// Plays a series of two stages in Prague: the first is won, the second is lost, the client
// restarts, the player pays to repeat the lost stage and wins it. Then the trophy is collected and
// equipped.
TEST_F(TournamentsAppTest, ASeriesLeadsToItsPrize) {
  ConfigureService(R"({"opponentDelay":0,"opponentWhims":0,"roomPause":0,"readyTime":300,"turnTime":300})");
  Start().WaitFor("·");
  driver->Tap(driver->Find("Tournaments"));
  driver->WaitFor("Prague");
  driver->WaitForPictures();
  driver->SaveScreenshot("pictures/cities.png");
  driver->Tap(driver->Find("Prague"));
  driver->WaitFor("Recent players");
  driver->WaitForPictures();
  driver->SaveScreenshot("pictures/city.png");
  auto* panel = Find<CityModeContainerWithBetSlider>();
  driver->Tap(*panel->GetNode().FindInTree("continue"));
  driver->WaitFor("Spin");
  driver->SaveScreenshot("pictures/wheel.png");
  // The gesture must still lead to the table, since nothing else is tapped before WinStage waits
  // for it.
  driver->Press(*Find<ClickDetector>());
  driver->Drag({0, 80}, 0.1);
  driver->Drag({0, -80}, 0.1);
  driver->Release();  // not a pull, because the finger is back where it started
  driver->Wait(2.6);
  driver->SaveScreenshot("pictures/wheel-prize.png");

  WinStage("stage");
  driver->WaitFor("More wins needed");
  driver->SaveScreenshot("pictures/stage-won.png");
  LoseStage();
  driver->WaitFor("You can still win");
  driver->Wait(1.5);
  driver->SaveScreenshot("pictures/stage-lost.png");
  // Raising the event in the client stands for a notification that points to the chats. The wait
  // after it gives the lobby time to open, as a check right away would prove nothing.
  auto& pushes = Find<GameTable>()->GetScope()->Get<PushNotificationsService>();
  pushes.PushNotificationReceived.Raise({.Target = PushNotificationTarget::Chats});
  driver->Wait(1);
  EXPECT_FALSE(Find<LobbyScreen>()) << "the lobby must not open below the results";

  // The offer describes the state in which the table was left: stage 2 of 2 is lost and the first
  // is won, so 1 win is missing, as the awaited text says.
  ConfigureService(R"({"offers":{"tournaments":{"canClaim":true,"showPopup":true,"popupWeight":1,"activeSeries":{
      "cityId":"prague","cityProgress":{"cityPoints":0,"cityPointsTarget":50,"trophyTier":1,"seriesStagesCount":2},
      "seriesProgress":{"selectedBet":100,"betReward":400,"pointsReward":50,"seriesStage":2,
      "seriesStageStatus":"Defeated"}}}}})");
  Start().WaitFor("Wins to go: 1");  // simulates a crash during the series
  driver->WaitForPictures();
  driver->SaveScreenshot("pictures/offer-series.png");
  // From here on the service has no offers, so a later request can't bring the popup back.
  ConfigureService(R"({"offers":{}})");
  driver->Tap(*Find<TournamentsOfferPopup>()->GetNode().FindInTree("continue"));
  driver->WaitFor("You can still win");
  driver->Wait(1.5);
  driver->Tap(driver->Find("🚪"));  // to look at the city
  driver->WaitFor("Prague");
  driver->Tap(driver->Find("Prague"));
  driver->WaitFor("Recent players");
  driver->SaveScreenshot("pictures/city-series.png");
  // With a series under way, the same button must lead to the results of the lost stage and not to
  // the wheel.
  driver->Tap(*Find<CityModeContainerWithBetSlider>()->GetNode().FindInTree("continue"));
  driver->WaitFor("You can still win");
  driver->Wait(1.5);
  driver->SaveScreenshot("pictures/stage-again.png");
  driver->Tap(*Find<BaseGameOverScreen>()->GetNode().FindInTree("payChips"));
  driver->WaitFor("Ready!");
  // The buttons are hidden by their position: their origin must lie at or beyond the right edge.
  // On a stage 360 wide, x must be at least 360.
  const Node& discardPileButtons = *Find<ReleaseVisibilityController>()->GetNode().FindInTree("buttons");
  EXPECT_GE(discardPileButtons.ToStage()(Point()).x, app->GetStage().Root().Size().x)
      << "the discard pile is still empty";
  WinStage("last-stage");
  // Waits for whichever comes first, so that a reel that opens too early ends the wait and fails
  // the check below.
  driver->WaitUntil([&] {
    auto* reel = Find<TournamentReelPopup>();
    return Find<BaseGameOverScreen>() || (reel && reel->IsActive());
  });
  EXPECT_TRUE(Find<BaseGameOverScreen>()) << "the points must not reveal a victory that the table has not shown yet";
  driver->WaitFor("Victory!");
  driver->Wait(1);
  driver->SaveScreenshot("pictures/series-won.png");
  driver->Wait(3);
  driver->SaveScreenshot("pictures/series-points.png");
  // Finds the title anew on each call and converts its origin to stage coordinates. The two values
  // are compared exactly, because the title must not move at all when the trophy appears.
  auto getTitleY = [this] { return driver->Find("Victory!").ToStage()({}).y; };
  float before = getTitleY();
  driver->WaitFor("Prague trophy I");
  EXPECT_EQ(getTitleY(), before);
  driver->Wait(0.5);
  driver->SaveScreenshot("pictures/trophy.png");
  driver->Tap(*Find<BaseGameOverScreen>()->GetNode().FindInTree("getTrophy"));

  driver->WaitFor("London");  // in the lobby, where the cities are open
  driver->Tap(driver->Find("Prague"));
  driver->WaitFor("Recent players");
  driver->Tap(*Find<CityModeContainerWithBetSlider>()->GetNode().FindInTree("trophies"));
  driver->WaitFor("Win trophies in");
  // Must refer to the service's own data, since the loop below expects each change of the trophy
  // to show up in this object.
  const auto& profile = Find<TrophyItem>()->GetScope()->Get<PlayerProfileService>().PlayerProfile();
  EXPECT_EQ(profile.SelectedTrophy.CityId, "prague") << "the trophy must stay beside the player's name";
  for (const char* cityId : {"", "prague"}) {  // hides the trophy, and shows it again
    driver->Tap(*Find<TrophyItem>());
    driver->WaitForPictures();
    // Both passes write the same file, so the picture that remains is from the second pass, taken
    // while no trophy is selected.
    driver->SaveScreenshot("pictures/trophies.png");
    driver->Tap(*Find<TrophyItem>()->GetNode().FindInTree("equip"));
    driver->WaitForPictures();
    EXPECT_EQ(profile.SelectedTrophy.CityId, cityId);
  }
  driver->SaveScreenshot("pictures/trophy-equipped.png");
}

// The prize, the trophy, the results and the removal from the room reach the client as separate
// events. Whatever their order, and even if some don't come, the player must return to the lobby
// exactly once.
TEST_F(TournamentsAppTest, ASeriesEndsOnceWhateverTheOrderOfEvents) {
  width = 360;
  height = 640;
  ConfigureService(R"({"opponentDelay":0,"opponentWhims":0,"roomPause":0,"readyTime":300,"turnTime":300})");
  Start().WaitFor("·");
  driver->Tap(driver->Find("Tournaments"));
  int returnCount = 0;
  auto& rooms = Find<LobbyScreen>()->GetScope()->Get<RoomTransitions>();
  rooms.ReturnedFromTournament.Add(&rooms, [&] { ++returnCount; });
  const std::map<std::string, std::function<void()>> events = {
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
  // The last two orders leave events out: one has no prize or trophy, the other no removal.
  const std::vector<std::vector<std::string>> orders = {{"prize", "trophy", "results", "removal"},
                                                        {"results", "removal", "trophy", "prize"},
                                                        {"results", "removal"},
                                                        {"results", "prize", "trophy"}};
  for (const std::vector<std::string>& order : orders) {
    // Takes back the fault that the previous round set, before the city is opened again.
    ConfigureService(R"({"faults":[]})");
    driver->WaitFor("London");
    driver->Tap(driver->Find("London"));
    driver->WaitFor("Recent players");
    driver->Tap(*Find<CityModeContainerWithBetSlider>()->GetNode().FindInTree("continue"));
    // Only the first round pays at the wheel and starts the stage. The endings are simulated, so
    // the service keeps that table, and later rounds come back to it while the game is running.
    if (returnCount == 0) {
      driver->WaitFor("Spin");
      driver->Tap(driver->Find("Spin"));
      BeginStage("order");
    }
    driver->WaitFor("🏳");
    ConfigureService(R"({"faults":[{"path":"/game/","status":200}]})");  // lets the player leave
    // The count grows over the rounds: before the third one it is 2, and afterwards it must be 3.
    int before = returnCount;
    for (const std::string& eventName : order) {
      events.at(eventName)();
      driver->Wait(0.5);
    }
    // In the order without a trophy nothing is tapped, so there the client must return to the
    // lobby by itself.
    if (std::ranges::find(order, "trophy") != order.end()) {
      float titleY = driver->Find("Victory!").ToStage()({}).y;
      driver->WaitFor("London trophy I");
      EXPECT_EQ(driver->Find("Victory!").ToStage()({}).y, titleY)
          << "the title must not move, even if the trophy adds no points";
      driver->Tap(driver->Find("Collect"));
    }
    driver->WaitFor("London");
    // Leaves time for a second return to happen, which the exact comparison would then catch.
    driver->Wait(5);
    EXPECT_EQ(returnCount, before + 1);
  }
}

// The series ends while the client can neither reconnect to the game nor leave the room by
// request. It should say that there is no connection, without an error about the server on top.
TEST_F(TournamentsAppTest, AnOutageAfterASeriesShowsNoErrors) {
  StartSeriesInLondon();
  BeginStage("outage");
  ConfigureService(R"({"faults":[{"path":"/quarn/gameSocket","status":503},{"path":"/game/","isLost":true}]})");
  Control("hub", R"({"hub":"/quarn/gameSocket","method":"drop"})");
  EndStage(data::StageStatus::SeriesCompleted, &IRoomStateActionsHandler<Game>::OnGameResults);
  // Looks once a second, since a message that came and went would be missed by a single check at
  // the end.
  for (int seconds = 0; seconds < 40; ++seconds) {
    driver->Wait(1);
    EXPECT_FALSE(driver->IsVisible("The server isn't responding"));
  }
  EXPECT_FALSE(Find<BaseGameOverScreen>());
  EXPECT_TRUE(driver->IsVisible("No connection"));
  ConfigureService(R"({"faults":[{"path":"/game/","status":200}]})");  // lets the player leave
  // The new list of faults replaces the old one, so the game socket is no longer refused either.
  driver->WaitFor("London");
}

TEST_F(TournamentsAppTest, CitiesLoadAtOnceWhenOpenedAfterAnOutage) {
  Start().WaitFor("·");
  // Must happen before the fault is set: a resync that came later could load the cities by itself,
  // and the test would pass for the wrong reason.
  WaitForResync(Find<LobbyScreen>()->GetScope()->Get<SocialSocketActions>());  // this also reloads the tab
  ConfigureService(R"({"faults":[{"path":"/api/v1/tournaments/getTournaments","status":503}]})");
  driver->Tap(driver->Find("Tournaments"));
  driver->Wait(20);  // the client retries less and less often
  EXPECT_FALSE(driver->IsVisible("Prague"));
  ConfigureService(R"({"faults":[]})");
  app->OnKey(device::Key::Back, false, false);
  driver->Wait(1);
  driver->Tap(driver->Find("Tournaments"));
  // A fixed wait instead of WaitFor, which would also accept cities that a late retry brings.
  // Reopening the tab has to start a new request at once.
  driver->Wait(2);
  EXPECT_TRUE(driver->IsVisible("Prague"));
}

// Only the first request fails, so the test passes only if the client recovers without another
// tap.
TEST_F(TournamentsAppTest, RecentPlayersAppearDespiteAFailure) {
  ConfigureService(R"({"faults":[{"path":"/api/v1/tournaments/cityRecentPlayers","status":503,"times":1}]})");
  Start().WaitFor("·");
  driver->Tap(driver->Find("Tournaments"));
  driver->WaitFor("London");
  driver->Tap(driver->Find("London"));
  driver->WaitFor("Recent players");
}

// Covers both moments at which another game can start: first while the reply for the wheel is
// delayed, then when the wheel is already open. Either way the table must win.
TEST_F(TournamentsAppTest, TheWheelDoesNotOpenDuringAnotherGame) {
  ConfigureService(R"({"faults":[{"path":"/api/v1/tournaments/rollRewardWheel","delay":3}]})");
  Start().WaitFor("·");
  // Returns without waiting for the wheel, so the bet may still be on its way. The ID is passed as
  // text because it is spliced into the JSON, where it becomes a number.
  auto openCity = [this](const std::string& playerId) {
    driver->Tap(driver->Find("Tournaments"));
    driver->WaitFor("London");
    driver->Tap(driver->Find("London"));
    driver->WaitFor("Recent players");
    driver->Tap(*Find<CityModeContainerWithBetSlider>()->GetNode().FindInTree("continue"));
    driver->WaitForPictures();
    Control("pay", R"({"playerId":)" + playerId + R"(,"currency":"Chips","amount":50000,"reason":"game_end"})");
    driver->Wait(0.5);
  };
  openCity("100001");
  app->OnKey(device::Key::Back, false, false);
  driver->Tap(driver->Find("Prague"));
  auto* panel = Find<CityModeContainerWithBetSlider>();
  EXPECT_FALSE(panel->GetNode().FindInTree("continue")->Find<Button>()->IsInteractable())
      << "another bet is still being paid";
  core::Start(Find<LobbyScreen>()->GetScope()->Get<IGameRoomActions>().Play());
  // Checks several times, because the delayed reply may arrive while the table is opening or after
  // that.
  for (int i = 0; i < 5; ++i) {
    driver->WaitForPictures();
    EXPECT_FALSE(Find<TournamentRewardWheelPopup>());
  }
  EXPECT_TRUE(Find<GameTable>());
  driver->SaveScreenshot("pictures/wheel-too-late.png");

  End();
  // Without its stored data the client starts as a new player, hence the other ID below.
  std::filesystem::remove_all(folder / "client");
  ConfigureService(R"({"faults":[]})");
  Start().WaitFor("·");
  openCity("100002");
  driver->WaitFor("Spin");
  core::Start(Find<LobbyScreen>()->GetScope()->Get<IGameRoomActions>().Play());  // as an invitation does
  // Advances in steps of 1/60 second, at most 600 of them, which makes 10 seconds. If the table
  // doesn't open, the loop just ends and the last check fails.
  for (int i = 0; i < 600 && !Find<GameTable>(); ++i) {
    driver->Wait(1 / 60.0);
  }
  driver->Wait(1);
  EXPECT_FALSE(Find<TournamentRewardWheelPopup>());
  driver->WaitForPictures();
  EXPECT_TRUE(Find<GameTable>());
}

// Breaks the connection after a won stage, after a lost one and during attempts to leave. A
// removal from the old table must neither close the next one nor lose the results.
TEST_F(TournamentsAppTest, AFinishedStageContinuesAfterReconnecting) {
  width = 360;
  height = 640;
  ConfigureService(R"({"opponentDelay":0,"opponentWhims":0,"roomPause":0,"readyTime":300,"turnTime":300})");
  Start().WaitFor("·");
  driver->Tap(driver->Find("Tournaments"));
  driver->WaitFor("Prague");
  driver->Tap(driver->Find("Prague"));
  driver->WaitFor("Recent players");
  driver->Tap(*Find<CityModeContainerWithBetSlider>()->GetNode().FindInTree("continue"));
  driver->WaitFor("Spin");
  // The spin pays the bet, but opening the table then fails, so the city has to offer to continue
  // the series.
  ConfigureService(R"({"faults":[{"path":"/api/v1/tournamentLobby/resumeSeries","status":500}]})");
  driver->Tap(driver->Find("Spin"));
  driver->WaitFor("Continue");  // the bet is already paid
  app->OnKey(device::Key::Back, false, false);
  driver->WaitFor("Continue");  // also in the list of cities
  ConfigureService(R"({"faults":[]})");
  driver->Tap(driver->Find("Prague"));
  driver->Tap(driver->Find("Continue"));

  auto breakConnection = [this] {
    // The server sends this to players who reconnect too late, unless the client finds out first.
    Control("hub", R"({"hub":"/quarn/gameSocket","method":"Game_RemovedFromRoom","arguments":[5]})");
    // Comes second, because the removal has to travel over the connection that is dropped here.
    // The wait leaves time to reconnect.
    Control("hub", R"({"hub":"/quarn/gameSocket","method":"drop"})");
    driver->Wait(1.5);
  };
  auto expectTable = [this] {
    driver->WaitFor("Ready!");
    // A removal that is handled late could close the table after it has appeared, so the button
    // must still be there two seconds later.
    driver->Wait(2);
    EXPECT_TRUE(driver->IsVisible("Ready!")) << "the player was removed from the previous table, not from this one";
  };
  WinStage("break");
  driver->WaitFor("More wins needed");
  breakConnection();
  expectTable();
  LoseStage();
  driver->WaitFor("You can still win");
  breakConnection();
  driver->Tap(*Find<BaseGameOverScreen>()->GetNode().FindInTree("payChips"));
  expectTable();

  LoseStage();
  driver->WaitFor("You can still win");
  // The delay keeps the exit pending while the connection breaks, so that its failure comes after
  // the removal.
  ConfigureService(R"({"faults":[{"path":"/api/v1/tournaments/exitSeries","status":500,"delay":2}]})");
  Task<OperationResult> exitTask = Find<BaseGameOverScreen>()->GetScope()->Get<TournamentSeriesActions>().ExitSeries();
  breakConnection();
  // Waiting through the driver keeps the client running. The loop has no limit of its own and ends
  // only with the task.
  while (!exitTask.IsDone()) {
    driver->Wait(0.1);
  }
  EXPECT_FALSE(exitTask.Result().Success);
  driver->Wait(0.5);
  // The player is still in the series after the failed exit, so the results must stay open for
  // another choice.
  EXPECT_TRUE(driver->IsVisible("You can still win"));
  EXPECT_TRUE(Find<BaseGameOverScreen>());

  // Without a network, the attempt to leave times out before the hubs reconnect.
  ConfigureService(
      R"({"faults":[{"path":"/api","delay":60},{"path":"/social","status":503},{"path":"/quarn","status":503}]})");
  Control("hub", R"({"hub":"/","method":"drop"})");
  exitTask = Find<BaseGameOverScreen>()->GetScope()->Get<TournamentSeriesActions>().ExitSeries();
  driver->WaitFor("No connection");
  while (!exitTask.IsDone()) {
    driver->Wait(0.1);
  }
  ConfigureService(R"({"faults":[]})");
  EXPECT_TRUE(driver->WaitUntil([this] { return !driver->IsVisible("No connection"); }));
  // Neither the exit without a network nor the reconnection may close the results.
  EXPECT_TRUE(Find<BaseGameOverScreen>());

  core::Start(Find<BaseGameOverScreen>()->GetScope()->Get<TournamentSeriesActions>().ExitSeries());
  driver->WaitFor("London");  // in the lobby, where the cities are open
  driver->Wait(1);
  // No offer at all is fine, and so is one without an active series. The cast isn't checked at run
  // time: it relies on the handler's name to imply the type of the offer.
  auto* offer = static_cast<const data::TournamentsOfferResponse*>(
      Find<LobbyScreen>()->GetScope()->Get<OffersService>().FindHandler("tournaments")->Offer());
  EXPECT_FALSE(offer && offer->ActiveSeries) << "a series that the player has left must not be offered again";
}

TEST_F(TournamentsAppTest, TheOfferShowsTheCities) {
  // The amount is shown with its thousands separated by spaces, so 3200000 is awaited as 3 200
  // 000.
  ConfigureService(R"({"offers":{"tournaments":{"canClaim":true,"showPopup":true,"popupWeight":1,
      "greatestRewardChipsCount":3200000}}})");
  Start().WaitFor("3 200 000");
  driver->WaitForPictures();
  driver->SaveScreenshot("pictures/offer-cities.png");
  // Kept as a copy of the text, to compare after 2.3 + 1 = 3.3 seconds, when the gallery must have
  // moved on to another city.
  std::string first = Find<TournamentsOfferGalleryItem>()->GetNode().FindInTree("name")->Find<Text>()->GetText();
  driver->Wait(2.3);
  driver->SaveScreenshot("pictures/offer-cities-passing.png");
  driver->Wait(1);
  EXPECT_NE(Find<TournamentsOfferGalleryItem>()->GetNode().FindInTree("name")->Find<Text>()->GetText(), first);
  driver->Tap(*Find<TournamentsOfferPopup>()->GetNode().FindInTree("play"));
  driver->WaitFor("Prague");
  driver->Tap(driver->Find("Prague"));
  driver->WaitFor("Recent players");
  auto* panel = Find<CityModeContainerWithBetSlider>();
  // A changed copy goes straight to the panel, without the service. With no bet to choose, the
  // button must be disabled.
  data::City cityWithoutBets = panel->City();
  cityWithoutBets.AvailableBets.clear();
  panel->SetData(cityWithoutBets);
  driver->WaitForPictures();
  driver->SaveScreenshot("pictures/city-without-bets.png");
  EXPECT_FALSE(panel->GetNode().FindInTree("continue")->Find<Button>()->IsInteractable());
}

/// At a table of three, one player may win while the others are still playing.
TEST_F(TournamentsAppTest, AWinnerCanContinueBeforeTheOthersFinish) {
  StartSeriesInLondon();
  BeginStage("three");
  WinBeforeTheOthers();
  driver->SaveScreenshot("pictures/three-won.png");
  driver->Wait(4);
  driver->SaveScreenshot("pictures/three-watch.png");
  EXPECT_TRUE(driver->IsVisible("Continue"));
  EXPECT_FALSE(Find<BaseGameOverScreen>());
  // Now the stage ends in the service too, and the client must move on to the next table without a
  // tap on the button.
  ControlTable(R"("opponent":"surrender")");
  driver->WaitFor("Ready!");
  EXPECT_FALSE(driver->IsVisible("Continue"));

  BeginStage("three-next");
  EndStage(data::StageStatus::StageWon, &IRoomStateActionsHandler<Game>::OnTableCreatedOrReset);
  EXPECT_TRUE(driver->IsVisible("Continue")) << "the player may have restarted the client after winning";
  WinBeforeTheOthers();
  driver->Wait(4);
  driver->Tap(driver->Find("Continue"));  // the service knows that the player still has cards
  driver->Wait(2);
  ConfigureService(R"({"faults":[{"path":"/game/","status":200}]})");
  // Becomes empty when the table is destroyed. Together, the last two checks prove that a new
  // table has replaced this one, which finding a table alone would not.
  WeakRef<GameTable> table = Find<GameTable>();
  driver->Tap(driver->Find("Continue"));
  driver->Wait(4);
  EXPECT_FALSE(table);
  EXPECT_TRUE(Find<GameTable>());
}

TEST_F(TournamentsAppTest, TheGrandTournamentIsShownFromStartToEnd) {
  Start().WaitFor("·");
  driver->Tap(driver->Find("Tournaments"));
  driver->WaitFor("Unranked");
  driver->SaveScreenshot("pictures/grand-unranked.png");
  Control("grandTournament", R"({"playerId":100001,"amount":40})");
  for (int i = 0; i < 600 && !Find<TournamentReelPopup>(); ++i) {
    driver->Wait(1 / 60.0);
  }
  driver->Wait(1);
  driver->SaveScreenshot("pictures/grand-reel.png");
  driver->Wait(5);

  driver->Tap(*Find<GrandTournamentTile>());
  driver->WaitFor("Legend");
  driver->Wait(1);
  driver->WaitForPictures();
  driver->SaveScreenshot("pictures/grand-board.png");
  for (int i = 0; i < 2; ++i) {  // the second time, the group is cached
    driver->Tap(driver->Find("6 - 20"));
    driver->WaitForPictures();
    driver->SaveScreenshot("pictures/grand-group.png");
    // The group of ranks 6 to 20 must begin with 6. If no rank is visible, at() throws and the
    // test fails.
    EXPECT_EQ(GetShownRanks().at(0), "6");
  }

  // The season ends while the next group loads, so the response belongs to the new season.
  ConfigureService(R"({"seasonSeconds":1,"faults":[{"path":"/api/v1/grandTournament","times":2,"delay":2}]})");
  driver->Tap(driver->Find("21 - 80"));
  for (int i = 0; i < 4; ++i) {
    driver->WaitForPictures();
  }
  ConfigureService(R"({"seasonSeconds":600})");
  for (int i = 0; i < 3; ++i) {  // until the last of the short seasons is over
    driver->WaitForPictures();
  }
  driver->SaveScreenshot("pictures/grand-rotated.png");

  // Changes during an outage of the hub are loaded after reconnecting.
  driver->WaitFor("Nobody here yet");
  // The hub is silenced before the points are added, so that no message can tell the client about
  // them. Only then is it dropped, which makes the client reconnect and load the change.
  Control("hub", R"({"hub":"/social","method":"hush"})");
  Control("grandTournament", R"({"playerId":100001,"amount":50})");
  Control("hub", R"({"hub":"/social","method":"drop"})");
  for (int i = 0; i < 60 && driver->IsVisible("Nobody here yet"); ++i) {
    driver->WaitForPictures();
  }
  EXPECT_FALSE(driver->IsVisible("Nobody here yet"));
  EXPECT_TRUE(driver->IsVisible("Legend"));
  // A reward that the client doesn't know must not leave the name of the previous one on the tile.
  Find<GrandTournamentGroupTile>()->Show({.ProfileStatusIdReward = "new to the client"}, false);
  EXPECT_FALSE(driver->IsVisible("Legend"));
  // Supplies the text itself, so that the wording is known: {value} becomes 30, and 30 takes the
  // English plural form "other".
  Find<LobbyScreen>()->GetScope()->Get<LocalizationService>().UpdateAndSave(
      "key,en\ncurrency.text.days_other,{value} days of VIP\n", "that of the server");
  Find<GrandTournamentGroupTile>()->Show({.VipStatusRewardDurationDays = 30}, false);
  EXPECT_TRUE(driver->IsVisible("30 days of VIP"));
  app->OnKey(device::Key::Back, false, false);
  driver->Wait(0.5);
  EXPECT_TRUE(Find<GrandTournamentTile>()->GetNode().IsShown());
}

TEST_F(TournamentsAppTest, AnEmblemDisappearsAfterASeasonWithoutPoints) {
  Start().WaitFor("·");
  WaitForResync(Find<LobbyScreen>()->GetScope()->Get<SocialSocketActions>());
  Control("grandTournament", R"({"playerId":100001,"amount":5000})");
  ConfigureService(R"({"seasonSeconds":10})");
  const data::PlayerProfileData& profile = Find<LobbyScreen>()->GetScope()->Get<PlayerProfileService>().PlayerProfile();
  // The emblem must appear first. It is empty at the start, so the second wait alone would succeed
  // at once.
  EXPECT_TRUE(driver->WaitUntil([&] { return !profile.ProfileStatusId.empty(); }));
  EXPECT_TRUE(driver->WaitUntil([&] { return profile.ProfileStatusId.empty(); }));
}

/// The client reloads the leaderboard soon after each start and reconnect.
TEST_F(TournamentsAppTest, AReloadedLeaderboardKeepsItsScrollPosition) {
  Start().WaitFor("·");
  auto& social = Find<LobbyScreen>()->GetScope()->Get<SocialSocketActions>();
  WaitForResync(social);
  driver->Tap(driver->Find("Tournaments"));
  driver->WaitFor("Unranked");
  driver->Tap(*Find<GrandTournamentTile>());
  driver->WaitFor("21 - 80");
  driver->Tap(driver->Find("21 - 80"));
  driver->WaitForPictures();
  auto& ranking = *Find<GrandTournamentLeaderboard>()->GetNode().FindInTree("leaderboard")->Find<List>();
  ranking.ScrollBy(500);
  // Read back instead of assuming 500, as a short list may not scroll that far.
  float scrollPosition = ranking.DistanceToStart();
  ConfigureService(R"({"faults":[{"path":"/api/v1/grandTournament","delay":1}]})");
  social.ResyncNeeded.Raise();
  // Looks in the middle of the delayed reload, when the old rows must still be visible; the
  // position is compared after it has finished.
  driver->Wait(0.5);
  EXPECT_TRUE(ranking.GetNode().IsShown());
  driver->Wait(2);
  driver->WaitForPictures();
  EXPECT_NEAR(ranking.DistanceToStart(), scrollPosition, 1);
}

}  // namespace

}  // namespace client
