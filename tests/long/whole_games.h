#pragma once

#include <iostream>
#include <thread>

#include "app/app_test.h"
#include "engine/core/loop.h"
#include "engine/core/random.h"
#include "engine/core/scope.h"
#include "lobby/lobby_screen.h"
#include "room/base_game_screen.h"
#include "room/delayable_action_queue.h"
#include "room/room_data_model.h"

namespace client {

/// Plays games from the lobby to the results, one after the other, by taps and drags. No error may be told, the table
/// may show nothing else than the server says, and nothing of a game may stay behind.
class WholeGames : public AppTest {
 public:
  /// Takes how many games there are to be.
  static int Run(int count, char** arguments) {
    testing::InitGoogleTest(&count, arguments);
    games = count > 1 ? std::stoi(arguments[1]) : games;
    return RUN_ALL_TESTS();
  }

 protected:
  static constexpr double Frame = 1 / 60.0;

  WholeGames() {
    width = 180;  // so that drawing takes no time, and rounding shows
    height = 320;
  }
  ~WholeGames() override { End(); }

  /// Chooses the rules of the next game, and says which they are.
  virtual std::string ChooseRules() = 0;

  /// Does something that a player could do now, and sometimes something useless.
  virtual void Act() = 0;

  /// Holds the table against what the server has told last, if all has come to rest. Tells whether it has.
  virtual bool CheckTable() = 0;

  void PlayGames() {
    constexpr int WarmUp = 3;          // games, until all that is kept is there
    constexpr int MostNewLayers = 20;  // for popups that come later; a table that stays behind has twice as many scopes
    // There is time enough for a player who shares the processor with much else.
    Change(R"({"turnTime":120,"readyTime":60,"opponentDelay":0.2,"opponentWhims":0,"roomPause":0,"tableChanges":0})");
    Start().WaitFor("·");
    int scopes = 0;
    std::size_t tasks = 0;
    for (int game = 0; game < games && !HasFailure(); ++game) {
      std::cout << "game " << game << ": " << ChooseRules() << std::endl;
      visitor->Tap(visitor->Find("Play"));
      visitor->WaitFor("Ready!");
      visitor->Tap(visitor->Find("Ready!"));
      PlayGame();
      visitor->WaitFor("Ready!");
      visitor->WaitFor("🚪");
      visitor->Tap(visitor->Find("🚪"));
      visitor->WaitFor("·");
      if (game == WarmUp) {
        scopes = Scope::Living();
        tasks = Loop::Current().Unfinished().size();
      }
    }
    if (games > WarmUp + 1 && !HasFailure()) {
      EXPECT_LE(Scope::Living(), scopes + MostNewLayers);
      for (int i = 0; i < 60 && Loop::Current().Unfinished().size() >= tasks + 5; ++i) {
        Wait(1);  // the lobby may still load
      }
      EXPECT_LT(Loop::Current().Unfinished().size(), tasks + 5);
    }
  }

  void Wait(double seconds) { visitor->Wait(seconds); }

  template <class T>
  T* Find() {
    return app->GetStage().Root().FindBelow<T>();
  }

  auto Any(const auto& list) {
    return list[static_cast<std::size_t>(random.Integer(0, static_cast<int>(list.size())))];
  }

  void Touch(device::FingerPhase phase, Point place) {
    Point size = app->GetStage().Root().Size();
    app->OnFinger(phase, 0, place.x / size.x, place.y / size.y);
  }

  void Tap(Point place) {
    Touch(device::FingerPhase::Down, place);
    Wait(0.05);
    Touch(device::FingerPhase::Up, place);
  }

  void Drag(Point from, Point to) {
    Touch(device::FingerPhase::Down, from);
    constexpr int Steps = 8;
    for (int i = 1; i <= Steps; ++i) {
      Wait(Frame);
      Touch(device::FingerPhase::Move, Mix(from, to, static_cast<float>(i) / Steps));
    }
    Touch(device::FingerPhase::Up, to);
  }

  /// What the server has told last, if all steps up to it are done and somebody plays.
  template <class Game>
  static RoomUpdate<Game> GetRestingUpdate(Scope& room) {
    const RoomUpdate<Game>& update = room.Get<RoomDataModelOf<Game>>().SpecificRoomUpdateData();
    bool isResting = !room.Get<ProcessingGameActionsQueue>().Any() && update && update->IsInGame() &&
                     !update->IsGameOver() && update->GameData;
    return isResting ? update : nullptr;
  }

  inline static int games = 5;
  Random random;

 private:
  void PlayGame() {
    auto end = std::chrono::steady_clock::now() + std::chrono::minutes(12);
    _checks = 0;
    while (!Find<BaseGameOverScreen>() && !HasFailure()) {
      ASSERT_LT(std::chrono::steady_clock::now(), end) << "the game does not end";
      Wait(random.Number(0.02f, _checks > 0 ? 0.6f : 3.f));  // at first with time to rest, so that each game is checked
      _checks += CheckTable();
      Act();
    }
    EXPECT_GT(_checks, 0);
  }

  LogListener _log{[](LogLevel level, std::string_view line) {
    if (level >= LogLevel::Error) {
      ADD_FAILURE() << line;
    }
  }};
  int _checks = 0;
};

}  // namespace client
