#pragma once

#include <iostream>
#include <thread>

#include "app/album.h"
#include "app/app_test.h"
#include "engine/core/random.h"
#include "lobby/lobby_screen.h"
#include "room/base_game_screen.h"
#include "startup/preloader_screen.h"
#include "ui/framework/waiting_screen.h"

namespace client {

/// Lets a player live through days on which anything can happen, at any moment.
class Days : public AppTest {
 public:
  /// Takes how many seconds there are to be.
  static int Run(int count, char** arguments) {
    testing::InitGoogleTest(&count, arguments);
    seconds = count > 1 ? std::stoi(arguments[1]) : seconds;
    return RUN_ALL_TESTS();
  }

 protected:
  struct Event {
    const char* name;
    std::function<void()> happen;
  };

  Days() {
    width = 360;
    height = 640;
  }
  ~Days() override { End(); }

  /// Here nobody chooses a file, as its dialog would stay open.
  Visitor& Start() {
    return AppTest::Start([](Scope& scope) { scope.Singleton<Album>("").As<device::UserFiles>(); });
  }

  bool IsTimeLeft() const { return std::chrono::steady_clock::now() < _end && !HasFailure(); }

  template <class T>
  T* Screen() {
    return app->GetStage().Root().FindBelow<T>();
  }

  void Pass(double time) { visitor->Watch(time); }

  void TapIfSeen(const std::string& words) {
    if (visitor->Sees(words)) {
      visitor->Tap(visitor->Find(words));
    }
  }

  /// The player wants to stop. Wherever he is, there has to be a way.
  void GoHome() {
    auto end = std::chrono::steady_clock::now() + std::chrono::seconds(60);
    while (!IsHome()) {
      if (std::chrono::steady_clock::now() > end) {
        visitor->SavePicture("pictures/no-way-out.png");
        FAIL() << "there is no way out";
      }
      TapIfSeen("OK");
      TapIfSeen("Play here");
      TapIfSeen("🚪");
      TapIfSeen("🏳");  // in its place while a game goes on
      TapIfSeen("Give up");
      TapIfSeen("Yes");
      TapIfSeen("Try again");
      TapIfSeen("Play as a guest");  // if the first start of a game has been cut short
      Pass(0.2);
    }
  }

  bool IsHome() {
    return Screen<LobbyScreen>() && !Screen<BaseGameScreen>() && !Screen<WaitingScreen>() && !Screen<PreloaderScreen>();
  }

  void Hub(const std::string& path, const std::string& method) {
    Control("hub", R"({"hub":")" + path + R"(","method":")" + method + "\"}");
  }

  void Fail(const std::string& path, const std::string& how) {
    Change(R"({"faults":[{"path":")" + path + R"(","times":2,)" + how + "}]}");
  }

  std::size_t Any(std::size_t count) { return static_cast<std::size_t>(_random.Integer(0, static_cast<int>(count))); }

  static constexpr double Frame = 1 / 60.0;
  inline static int seconds = 60;

  Random _random;
  std::string _failures;

 private:
  const std::chrono::steady_clock::time_point _end = std::chrono::steady_clock::now() + std::chrono::seconds(seconds);
  LogListener _log{[this](LogLevel level, std::string_view line) {
    bool isReset = line.find("UnexpectedTableReset") != std::string_view::npos;
    if (isReset || level == LogLevel::Exception || line.find("State diff error") != std::string_view::npos) {
      _failures += std::string(line) + "\n";
    }
  }};
};

}  // namespace client
