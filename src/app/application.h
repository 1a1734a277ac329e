#pragma once

#include "client.h"
#include "engine/device/screen.h"
#include "engine/draw/renderer.h"
#include "engine/scene/stage.h"
#include "options.h"
#include "runtime/component_lifecycle_service.h"

namespace client {

/// The running client: a loop, the outermost scope, and a screen that shows its stage.
class Application : public device::InputListener {
 public:
  Application(std::unique_ptr<device::Screen> screen, const Options& options);

  /// Goes on until the player closes the window.
  void Run();

  /// Runs a frame, and draws it if anything has changed.
  void Step(double seconds);

  Scope& GetScope() { return *_scope; }
  Stage& GetStage() { return _stage; }
  device::Screen& GetScreen() { return *_screen; }

  void OnFinger(device::FingerPhase phase, int finger, float x, float y) override;
  void OnFocus(bool isFocused) override { _lifecycle.SetFocused(isFocused); }
  void OnPause(bool isPaused) override { _lifecycle.AppPaused.Raise(isPaused); }
  void OnQuit() override { _isOver = true; }

 private:
  static constexpr float UnitsAcross = 1080;

  void FitToScreen();

  std::unique_ptr<device::Screen> _screen;
  Loop _loop;
  ComponentLifecycleService _lifecycle;
  Scope::Holder _scope;
  Stage& _stage;
  draw::Renderer _renderer;
  Point _pixels;
  bool _isOver = false;
};

}  // namespace client
