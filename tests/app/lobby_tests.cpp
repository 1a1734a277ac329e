/*
 * Checks that the lobby stays usable while its service, its hubs, the window or the player's
 * fingers misbehave. Tests inject faults and hub messages, act through the driver or directly on
 * the services, and then look at the views, the log or the state of a service. Services are
 * resolved through the scope of the open lobby screen, so a test has to fetch what it needs before
 * it closes that screen. Requests are counted by listening to the client's log.
 */
#include "app_test.h"
#include "data/player_forbid_response.h"
#include "game/screens/game_readiness_kick_popup.h"
#include "lobby/lobby_screen.h"
#include "matchmaking/bet_slider.h"
#include "matchmaking/table_setting_cell.h"
#include "matchmaking/table_settings.h"
#include "matchmaking/table_widget.h"
#include "net/hubs/game_socket_service.h"
#include "net/hubs/lobby_socket_service.h"
#include "net/hubs/social_socket_actions.h"
#include "runtime/iui_controller.h"
#include "services/configs/configs_keeper.h"

namespace client {

namespace {

class LobbyTest : public AppTest {
 protected:
  // Counts the tables that react to a tap; widgets that are present but not interactable add 0.
  int CountTables() {
    int count = 0;
    app->GetStage().Root().ForEachInTree<TableWidget>([&](TableWidget& table) { count += table.IsInteractable(); });
    return count;
  }

  // The lobby screen is not checked for null, so this may be called only while it is in the stage.
  template <class T>
  T& Get() {
    return app->GetStage().Root().FindInTree<LobbyScreen>()->GetScope()->Get<T>();
  }

  // A timeout marks the test as failed but doesn't end it, so the lines after it still run.
  void WaitUntil(const std::function<bool()>& isDone) { EXPECT_TRUE(driver->WaitUntil(isDone)); }

  void WaitForHub() {
    WaitUntil([this] { return Get<LobbySocketService>().IsConnected(); });
  }

  /// Taps "Play" until the client has sent the request, because a waiting screen may still be closing.
  void Play() {
    int requestCount = 0;
    // The log shows whether a tap got through: a tap that a closing screen swallows produces no
    // line with this path, and the loop tries again, up to 100 times.
    LogListener log([&](LogLevel, std::string_view line) { requestCount += line.find("/lobby/play") != line.npos; });
    for (int i = 0; i < 100 && requestCount == 0; ++i) {
      driver->Tap(driver->Find("Play"));
      driver->Wait(0.05);
    }
    EXPECT_GT(requestCount, 0);
  }

  // The text itself is not the button, so this climbs to the nearest ancestor that has one. Tests
  // poll it to learn when the lobby accepts a new game again.
  bool CanPlay() const {
    const Node* node = &driver->Find("Play");
    while (!node->Find<Button>()) {
      node = node->Parent();
    }
    return node->Find<Button>()->IsInteractable();
  }
};

TEST_F(LobbyTest, HidesSettingsThatAreNotOffered) {
  for (const std::string design : {"Default", "WithModal", "WithDropdown"}) {
    SCOPED_TRACE(design);
    // An empty list of seats means that the service does not offer this setting, while two deck
    // sizes still leave a choice.
    ConfigureService(R"({"features":{"tableSettingsVariant":")" + design + R"("},"faults":[
        {"path":"/api/v1/quarn/clientConfigs/lobby","status":200,
         "body":"{\"betsConfig\":[{\"bet\":100}],\"tableSeats\":[],\"deckSizes\":[36,52]}"}]})");
    Start().WaitFor("throw-in");
    driver->SaveScreenshot("pictures/lobby-without-seats-" + design + ".png");
    // Raises the event directly in each shown cell, whatever lies above it after the previous
    // click. Hidden cells are left out because a player could not reach them.
    app->GetStage().Root().ForEachInTree<TableSettingCell>([&](TableSettingCell& cell) {
      if (cell.GetNode().IsShown()) {
        cell.Clicked.Raise();
      }
    });
    driver->Wait(0.5);
    EXPECT_TRUE(CanPlay());
  }
}

