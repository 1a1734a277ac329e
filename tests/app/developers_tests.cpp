/*
 * Drives the replay room, the game switcher, the debug console and its tools through the running
 * client. Each test starts the app, waits for a text that shows the lobby is up, and then takes
 * the service it needs from the lobby's scope. The replay tests first let bots play a whole match
 * without any UI, save it with the recorder and read the file back, so they open the same data
 * that a recorded game would give. Results are checked by the texts and nodes on the stage.
 */
#include "app_test.h"
#include "competitions/tournaments/tournament_reward_wheel_popup.h"
#include "developers/app_environment_switcher.h"
#include "developers/debug_console.h"
#include "developers/debug_console_service.h"
#include "developers/debug_panel_methods.h"
#include "engine/device/system.h"
#include "game/screens/quarn_replay.h"
#include "game/screens/replay_room.h"
#include "lobby/lobby_screen.h"
#include "runtime/frame_rate.h"
#include "service/rooms/replay_recorder.h"
#include "service/rooms/room.h"

namespace client {

namespace {

class DevelopersTest : public AppTest {
 protected:
  ~DevelopersTest() override { End(); }

  /// Plays a card game with three bots and returns its replay.
  data::QuarnGameReplayData RecordGame() {
    // The fixed seed feeds both the match and the bots' moves, so the tests can rely on the game
    // having enough steps, such as the 8 that are stepped through below.
    data::QuarnSettings settings;
    settings.Seats = 3;
    settings.DeckSize = 36;
    core::Random random(5);
    service::QuarnMatch match(settings, random);
    std::vector<service::RoomPlayer> roomPlayers(3);
    for (int seat = 0; seat < 3; ++seat) {
      roomPlayers[seat].seat = seat;
      roomPlayers[seat].publicInfo.Id = 100 + seat;
      roomPlayers[seat].publicInfo.Name = std::string("Player ") + "ABC"[seat];
    }
    service::ReplayRecorder recorder(folder / "replays", settings);
    std::int64_t time = 1'000'000;
    recorder.Record(match, roomPlayers, time);
    while (!match.Result()) {
      // A pause that ends counts as the move of this round. The loop below then gets an empty list
      // of seats, so no bot plays on top of it and each change becomes a recorded update of its
      // own.
      bool hasMoved = match.ContinueAfterPause();
      for (int seat : hasMoved ? std::vector<int>() : match.ActiveSeats()) {
        // Once one seat has moved, the short circuit keeps the others from playing, because the
        // list of active seats was taken before that move.
        hasMoved = hasMoved || match.PlayFor(seat, random);
      }
      if (hasMoved) {
        // Only rounds that changed something are recorded, 300 apart: 1'000'000 for the start,
        // then 1'000'300, 1'000'600 and so on.
        recorder.Record(match, roomPlayers, time += 300);
      }
    }
    recorder.Save();
    // Takes the first entry of the folder, so Save() must have written the replay before this, and
    // it must be the only file there.
    std::filesystem::directory_iterator file(folder / "replays");
    return ReadReplay(ReadFile(file->path()).value());
  }

