#pragma once

#include "domino_screen.h"
#include "engine/draw/renderer.h"
#include "engine/draw/screen.h"

namespace table {

/// The running table: a loop, its scope, and a screen that shows its stage.
class Application {
 public:
  explicit Application(std::unique_ptr<draw::Screen> screen);

  /// Runs a frame, and draws it if anything has changed.
  void Step(double seconds);

  Scope& GetScope() { return *_scope; }
  Stage& GetStage() { return _stage; }
  draw::Screen& GetScreen() { return *_screen; }

 private:
  std::unique_ptr<draw::Screen> _screen;
  Loop _loop;
  Scope::Holder _scope;
  Stage& _stage;
  draw::Renderer _renderer;
};

}  // namespace table
