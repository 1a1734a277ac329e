#pragma once

#include <iostream>

#include "app/app_test.h"
#include "engine/core/loop.h"
#include "engine/core/random.h"
#include "engine/core/scope.h"
#include "lobby/lobby_screen.h"
#include "room/base_game_screen.h"
#include "room/delayable_action_queue.h"
#include "room/room_data_model.h"

namespace client {

/// Plays complete games from the lobby to the results with taps and drags. Checks that no errors are logged, that the
/// table always matches the server, and that no game leaks anything.
class FullGameTest : public AppTest {
 public:
  /// The first argument is the number of games.
  static int Run(int count, char** arguments) {
    testing::InitGoogleTest(&count, arguments);
    games = count > 1 ? std::stoi(arguments[1]) : games;
    return RUN_ALL_TESTS();
  }

 protected:
  static constexpr double Frame = 1 / 60.0;

  FullGameTest() {
    width = 180;  // small, so that drawing is fast and rounding errors show
    height = 320;
    maxLogLevel = LogLevel::Warning;
  }
  ~FullGameTest() override { End(); }

  /// Chooses the rules of the next game and returns their name.
  virtual std::string ChooseRules() = 0;

  /// Does something that a player could do now, even if it is sometimes pointless.
  virtual void Act() = 0;

  /// If all animations are over, compares the table with the server's last update and returns true.
  virtual bool CheckTable() = 0;

  void PlayGames() {
    constexpr int WarmUp = 3;         // number of games until all caches are filled
    constexpr int MaxNewLayers = 20;  // allows for popups that open later; a leaked table has twice as many scopes
    // The timeouts are long, because the client shares the processor with other tests.
    ConfigureService(
        R"({"turnTime":120,"readyTime":60,"opponentDelay":0.2,"opponentWhims":0,"roomPause":0,"tableChanges":0})");
    Start().WaitFor("·");
    int scopes = 0;
    std::size_t tasks = 0;
    for (int game = 0; game < games && !HasFailure(); ++game) {
      std::cout << "game " << game << ": " << ChooseRules() << std::endl;
      driver->Tap(driver->Find("Play"));
      driver->WaitFor("Ready!");
      driver->Tap(driver->Find("Ready!"));
      PlayGame();
      driver->WaitFor("Ready!");
      driver->WaitFor("🚪");
      driver->Tap(driver->Find("🚪"));
      driver->WaitFor("·");
      if (game == WarmUp) {
        scopes = Scope::LiveCount();
        tasks = Loop::Current().UnfinishedCoroutines().size();
      }
    }
    if (games > WarmUp + 1 && !HasFailure()) {
      EXPECT_LE(Scope::LiveCount(), scopes + MaxNewLayers);
      for (int i = 0; i < 60 && Loop::Current().UnfinishedCoroutines().size() >= tasks + 5; ++i) {
        Wait(1);  // the lobby may still be loading
      }
      EXPECT_LT(Loop::Current().UnfinishedCoroutines().size(), tasks + 5);
    }
  }

  void Wait(double seconds) { driver->Wait(seconds); }

  template <class T>
  T* Find() {
    return app->GetStage().Root().FindInTree<T>();
  }

  auto Any(const auto& list) {
    return list[static_cast<std::size_t>(random.Integer(0, static_cast<int>(list.size())))];
  }

  void SendTouch(device::FingerPhase phase, Point place) {
    Point size = app->GetStage().Root().Size();
    app->OnFinger(phase, 0, place.x / size.x, place.y / size.y);
  }

  void Tap(Point place) {
    SendTouch(device::FingerPhase::Down, place);
    Wait(0.05);
    SendTouch(device::FingerPhase::Up, place);
  }

  void Drag(Point from, Point to) {
    SendTouch(device::FingerPhase::Down, from);
    constexpr int Steps = 8;
    for (int i = 1; i <= Steps; ++i) {
      Wait(Frame);
      SendTouch(device::FingerPhase::Move, Mix(from, to, static_cast<float>(i) / Steps));
    }
    SendTouch(device::FingerPhase::Up, to);
  }

  /// Returns the server's last update if a game is running and all steps have been processed, otherwise null.
  template <class Game>
  static RoomUpdate<Game> GetSettledUpdate(Scope& room) {
    const RoomUpdate<Game>& update = room.Get<RoomDataModelOf<Game>>().SpecificRoomUpdateData();
    bool isResting = !room.Get<ProcessingGameActionsQueue>().Any() && update && update->IsInGame() &&
                     !update->IsGameOver() && update->GameData;
    return isResting ? update : nullptr;
  }

  inline static int games = 5;
  Random random;

 private:
  void PlayGame() {
    auto end = System::Get().Uptime() + std::chrono::minutes(12);
    _checks = 0;
    while (!Find<BaseGameOverScreen>() && !HasFailure()) {
      ASSERT_LT(System::Get().Uptime(), end) << "the game does not end";
      Wait(random.Number(0.02f, _checks > 0 ? 0.6f : 3.f));  // longer at first, so that each game is checked
      _checks += CheckTable();
      Act();
    }
    EXPECT_GT(_checks, 0);
  }

  int _checks = 0;
};

}  // namespace client