TEST_F(LobbyTest, RemembersTheTableOfEachDominoMode) {
  game = "domino";
  Start().WaitFor("·");
  auto& settings = Get<TableSettings>();
  // Setting 0 is the mode and setting 1 the table. The test picks mode 1, then table 2 in it, and
  // returns to mode 0, whose own table must still be 0 and not 2.
  ASSERT_EQ(settings.All()[1].ChosenIndex, 0);
  for (auto [setting, value] : {std::pair{0, 1}, {1, 2}, {0, 0}}) {  // another mode, its third table, and back
    settings.Choose(setting, value);
  }
  EXPECT_EQ(settings.All()[1].ChosenIndex, 0);
}

TEST_F(LobbyTest, SurvivesHubFaults) {
  Start().WaitFor("·");
  bool hasUnreadableMessage = false;
  LogListener log([&](LogLevel, std::string_view line) {
    hasUnreadableMessage = hasUnreadableMessage || line.starts_with("Can't read a message from the hub");
  });
  // The first message is cut off in the middle of its JSON, the second is valid but carries a
  // number where a room belongs. Neither may break the connection's handling of later messages.
  Control("hub", R"({"hub":"/quarn","text":"{\"type\":"})");
  Control("hub", R"({"hub":"/quarn","method":"Lobby_RoomUpdate","arguments":[7]})");
  for (const char* method : {"drop", "close"}) {
    Control("hub", std::string(R"({"hub":"/quarn","method":")") + method + "\"}");
    // Gives the client time to notice the loss; otherwise WaitForHub could still see the old
    // connection and return at once.
    driver->Wait(0.1);
    WaitForHub();
  }
  EXPECT_TRUE(hasUnreadableMessage);
  ConfigureService(R"({"tableChanges":0})");
  driver->Wait(2);
  // The tables must have come back after both reconnects.
  EXPECT_GT(CountTables(), 3);
  Control("hub", R"({"hub":"/quarn","method":"NewBetAvailable","arguments":[{"availableBet":1000,"leagueScore":5}]})");
  driver->WaitFor("You can now play for more");
  driver->SaveScreenshot("pictures/new-bet.png");
  driver->Tap(driver->Find("Got it"));
  Control("hub", R"({"hub":"/quarn","method":"AnotherClientConnected","arguments":[0]})");
  driver->WaitFor("You're playing elsewhere");
  // Taking over the session again must lead back to a working lobby.
  driver->Tap(driver->Find("Play here"));
  driver->WaitFor("·");
}

TEST_F(LobbyTest, ReloadsTheBetsAfterReconnecting) {
  Start().WaitFor("·");
  driver->WaitForPictures();  // and for the requests of the lobby
  ConfigureService(R"({"faults":[{"path":"/api/v1/quarn/clientConfigs/lobby","status":200,
                        "body":"{\"betsConfig\":[{\"bet\":100}],\"tableSeats\":[2],\"deckSizes\":[36]}"}]})");
  // The new configuration is in place before the connection drops, and nothing announces it, so
  // the client has to reload it on its own after reconnecting.
  Control("hub", R"({"hub":"/","method":"drop"})");
  // The configured answer holds exactly one bet, which serves as the mark that it has arrived.
  WaitUntil([this] { return Get<ConfigsKeeper>().LobbyConfig()->Bets.size() == 1; });
}

