#pragma once

#include <memory>
#include <string>

#include "input.h"

namespace device {

/// What there is to draw on, with its OpenGL ES context: a window, or memory where there is no display.
class Screen {
 public:
  static std::unique_ptr<Screen> Window(const std::string& title, int width, int height);
  static std::unique_ptr<Screen> Offscreen(int width, int height);

  virtual ~Screen() = default;

  /// Shows what was drawn. Waits for the display, if there is one.
  virtual void Show() = 0;

  /// In pixels. They may change from frame to frame.
  virtual int Width() const = 0;
  virtual int Height() const = 0;

  /// Pixels to an inch.
  virtual float Density() const { return 160; }

  /// Tells what has happened since the last time. If that is nothing, waits for it, but not longer than that.
  virtual void TakeInput(InputListener&, double /*seconds*/) {}

  /// Whether the player is writing. A phone has its keyboard on the screen then.
  virtual void SetWriting(bool /*isWriting*/) {}
};

}  // namespace device
