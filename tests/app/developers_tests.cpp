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

  /// Lets three players of the service play a card game, and gives what is written down of it.
  data::QuarnGameReplayData RecordGame() {
    data::QuarnSettings settings;
    settings.Seats = 3;
    settings.DeckSize = 36;
    core::Random random(5);
    service::QuarnMatch match(settings, random);
    std::vector<service::Sitter> sitters(3);
    for (int seat = 0; seat < 3; ++seat) {
      sitters[seat].seat = seat;
      sitters[seat].card.Id = 100 + seat;
      sitters[seat].card.Name = std::string("Player ") + "ABC"[seat];
    }
    service::ReplayRecorder recorder(folder / "replays", settings);
    std::int64_t time = 1'000'000;
    recorder.Note(match, sitters, time);
    while (!match.Result()) {
      bool hasMoved = match.GoOn();
      for (int seat : hasMoved ? std::vector<int>() : match.Acting()) {
        hasMoved = hasMoved || match.PlayFor(seat, random);
      }
      if (hasMoved) {
        recorder.Note(match, sitters, time += 300);
      }
    }
    recorder.Save();
    std::filesystem::directory_iterator file(folder / "replays");
    return ReadReplay(ReadFile(file->path()).value());
  }

  Scope& Gameplay() { return *app->GetStage().Root().FindBelow<LobbyScreen>()->Home(); }

  std::string failures;

 private:
  LogListener _log{[this](LogLevel level, std::string_view line) {
    if (level >= LogLevel::Error) {  // such as a table that is not as it should be
      failures += std::string(line) + "\n";
    }
  }};
};

TEST_F(DevelopersTest, AWrittenGameIsWatchedForwardsAndBack) {
  data::QuarnGameReplayData replay = RecordGame();
  const std::size_t steps = replay.RoomUpdates.size();
  auto progress = [&](std::size_t step) { return std::to_string(step) + "/" + std::to_string(steps); };
  Start().WaitFor("·");
  Gameplay().Get<ReplayRoom>().Open(replay);
  visitor->WaitFor(progress(1));
  const int& framesNeeded = app->GetScope().Get<FrameRate>().needed;
  EXPECT_GT(framesNeeded, 0);  // by which the screen stays on, too
  visitor->Wait(2);
  visitor->SavePicture("pictures/replay.png");
  auto tap = [&](const char* id) { visitor->Tap(*app->GetStage().Root().FindBelow(id)); };
  for (std::size_t step = 2; step <= 8; ++step) {
    tap("nextState");
    visitor->WaitFor(progress(step));
    visitor->Wait(1);
  }
  visitor->SavePicture("pictures/replay-8.png");
  tap("previousState");
  visitor->WaitFor(progress(7));
  tap("changePersonView");
  tap("changeSpeed");
  tap("changeSpeed");
  tap("pauseResume");
  visitor->WaitFor(progress(steps));
  visitor->Wait(3);
  visitor->SavePicture("pictures/replay-end.png");
  tap("exit");
  visitor->WaitFor("·");

  auto& room = Gameplay().Get<ReplayRoom>();
  room.Open(replay);
  visitor->WaitFor(progress(1));
  room.Home()->Get<IUIController>().PushScreen<LobbyScreen>();  // as a push does
  visitor->WaitFor("·");
  EXPECT_FALSE(app->GetStage().Root().FindBelow("nextState"));
  EXPECT_EQ(framesNeeded, 0);
  EXPECT_EQ(failures, "");
}

TEST_F(DevelopersTest, AWrittenGameMayHaveLostSomething) {
  data::QuarnGameReplayData replay = RecordGame();
  replay.RoomUpdates[1].Players.clear();
  Start().WaitFor("·");
  Gameplay().Get<ReplayRoom>().Open(replay);
  visitor->WaitFor("1/");
  auto tap = [&](const char* id) { visitor->Tap(*app->GetStage().Root().FindBelow(id)); };
  tap("nextState");
  visitor->WaitFor("2/");
  tap("changePersonView");
  visitor->Wait(1);
  tap("nextState");
  visitor->WaitFor("3/");
  tap("changePersonView");
  visitor->Wait(1);
  visitor->SavePicture("pictures/replay-damaged.png");
}

TEST_F(DevelopersTest, TheOtherGameIsASwitchAway) {
  Start().WaitFor("·");
  for (const auto& [name, next] : {std::pair("Domino", Game::Domino), {"Quarn", Game::Quarn}}) {
    Gameplay().Get<AppEnvironmentSwitcher>().SwitchGame(next);
    visitor->Wait(0.1);
    visitor->WaitFor("·");
    EXPECT_EQ(Gameplay().Get<AppRuntimeConfig>().Environment().Game, next);
    visitor->SavePicture(std::string("pictures/switched-to-") + name + ".png");
  }
}

TEST_F(DevelopersTest, TheConsoleComesWithTheGestureOrTheRight) {
  Start().WaitFor("·");
  auto& service = Gameplay().Get<DebugConsoleService>();
  Node& root = app->GetStage().Root();
  EXPECT_FALSE(root.FindBelow<DebugConsole>());
  for (int i = 0; i < 20; ++i) {
    service.CheatButtonClicked();
  }
  visitor->Wait(0.2);
  ASSERT_TRUE(root.FindBelow<DebugConsole>());
  visitor->Tap(*root.FindBelow<DebugConsole>()->GetNode().FindBelow("handle"));
  visitor->WaitFor("Share logs");
  visitor->SavePicture("pictures/console.png");
  EXPECT_FALSE(visitor->Sees("Edit tokens"));  // it changes the account
  visitor->Tap(visitor->Find("Share logs"));
  visitor->WaitFor("The log is copied");
  visitor->Wait(0.5);
  visitor->SavePicture("pictures/console-shared.png");
  EXPECT_NE(device::GetClipboard().find("Response GET"), std::string::npos);
  for (const std::string tool : {"Log Sentry Config", "Log DeviceId", "Show RC Values", "Show Wheel"}) {
    auto found = std::ranges::find(DebugPanelMethods(), tool, &DebugTool::label);
    found->run(Gameplay());
    visitor->Wait(1);
  }
  EXPECT_TRUE(root.FindBelow<TournamentRewardWheelPopup>());
  visitor->SavePicture("pictures/console-wheel.png");
}

TEST_F(DevelopersTest, TheTokenOfAnOlderClientIsTriedOut) {
  Start().WaitFor("Player100001");
  for (int tries = 0; tries < 2; ++tries) {  // the same token counts again
    std::ranges::find(DebugPanelMethods(), std::string_view("Edit Legacy token"), &DebugTool::label)->run(Gameplay());
    visitor->WaitFor("Apply and reset");
    visitor->Tap(*app->GetStage().Root().FindBelow("accessToken"));
    app->OnText("a.b.c");
    visitor->Tap(visitor->Find("Apply and reset"));
    visitor->Wait(0.1);
    visitor->WaitFor("Player100002");
  }
}

}  // namespace

}  // namespace client