TEST_F(LobbyTest, ReloadsTheBetsEvenIfTheFirstTryFails) {
  Start().WaitFor("·");
  WaitForResync(Get<SocialSocketActions>());  // this also reloads them
  // Two faults for one path work in turn: the first answers once with a 500 and is used up, then
  // the second delivers the single bet.
  ConfigureService(R"({"faults":[{"path":"/api/v1/quarn/clientConfigs/lobby","status":500,"times":1},
                       {"path":"/api/v1/quarn/clientConfigs/lobby","status":200,
                        "body":"{\"betsConfig\":[{\"bet\":100}],\"tableSeats\":[2],\"deckSizes\":[36]}"}]})");
  // Sent just once, so after the failed request the client has to try again without another
  // message.
  Control("hub", R"({"hub":"/quarn","method":"LobbyConfigUpdated","arguments":[]})");
  WaitUntil([this] { return Get<ConfigsKeeper>().LobbyConfig()->Bets.size() == 1; });
}

/// Covers the requests of all services, although the lobby and the hubs open again and again.
TEST_F(LobbyTest, SendsFewRequestsDuringAnOutage) {
  Start().WaitFor("·");
  WaitForResync(Get<SocialSocketActions>());
  auto& ui = Get<IUIController>();
  ConfigureService(R"({"faults":[{"path":"/api","status":500}]})");
  // Reopens the lobby and drops the hubs five times, so that retries which outlive their lobby or
  // connection would pile up.
  for (int i = 0; i < 5; ++i) {
    ui.PopScreen<LobbyScreen>();
    driver->Wait(0.1);
    ui.PushScreen<LobbyScreen>();
    Control("hub", R"({"hub":"/","method":"drop"})");
    WaitForResync(Get<SocialSocketActions>());
  }
  int requestCount = 0;
  LogListener log([&](LogLevel, std::string_view line) { requestCount += line.starts_with("Request"); });
  // Counting starts after the five rounds. In this minute the client must keep trying, but with
  // fewer than 100 requests in total, which is less than two a second.
  driver->Wait(60);
  EXPECT_GT(requestCount, 0);
  EXPECT_LT(requestCount, 100);
}

TEST_F(LobbyTest, KeepsTheDraggedBetWhileReloading) {
  Start().WaitFor("·");
  const BetSlider& betSlider = *app->GetStage().Find<BetSlider>();
  driver->Press(betSlider.GetNode());
  driver->Drag({200, 0}, 0.2);
  // Read while the finger is still down, since the reload that follows could reset the slider.
  std::size_t selectedIndex = betSlider.SelectedBetIndex();
  // Completes in the middle of the drag. After the release, the chosen bet must be the one at the
  // index that the player had reached, looked up in the new configuration.
  Task<bool> configUpdate = Get<ConfigsKeeper>().UpdateLobbyConfig();
  WaitUntil([&] { return configUpdate.IsDone(); });
  driver->Release();
  EXPECT_EQ(Get<TableSettings>().Bet(), Get<TableSettings>().Config()->Bets.at(selectedIndex).Bet);
}

TEST_F(LobbyTest, StaysPlayableAfterEveryFault) {
  for (const char* fault : {R"({"path":"/api/v1/quarn/clientConfigs/lobby","status":500,"times":3})",
                            R"({"path":"/api/v1/status","isCut":true,"times":2})",
                            R"({"path":"/quarn/lobbySocket","status":503,"times":2})"}) {
    SCOPED_TRACE(fault);
    // Removes what the client has stored, so that data from an earlier round can't hide the fault.
    std::filesystem::remove_all(folder / "client");
    ConfigureService(std::string(R"({"faults":[)") + fault + "]}");
    Start().WaitFor("·");
    // The text can appear before the lobby is ready, so the button is what counts as playable.
    WaitUntil([this] { return CanPlay(); });
  }
  const std::string offer = R"({\"forbidReason\":\"ClientOutdated\",\"clientOutdatedInfo\":)"
                            R"({\"status\":1,\"title\":\"New cards\"}})";
  // First a plain failure, then a refusal that carries an update offer. The button must recover
  // from both, and the offer must be shown after the second.
  for (const std::string& fault : {std::string(R"("status":500)"), R"("status":403,"body":")" + offer + '"'}) {
    SCOPED_TRACE(fault);
    ConfigureService(R"({"faults":[{"path":"/api/v1/quarn/lobby/play","times":1,)" + fault + "}]}");
    Play();
    WaitUntil([this] { return CanPlay(); });
  }
  driver->WaitFor("New cards");
  driver->Wait(8);  // until it can be closed
  app->OnKey(device::Key::Back, false, false);
  driver->Wait(1);
  ConfigureService(R"({"faults":[{"path":"/api/v1/quarn/lobby/play","times":1,"status":400,)"
                   R"("body":"{\"key\":\"player_not_enough_chips\"}"}]})");
  Play();
  WaitUntil([this] { return CanPlay(); });
  driver->Wait(1);
  EXPECT_TRUE(driver->IsVisible("Not enough chips")) << "the service decides, even if the client shows more chips";
  ConfigureService(R"({"faults":[{"path":"/api/v1/quarn/lobby/play","times":1,"isCut":true}]})");
  Play();  // the table exists, although the response is lost
  // The lobby disappears once the client has found its way to the table in spite of the lost
  // response.
  WaitUntil([this] { return !app->GetStage().Root().FindInTree<LobbyScreen>(); });
}

