#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <string>

#include "input.h"

namespace device {

/// The action of the return key. On-screen keyboards show it as the label of the key.
enum class ReturnKey { Default, Next, Done, Search, Send };

/// Describes the text that the player is about to enter, so that mobile devices can show a suitable keyboard.
struct TextInput {
  enum class Content { Text, Number, Password };

  Content content = Content::Text;
  ReturnKey returnKey = ReturnKey::Default;
  bool isMultiline = false;
};

/// The widths of the screen edges covered by notches, rounded corners and system bars, as fractions of the screen size.
struct Insets {
  float left = 0;
  float top = 0;
  float right = 0;
  float bottom = 0;

  bool operator==(const Insets&) const = default;
};

/// A window, or an offscreen buffer if there is no display, with its OpenGL ES context.
class Screen {
 public:
  /// Opens a window in the centre of the display or, if other clients are running, in the first free place to the
  /// right.
  static std::unique_ptr<Screen> OpenWindow(const std::string& title, int width, int height);
  static std::unique_ptr<Screen> CreateOffscreen(int width, int height);

  virtual ~Screen() = default;

  /// Shows the drawn frame. If there is a display, waits for vertical sync.
  virtual void Present() = 0;

  /// Returns how many frames ago the content of the current buffer was presented: 1 for the previous frame, 0 if the
  /// content is undefined.
  virtual int BufferAge() const { return 0; }

  // The size in pixels. It may change from frame to frame.
  virtual int Width() const = 0;
  virtual int Height() const = 0;

  virtual float Dpi() const { return 160; }

  virtual Insets SafeAreaInsets() const { return {}; }

  /// Sets the icon of the window. Each pixel has four bytes: red, green, blue and alpha, not premultiplied.
  virtual void SetIcon(std::span<const std::uint8_t> /*pixels*/, int /*width*/, int /*height*/) {}

  /// Prevents the screen from dimming and locking while there is no input, or allows it again.
  virtual void KeepAwake(bool /*isAwake*/) {}

  /// Reports all new input to `listener`. If there is none, waits for some, but no longer than `timeoutSeconds`.
  virtual void PollInput(InputListener& listener, double timeoutSeconds);

  /// Starts text input, or stops it if `textInput` is empty. Mobile devices show their keyboard during text input.
  virtual void SetTextInput(const std::optional<TextInput>& textInput) { _hasTextInput = textInput.has_value(); }

  /// Sets the position and height of the caret, in fractions of the screen size. Input methods show their suggestions
  /// next to it.
  virtual void SetCaret(float /*x*/, float /*y*/, float /*height*/) {}

  /// Discards the text that an input method has not committed yet.
  virtual void EndComposition() {}

  /// Simulates an on-screen keyboard that covers a part of the screen during text input. `height` is a fraction of the
  /// screen height.
  void SimulateKeyboard(float height) { _keyboardHeight = height; }

 private:
  float _keyboardHeight = 0;
  float _reportedKeyboardHeight = 0;
  bool _hasTextInput = false;
};

}  // namespace device
