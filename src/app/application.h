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
#include "runtime/crash_reports.h"
#include "runtime/unfinished_starts.h"

namespace client {

/// The running client: a loop, the core scope, and a screen that shows its stage. A reset makes all of the scope anew.
class Application : public device::InputListener {
 public:
  /// `phone` registers what this device lacks, as device::NativeObjects, for tests.
  Application(std::unique_ptr<device::Screen> screen, const Options& options, const Scope::Installer& phone = {});

  /// Where reports of crashes and errors wait to be sent.
  static std::filesystem::path ReportsIn(const device::Folders& folders) { return folders.data / "reports"; }

  /// Goes on until the player closes the window.
  void Run();

  /// Waits until the next frame is due, and runs and shows it.
  void RunFrame();

  /// Runs a frame.
  void Step(double seconds);

  /// Shows what has changed since the last time.
  void Draw();

  /// Lets a finger touch a stage. The place is a share of its size.
  static void Touch(Stage& stage, device::FingerPhase phase, int finger, Point place);

  Scope& GetScope() { return *_session->scope; }
  Stage& GetStage() { return _session->stage; }
  device::Screen& GetScreen() { return *_screen; }

  void OnFinger(device::FingerPhase phase, int finger, float x, float y) override;
  void OnWheel(float x, float y, float steps) override;
  void OnKey(device::Key key, bool isDown, bool isShifted) override;
  void OnText(std::string_view text) override { GetKeyboard().OnText(text); }
  void OnComposition(std::string_view text) override { GetKeyboard().OnComposition(text); }
  void OnKeyboard(float height) override { GetKeyboard().SetHeight(height * GetStage().Root().Size().y); }
  void OnFocus(bool isFocused) override;
  void OnPause(bool isPaused) override;
  void OnUncovered() override;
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
  void Begin();
  double ShortestPause();
  double Pause();
  void FitToScreen();
  void DrawSurroundings(float beside);

  std::unique_ptr<device::Screen> _screen;
  device::Folders _folders;
  LogFile _logFile;
  LogListener _console{LogToConsole};
  Loop _loop;
  AppRuntimeConfig _config;
  ComponentLifecycleService _lifecycle;
  CrashReports _crashReports;
  UnfinishedStarts _unfinishedStarts;
  Scope::Holder _lasting;  // what outlives a reset
  std::optional<Session> _session;
  const double _callTimeout;
  Point _pixels;
  double _lastChange = 0;       // on the screen
  double _lastTouch = 0;        // of the screen or a key
  int _framesToPaintWhole = 0;  // as the first after a change of size may land in a buffer of the old one
  std::chrono::steady_clock::time_point _frameTime = std::chrono::steady_clock::now();
  bool _isSeen = true;  // not while the window is minimised
  bool _isResetting = false;
  bool _isOver = false;
};

}  // namespace client
