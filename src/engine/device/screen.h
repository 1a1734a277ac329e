#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <string>

#include "input.h"

namespace device {

/// What the key at the end of a line is for. Phones write that on it.
enum class ReturnKey { Default, Next, Done, Search, Send };

/// What the player writes. Phones choose their keyboard by it.
struct Writing {
  enum class Content { Text, Number, Password };

  Content content = Content::Text;
  ReturnKey returnKey = ReturnKey::Default;
  bool hasLines = false;
};

/// How much of a screen is hidden at its edges, as shares: by notches, round corners and what the system shows there.
struct Edges {
  float left = 0;
  float top = 0;
  float right = 0;
  float bottom = 0;

  bool operator==(const Edges&) const = default;
};

/// What there is to draw on, with its OpenGL ES context: a window, or memory where there is no display.
class Screen {
 public:
  /// In the middle, or to the right of `others`, which it would cover.
  static std::unique_ptr<Screen> Window(const std::string& title, int width, int height, int others = 0);
  static std::unique_ptr<Screen> Offscreen(int width, int height);

  virtual ~Screen() = default;

  /// Shows what was drawn. Waits for the display, if there is one.
  virtual void Show() = 0;

  /// What one finds when one begins to draw: what was shown the last time (1) or so many times ago, or anything (0).
  virtual int Age() const { return 0; }

  /// In pixels. They may change from frame to frame.
  virtual int Width() const = 0;
  virtual int Height() const = 0;

  /// Pixels to an inch.
  virtual float Density() const { return 160; }

  virtual Edges HiddenEdges() const { return {}; }

  /// The picture by which a desktop shows the window in its panel. Four bytes a pixel: red, green, blue, opacity.
  virtual void SetIcon(std::span<const std::uint8_t> /*pixels*/, int /*width*/, int /*height*/) {}

  /// Lets the desktop neither darken nor lock while nobody touches anything, or lets it decide again.
  virtual void KeepAwake(bool /*isAwake*/) {}

  /// Tells what has happened since the last time. If that is nothing, waits for it, but not longer than that.
  virtual void TakeInput(InputListener& listener, double seconds);

  /// Begins or ends to take what the player writes. A phone has its keyboard on the screen meanwhile.
  virtual void SetWriting(const std::optional<Writing>& writing) { _isWriting = writing.has_value(); }

  /// Where the caret stands, as shares of the screen. Input methods show their proposals beside it.
  virtual void SetCaret(float /*x*/, float /*y*/, float /*height*/) {}

  /// Lets an input method forget what it has not finished.
  virtual void EndComposition() {}

  /// Behaves as a phone, whose keyboard covers this share of the screen while the player writes.
  void SimulateKeyboard(float height) { _keyboard = height; }

 private:
  float _keyboard = 0;
  float _shownKeyboard = 0;
  bool _isWriting = false;
};

}  // namespace device