TEST_F(LobbyTest, AForcedUpdateIsTheOnlyDialog) {
  ConfigureService(R"({"faults":[{"path":"/api/v1/status","isCut":true}]})");
  Start().WaitFor("No connection");
  data::PlayerForbidResponse forbid{.ForbidReason = data::PlayerForbidReason::ClientOutdated};
  forbid.ClientOutdatedInfo = {.Status = data::UpdateClientStatus::HardUpdate, .Title = "New cards"};
  for (int i = 0; i < 2; ++i) {  // as if several requests had been rejected
    app->GetScope().Get<IApplicationServices>().HandleForbidResponse(forbid);
  }
  driver->Wait(3);
  // Find throws when the text isn't there, so this line is a check too. The next one uses the same
  // behaviour to show that the earlier dialog has gone.
  driver->Find("New cards");
  EXPECT_THROW(driver->Find("No connection"), std::runtime_error);

  // The second half meets the forced update at the start: the client must stop at the dialog and
  // send no sign-in request in the five seconds that follow.
  ConfigureService(R"({"faults":[],"outdated":{"status":"HardUpdate","title":"Newer cards"}})");
  Start().WaitFor("Newer cards");
  int calls = 0;
  LogListener log([&](LogLevel, std::string_view line) { calls += line.ends_with("auth/player"); });
  driver->Wait(5);
  EXPECT_EQ(calls, 0) << "the player has not signed in";
}

TEST_F(LobbyTest, ReportsAMissingRoomOnlyForTheLatestConnection) {
  Start().WaitFor("·");
  auto& hub = Get<GameSocketService>();
  int notFoundCount = 0;
  hub.TargetRoomNotFound.Add(&hub, [&notFoundCount] { ++notFoundCount; });
  auto failToConnect = [&] {
    // Waits for the attempt to finish without an exception, although no connection came about. A
    // cancelled attempt throws instead and is repeated; any other exception leaves the helper and
    // fails the test.
    for (bool hasFailed = false; !hasFailed;) {  // retries if the lobby has closed the connection first
      Task<> connecting = hub.ConnectAsync();
      WaitUntil([&] { return connecting.IsDone(); });
      try {
        connecting.Result();
        hasFailed = true;
      } catch (const OperationCancelled&) {
      }
    }
  };
  // The count is not reset between the rounds, so the round that expects 0 has to come before the
  // one that expects 1.
  for (bool hasNextUrl : {true, false}) {
    // The delay of one second leaves time to set another URL before the answer about the first one
    // arrives.
    ConfigureService(R"({"faults":[{"path":"/api/v1/lobby/connectionData","delay":1}]})");
    hub.SetUrl("https://localhost:1/last");
    failToConnect();
    if (hasNextUrl) {
      hub.SetUrl("https://localhost:1/next");
    }
    for (int i = 0; i < 30; ++i) {
      driver->Wait(0.1);
    }
    // An answer about a URL that has been replaced must be ignored; if the URL is still the
    // current one, it must be reported exactly once.
    EXPECT_EQ(notFoundCount, hasNextUrl ? 0 : 1);
  }
  Task<bool> connecting = Get<LobbySocketService>().ForceConnectUntilSuccess();
  Get<LobbySocketService>().Close();  // must not cancel the attempt
  WaitUntil([&] { return connecting.IsDone(); });
  EXPECT_TRUE(connecting.Result());
}

