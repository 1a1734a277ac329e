#pragma once

#include "client.h"
#include "engine/draw/renderer.h"
#include "engine/draw/screen.h"
#include "engine/scene/stage.h"
#include "options.h"

namespace client {

/// The running client: a loop, the outermost scope, and a screen that shows its stage.
class Application {
 public:
  Application(std::unique_ptr<draw::Screen> screen, const Options& options);

  /// Runs a frame, and draws it if anything has changed.
  void Step(double seconds);

  Scope& GetScope() { return *_scope; }
  Stage& GetStage() { return _stage; }
  draw::Screen& GetScreen() { return *_screen; }

 private:
  static constexpr float UnitsAcross = 1080;

  void FitToScreen();

  std::unique_ptr<draw::Screen> _screen;
  Loop _loop;
  Scope::Holder _scope;
  Stage& _stage;
  draw::Renderer _renderer;
  Point _pixels;
};

}  // namespace client
