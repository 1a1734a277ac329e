#pragma once

#include <iostream>

#include "app/app_test.h"
#include "app/fake_file_picker.h"
#include "engine/core/random.h"
#include "lobby/lobby_screen.h"
#include "room/base_game_screen.h"
#include "startup/preloader_screen.h"
#include "ui/framework/waiting_screen.h"

namespace client {

/// Base class of tests in which anything can happen to the player at any moment.
class ChaosTest : public AppTest {
 public:
  /// The first argument is the duration of the test in seconds.
  static int Run(int count, char** arguments) {
    testing::InitGoogleTest(&count, arguments);
    seconds = count > 1 ? std::stoi(arguments[1]) : seconds;
    return RUN_ALL_TESTS();
  }

 protected:
  struct Event {
    const char* name;
    std::function<void()> trigger;
  };

  ChaosTest() {
    width = 360;
    height = 640;
  }
  ~ChaosTest() override { End(); }

  /// Replaces the file picker, because the dialog of the real one would stay open.
  UiDriver& Start() {
    return AppTest::Start([](Scope& scope) { scope.Singleton<FakeFilePicker>("").As<device::FilePicker>(); });
  }

  bool IsTimeLeft() const { return System::Get().Uptime() < _end && !HasFailure(); }

  template <class T>
  T* Screen() {
    return app->GetStage().Root().FindInTree<T>();
  }

  void AdvanceTime(double time) { driver->DrawFrames(time); }

  void TapIfVisible(const std::string& words) {
    if (driver->IsVisible(words)) {
      driver->Tap(driver->Find(words));
    }
  }

  /// Fails if the player cannot get back to the lobby from the current screen.
  void ReturnToLobby() {
    auto end = System::Get().Uptime() + std::chrono::seconds(60);
    while (!IsInLobby()) {
      if (System::Get().Uptime() > end) {
        driver->SaveScreenshot("pictures/no-way-out.png");
        FAIL() << "can't get back to the lobby";
      }
      TapIfVisible("OK");
      TapIfVisible("Play here");
      TapIfVisible("🚪");
      TapIfVisible("🏳");  // replaces 🚪 during a game
      TapIfVisible("Give up");
      TapIfVisible("Yes");
      TapIfVisible("Try again");
      TapIfVisible("Play as a guest");  // shown if the first start was interrupted
      AdvanceTime(0.2);
    }
  }

  bool IsInLobby() {
    return Screen<LobbyScreen>() && !Screen<BaseGameScreen>() && !Screen<WaitingScreen>() && !Screen<PreloaderScreen>();
  }

  void SendHubCommand(const std::string& path, const std::string& method) {
    Control("hub", R"({"hub":")" + path + R"(","method":")" + method + "\"}");
  }

  void InjectFault(const std::string& path, const std::string& how) {
    ConfigureService(R"({"faults":[{"path":")" + path + R"(","times":2,)" + how + "}]}");
  }

  std::size_t RandomIndex(std::size_t count) {
    return static_cast<std::size_t>(_random.Integer(0, static_cast<int>(count)));
  }

  static constexpr double Frame = 1 / 60.0;
  inline static int seconds = 60;

  Random _random;

 private:
  const std::chrono::nanoseconds _end = System::Get().Uptime() + std::chrono::seconds(seconds);
};

}  // namespace client