TEST_F(LobbyTest, EveryDesignLetsThePlayerChooseATable) {
  struct Case {
    const char* variant;
    const char* game;
    std::vector<std::string> taps;  // texts to tap, in this order
    std::string expectedText;
    const char* targetText = nullptr;
  };
  // Where a case expects "Also changed", the last tap makes the client adjust a second setting by
  // itself, and a bubble has to tell the player. Cases with a target text also check where this
  // bubble points.
  const Case cases[] = {
      {"Default", "quarn", {"throw-in", "neighbours"}, "Also changed: 4 players", "players"},
      {"WithDropdown", "quarn", {"How to play", "×", "2 players", "6 players"}, "6 players"},
      {"WithModal", "quarn", {"throw-in", "transfer", "×"}, "transfer"},
      {"Default", "domino", {"classic"}, "Also changed: 100 points", "points"},
      {"Default",
       "domino",
       {"classic", "players", "players", "all fives", "goat", "players", "players", "players", "classic"},
       "Also changed: 4 players"},  // instead of 2×2
      {"WithDropdown", "domino", {"goat", "51 points", "101 points"}, "101 points"},
      {"WithModal", "domino", {"classic", "goat", "×"}, "goat"},
  };
  for (const Case& each : cases) {
    std::string name = std::string(each.game) + "-" + each.variant;
    SCOPED_TRACE(name);
    // Choices that an earlier case has stored would otherwise change the texts that this case
    // starts from.
    std::filesystem::remove_all(folder / "client");
    ConfigureService(std::string(R"({"features":{"tableSettingsVariant":")") + each.variant + "\"}}");
    game = each.game;
    Start().WaitFor(each.taps.front());
    for (const std::string& text : each.taps) {
      driver->SaveScreenshot("pictures/lobby-" + name + ".png");
      // The cross is not tapped but stands for the Back key, which closes the dropdown or the
      // modal window.
      if (text == "×") {
        app->OnKey(device::Key::Back, false, false);
        driver->Wait(0.5);
      } else {
        driver->Tap(driver->Find(text));
      }
    }
    Node& bubble = *driver->Find(each.expectedText).Parent();
    if (each.targetText) {
      auto middle = [](const Node& node) { return node.ToStage()(node.Area().Centre()); };
      const Node& changedSetting = driver->Find(each.targetText);
      // The tip must point at the middle of the changed setting, to within one unit.
      EXPECT_NEAR(middle(*bubble.FindInTree("tip")).x, middle(changedSetting).x, 1);
      // Compares the bubble's top edge with the bottom edge of the setting; y grows downwards, so
      // the greater value is further down.
      EXPECT_GT(bubble.ToStage()({}).y, changedSetting.ToStage()({0, changedSetting.Size(Height)}).y)
          << "the bubble must not cover the changed setting";
    }
  }
}

