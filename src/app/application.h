#pragma once

#include <chrono>

#include "client.h"
#include "engine/core/log_file.h"
#include "engine/device/folders.h"
#include "engine/device/screen.h"
#include "engine/draw/renderer.h"
#include "engine/ui/keyboard.h"
#include "options.h"
#include "runtime/app_runtime_config.h"
#include "runtime/component_lifecycle_service.h"
#include "runtime/crash_loop_detector.h"
#include "runtime/crash_reports.h"

namespace client {

/// The running client: the loop, the core scope, and the screen that shows its stage. A reset replaces the core scope.
class Application : public device::InputListener {
 public:
  /// `installTestServices` registers additional device services, such as device::NativeBridge or a network.
  Application(std::unique_ptr<device::Screen> screen, const Options& options,
              const Scope::Installer& installTestServices = {});

  /// Returns the folder for crash and error reports that have not been sent yet.
  static std::filesystem::path GetReportsFolder(const device::Folders& folders) { return folders.data / "reports"; }

  /// Runs frames until the client quits.
  void Run();

  /// Waits until the next frame is due, then runs and draws it.
  void RunFrame();

  /// Advances the client by one frame without drawing it.
  void Step(double seconds);

  /// Draws and presents a frame if anything has changed.
  void Draw();

  /// Sends a touch to a stage. `position` is a fraction of the stage's size.
  static void DispatchTouch(Stage& stage, device::FingerPhase phase, int finger, Point position);

  Scope& GetScope() { return *_session->scope; }
  Stage& GetStage() { return _session->stage; }
  device::Screen& GetScreen() { return *_screen; }

  void OnFinger(device::FingerPhase phase, int finger, float x, float y) override;
  void OnWheel(float x, float y, float steps) override;
  void OnKey(device::Key key, bool isDown, bool isShifted) override;
  void OnText(std::string_view text) override { GetKeyboard().OnText(text); }
  void OnComposition(std::string_view text) override { GetKeyboard().OnComposition(text); }
  void OnKeyboardHeightChanged(float height) override { GetKeyboard().SetHeight(height * GetStage().Root().Size().y); }
  void OnFocus(bool isFocused) override;
  void OnPause(bool isPaused) override;
  void OnExposed() override;
  void OnQuit() override;
  void OnLowMemory() override;

 private:
  struct Session {
    explicit Session(Scope::Holder holder);

    Scope::Holder scope;
    Stage& stage;
    draw::Renderer renderer;
  };

  Keyboard& GetKeyboard() { return GetScope().Get<Keyboard>(); }
  void StartSession();
  double MinFrameSeconds();
  double SecondsToNextFrame();
  bool IsIdle();
  bool IsFullFrameRateRequested();
  void FitToScreen();
  void DrawStage();
  void DrawSurroundings(float sideWidth);

  std::unique_ptr<device::Screen> _screen;
  device::Folders _folders;
  LogFile _logFile;
  LogListener _console{LogToConsole};
  Loop _loop;
  AppRuntimeConfig _config;
  ComponentLifecycleService _lifecycle;
  CrashReports _crashReports;
  CrashLoopDetector _crashLoopDetector;
  Scope::Holder _persistentScope;  // survives a reset
  std::optional<Session> _session;
  Point _screenSize;
  double _lastDrawTime = 0;   // when a frame was last presented
  double _lastInputTime = 0;  // when the player last touched the screen or pressed a key
  int _fullRedrawsLeft = 0;
  std::chrono::steady_clock::time_point _frameStartTime = std::chrono::steady_clock::now();
  bool _isVisible = true;  // false while the window is minimised
  bool _shouldReset = false;
  bool _shouldQuit = false;
};

}  // namespace client