  // The lobby must be in the tree, as the result of the search is dereferenced. Callers ask again
  // after a switch instead of keeping the scope.
  Scope& GetGameplayScope() { return *app->GetStage().Root().FindInTree<LobbyScreen>()->GetScope(); }
};

TEST_F(DevelopersTest, AReplayStepsForwardsAndBackwards) {
  maxLogLevel = LogLevel::Warning;
  data::QuarnGameReplayData replay = RecordGame();
  const std::size_t steps = replay.RoomUpdates.size();
  auto progress = [&](std::size_t step) { return std::to_string(step) + "/" + std::to_string(steps); };
  Start().WaitFor("·");
  GetGameplayScope().Get<ReplayRoom>().Open(replay);
  driver->WaitFor(progress(1));
  // A reference, not a copy, so the last line of this test sees the count as it is after the
  // replay has gone.
  const int& framesNeeded = app->GetScope().Get<FrameRate>().fullRateRequests;
  EXPECT_GT(framesNeeded, 0);  // also keeps the screen on
  driver->Wait(2);
  driver->SaveScreenshot("pictures/replay.png");
  auto tap = [&](const char* id) { driver->Tap(*app->GetStage().Root().FindInTree(id)); };
  for (std::size_t step = 2; step <= 8; ++step) {
    tap("nextState");
    driver->WaitFor(progress(step));
    driver->Wait(1);
  }
  driver->SaveScreenshot("pictures/replay-8.png");
  tap("previousState");
  driver->WaitFor(progress(7));
  tap("changePersonView");
  tap("changeSpeed");
  tap("changeSpeed");
  tap("pauseResume");
  // Nobody taps "nextState" any more: from step 7 the replay has to run to its last step by
  // itself.
  driver->WaitFor(progress(steps));
  driver->Wait(3);
  driver->SaveScreenshot("pictures/replay-end.png");
  tap("exit");
  driver->WaitFor("·");

  auto& room = GetGameplayScope().Get<ReplayRoom>();
  room.Open(replay);
  driver->WaitFor(progress(1));
  room.GetScope()->Get<IUIController>().PushScreen<LobbyScreen>();  // as a push notification does
  driver->WaitFor("·");
  EXPECT_FALSE(app->GetStage().Root().FindInTree("nextState"));
  EXPECT_EQ(framesNeeded, 0);
}

TEST_F(DevelopersTest, AnIncompleteReplayStillPlays) {
  maxLogLevel = LogLevel::Exception;
  data::QuarnGameReplayData replay = RecordGame();
  // Empties the second update, which is the one shown as "2/". Stepping onto it, changing the view
  // there and stepping on to the third must all work without players.
  replay.RoomUpdates[1].Players.clear();
  Start().WaitFor("·");
  GetGameplayScope().Get<ReplayRoom>().Open(replay);
  driver->WaitFor("1/");
  auto tap = [&](const char* id) { driver->Tap(*app->GetStage().Root().FindInTree(id)); };
  tap("nextState");
  driver->WaitFor("2/");
  tap("changePersonView");
  driver->Wait(1);
  tap("nextState");
  driver->WaitFor("3/");
  tap("changePersonView");
  driver->Wait(1);
  driver->SaveScreenshot("pictures/replay-damaged.png");
}

TEST_F(DevelopersTest, DominoStaysOpenInsteadOfAReplayOfTheCardGame) {
  game = "domino";
  Start().WaitFor("·");
  GetGameplayScope().Get<ReplayRoom>().Open({});
  driver->Wait(1);
  EXPECT_TRUE(driver->IsVisible("·"));
}

TEST_F(DevelopersTest, SwitchesToTheOtherGame) {
  Start().WaitFor("·");
  // Domino comes first because the app starts with the card game, so both passes are real
  // switches. Only the first element spells out the pair; the second takes its type.
  for (const auto& [name, next] : {std::pair("Domino", Game::Domino), {"Quarn", Game::Quarn}}) {
    GetGameplayScope().Get<AppEnvironmentSwitcher>().SwitchGame(next);
    // Lets the switch begin, since the old lobby could otherwise satisfy the wait for "·" at once.
    driver->Wait(0.1);
    driver->WaitFor("·");
    EXPECT_EQ(GetGameplayScope().Get<AppRuntimeConfig>().Environment().Game, next);
    driver->SaveScreenshot(std::string("pictures/switched-to-") + name + ".png");
  }
}

TEST_F(DevelopersTest, TheConsoleOpensByGestureOrPermission) {
  Start().WaitFor("·");
  auto& service = GetGameplayScope().Get<DebugConsoleService>();
  Node& root = app->GetStage().Root();
  EXPECT_FALSE(root.FindInTree<DebugConsole>());
  for (int i = 0; i < 20; ++i) {
    service.CheatButtonClicked();
  }
  driver->Wait(0.2);
  // Must be an assertion, because the next line dereferences the console.
  ASSERT_TRUE(root.FindInTree<DebugConsole>());
  driver->Tap(*root.FindInTree<DebugConsole>()->GetNode().FindInTree("handle"));
  driver->WaitFor("Share logs");
  driver->SaveScreenshot("pictures/console.png");
  EXPECT_FALSE(driver->IsVisible("Edit tokens"));  // hidden, because it changes the account
  driver->Tap(driver->Find("Share logs"));
  driver->WaitFor("Log copied");
  driver->Wait(0.5);
  driver->SaveScreenshot("pictures/console-shared.png");
  EXPECT_NE(device::GetClipboard().find("Response GET"), std::string::npos);
  for (const std::string tool : {"Log Sentry Config", "Log DeviceId", "Show RC Values", "Show Wheel"}) {
    // The iterator is dereferenced without a check, so each label listed above has to match a tool
    // exactly. The tools run directly, without a tap in the console.
    auto found = std::ranges::find(DebugPanelMethods(), tool, &DebugTool::label);
    found->run(GetGameplayScope());
    driver->Wait(1);
  }
  // Relies on "Show Wheel" being the last tool in the list, so that nothing runs after its popup
  // has opened.
  EXPECT_TRUE(root.FindInTree<TournamentRewardWheelPopup>());
  driver->SaveScreenshot("pictures/console-wheel.png");
}

TEST_F(DevelopersTest, SignsInWithAnEnteredLegacyToken) {
  Start().WaitFor("Player100001");
  for (int tries = 0; tries < 2; ++tries) {  // the same token is accepted again
    std::ranges::find(DebugPanelMethods(), std::string_view("Edit Legacy token"), &DebugTool::label)
        ->run(GetGameplayScope());
    driver->WaitFor("Apply and reset");
    driver->Tap(*app->GetStage().Root().FindInTree("accessToken"));
    // The text goes to the app rather than to a node, so the field must have been tapped first.
    app->OnText("a.b.c");
    driver->Tap(driver->Find("Apply and reset"));
    driver->Wait(0.1);
    driver->WaitFor("Player100002");
  }
}

}  // namespace

}  // namespace client