TEST_F(LobbyTest, KeepsThePlayButtonVisible) {
  ConfigureService(R"({"tableChanges":0})");
  Start().WaitFor("·");
  driver->Wait(0.5);
  const Node& play = *app->GetStage().Root().FindInTree("play");
  const List& tables = *app->GetStage().Root().FindInTree("tables")->Find<List>();
  auto top = [&play] { return play.ToStage()({}).y; };
  float initialTop = top();
  for (Point position : {Point{540, 1600}, Point{540, top()}}) {  // over the tables, and over the panel itself
    driver->Press(position);
    driver->Drag({0, -500}, 0.5);
    driver->Release();
    driver->Wait(1);
    // The list has scrolled even though the drag may begin on the panel, so the panel must pass
    // the movement on.
    EXPECT_GT(tables.DistanceToStart(), 400);
    EXPECT_LT(top(), initialTop);
    // Asks the input whether a press would reach the button, which also fails if something covers
    // it.
    EXPECT_TRUE(app->GetStage().GetPointerInput().CanPress(play));
  }
  driver->SaveScreenshot("pictures/lobby-far-down.png");
  // Choosing another bet replaces the tables, so both the list and the panel must return to where
  // they were.
  driver->Press(app->GetStage().Find<BetSlider>()->GetNode());
  driver->Drag({200, 0}, 0.2);
  driver->Release();
  driver->Wait(0.5);
  EXPECT_EQ(tables.DistanceToStart(), 0);  // the new list of tables starts at the top
  EXPECT_EQ(top(), initialTop);
}

/// The list of tables may be replaced while the finger is down.
TEST_F(LobbyTest, ATapJoinsNoOtherTableThanThePressedOne) {
  Start().WaitFor("·");
  WaitUntil([this] { return CountTables() > 1; });
  driver->Wait(1);
  int joinCount = 0;
  LogListener log([&](LogLevel, std::string_view line) { joinCount += line.find("/enter") != line.npos; });
  // A full state with a single, different room replaces all the tables at once.
  data::LobbyRoomsPreview<data::QuarnGame> newTables;
  newTables.Rooms.push_back({.Id = "new", .RoomSettings = {}});
  driver->Press(app->GetStage().Find<TableWidget>()->GetNode());
  // Arrives between press and release, so the finger goes up over a list that no longer holds the
  // pressed table. No request to enter may follow.
  Get<TablesPoolOf<data::QuarnGame>>().OnLobbyRoomsFullState(newTables);
  driver->Wait(0.1);
  driver->Release();
  driver->Wait(1);
  EXPECT_EQ(joinCount, 0);
}

TEST_F(LobbyTest, IsCentredOnAWideScreen) {
  width = 1280;
  height = 720;
  Start().WaitFor("·");
  const Node& shop = driver->Find("Shop");
  Point position = shop.ToStage()(shop.Area().Centre());
  constexpr float ClientWidth = 540;  // pixels that the client uses
  Point stageSize = app->GetStage().Root().Size();
  for (device::FingerPhase phase : {device::FingerPhase::Down, device::FingerPhase::Up}) {
    // Fingers are given as fractions of the window. The client's 540 pixels are centred in 1280,
    // which leaves (1280 - 540) / 2 = 370 on the left; a point in the middle of the stage becomes
    // (370 + 270) / 1280 = 0.5.
    app->OnFinger(phase, 0, (370 + position.x / stageSize.x * ClientWidth) / 1280, position.y / stageSize.y);
    driver->Wait(0.5);
  }
  driver->WaitFor("99 RUB");
  driver->SaveScreenshot("pictures/wide.png");
}

TEST_F(LobbyTest, AClickBesideTheStageClosesOnlyTheFrontWindow) {
  width = 1280;
  height = 720;
  Start().WaitFor("·");
  auto clickBesideStage = [this] {
    for (device::FingerPhase phase : {device::FingerPhase::Down, device::FingerPhase::Up}) {
      // A tenth of 1280 is pixel 128, well to the left of the stage, which starts at 370.
      app->OnFinger(phase, 0, 0.1f, 0.5f);
    }
    driver->Wait(0.5);
  };
  driver->Tap(driver->Find("Shop"));
  driver->WaitFor("99 RUB");
  driver->Wait(0.5);
  // Opens a popup above the shop. The first click must close neither of them; once the popup is
  // confirmed, the same click closes the shop.
  Control("hub", R"({"hub":"/quarn","method":"NewBetAvailable","arguments":[{"availableBet":1000,"leagueScore":5}]})");
  driver->WaitFor("You can now play for more");
  clickBesideStage();
  EXPECT_TRUE(driver->IsVisible("99 RUB")) << "it is behind a popup that has to be confirmed";
  driver->Tap(driver->Find("Got it"));
  driver->Wait(0.5);
  clickBesideStage();
  EXPECT_FALSE(driver->IsVisible("99 RUB"));
}

TEST_F(LobbyTest, IsNotDrawnWhileTheWindowIsMinimised) {
  Start().WaitFor("·");
  auto readPixels = [this] {
    draw::Picture picture = draw::TakeScreenshot(app->GetScreen());
    return std::vector(picture.Pixels().begin(), picture.Pixels().end());
  };
  auto before = readPixels();
  app->OnPause(true);
  // The tap changes what the client would draw, so equal pixels show that drawing has really
  // stopped.
  driver->Tap(driver->Find("⚙️"));
  EXPECT_TRUE(readPixels() == before);
  app->GetScope().Get<IApplicationServices>().Reset();  // for example, because the session has ended
  driver->Wait(1);
  EXPECT_TRUE(readPixels() == before);
  // The first frames after the pause must show the changes that were made in the meantime.
  app->OnPause(false);
  driver->Wait(0.1);
  EXPECT_FALSE(readPixels() == before);
}

TEST_F(LobbyTest, ReportsAMissingHubAndReconnects) {
  ConfigureService(R"({"faults":[{"path":"/quarn/lobbySocket","status":503}]})");
  Start().WaitFor("No connection");
  // An empty list lifts the fault, after which the client has to reconnect by itself and take the
  // dialog away.
  ConfigureService(R"({"faults":[]})");
  driver->WaitFor("·");
  driver->Wait(1.5);
  EXPECT_THROW(driver->Find("No connection"), std::runtime_error);
}

TEST_F(LobbyTest, KeepsItsTablesDuringMaintenance) {
  Start().WaitFor("·");
  ConfigureService(R"({"works":{}})");
  // Time enough for the client to notice the maintenance; the tables it already has must not be
  // cleared.
  driver->Wait(3);
  EXPECT_GT(CountTables(), 3);
}

/// The service notifies all clients at the same moment.
TEST_F(LobbyTest, AllClientsDoNotReturnAtOnceAfterMaintenance) {
  Start().WaitFor("·");
  ConfigureService(R"({"works":{}})");
  driver->WaitFor("We're working on the game");
  ConfigureService(R"({"works":null})");
  // The dialog must outlast the first 0.9 seconds and be gone after 4.9, so each client waits a
  // while before it returns.
  driver->Wait(0.9);
  EXPECT_TRUE(driver->IsVisible("We're working on the game"));
  driver->Wait(4);
  EXPECT_FALSE(driver->IsVisible("We're working on the game"));
}

/// The tour and many tests do this when the service makes the client close a view.
TEST_F(LobbyTest, TheDriverMayTapAClosingView) {
  Start().WaitFor("Play");
  auto* popup = Get<IUIController>().EnqueuePopup<GameReadinessKickPopup>({.queue = PopupsQueueType::KickReason});
  driver->Wait(0.1);
  // The popup is a parameter and not a capture, because the lambda is a temporary that is gone
  // when the coroutine resumes, whereas parameters live on in the coroutine itself.
  core::Start([](GameReadinessKickPopup& gone) -> Task<> {
    co_await Delay(0.1);
    gone.Destroy();
  }(*popup));
  // The popup destroys itself 0.1 seconds after the coroutine starts, which falls into the time
  // that Tap waits before it presses. Tap must cope with a node that has vanished by then.
  driver->Tap(popup->GetNode());  // after enough time for a player to see it
  EXPECT_FALSE(app->GetStage().Find<GameReadinessKickPopup>());
}

}  // namespace

}  // namespace client
