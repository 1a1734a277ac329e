#pragma once

#include "controls.h"
#include "engine/device/screen.h"
#include "keyboard.h"
#include "text_buffer.h"

namespace ui {

/// A text field with one or more lines:
///
///   <TextField id="name" fill="well" radius="28" padding="36 0" maxLength="20" returnKey="done">
///     <Text id="placeholder" text="Your name" align="start"/>
///   </TextField>
///
/// The attribute `content` can be text, number or password. If `lines` is set, the field grows up to this number of
/// lines, and then scrolls. A template may have a "placeholder", which is shown while the field is empty, and a "menu"
/// with the buttons "cut", "copy", "paste" and "selectAll", which is shown when the player has selected something.
class TextField : public Control {
 public:
  TextField();

  core::Event<std::string> TextChanged;  // raised when the player edits the text
  core::Event<bool> FocusChanged;
  core::Event<> Submitted;  // raised by the return key

  const std::string& GetText() const { return _buffer.Text(); }
  void SetText(std::string_view text);  // moves the caret to the end

  /// Positions count visible characters; see TextBuffer.
  std::size_t Length() const { return _buffer.Length(); }
  std::size_t CaretPosition() const { return _buffer.Caret(); }
  void SetCaretPosition(std::size_t position) { MoveCaret(position); }
  std::string SelectedText() const { return _buffer.SelectedText(); }
  void SelectAll();
  void CloseMenu() { ShowMenu(false); }

  device::ReturnKey ReturnKey() const { return _textInput.returnKey; }

  /// Focuses the field, as if it were tapped.
  void Focus() { _keyboard->Focus(this); }

  /// Hides the on-screen keyboard and removes the focus. Does nothing if no on-screen keyboard is open.
  void HideKeyboard();

  void Copy();
  void Cut();
  void Paste();

  void OnDisable() override;
  bool AcceptsText() const override { return true; }
  void OnFocus(bool isFocused) override;
  bool OnKey(device::Key key, bool isShifted) override;
  void OnText(std::string_view text) override;
  void OnComposition(std::string_view text) override;

  void OnClick(const Pointer& pointer) override;
  bool OnDragBegin(const Pointer& pointer) override;
  void OnDrag(const Pointer& pointer) override;
  void OnDragEnd(const Pointer&) override;

  float PreferredSize(Axis axis) override;
  void OnLayout() override;
  void Draw(draw::Canvas& canvas) override;

 protected:
  void ReadSettings() override;

 private:
  bool IsPassword() const { return _textInput.content == device::TextInput::Content::Password; }

  const draw::Text& GetLaidOutText();
  void InvalidateTextLayout() { _layoutWidth.reset(); }
  Rect ContentRect() const;  // inside the padding
  Point TextOrigin();        // of the text in the node
  Rect CaretRect(std::size_t position);
  std::size_t ByteInLaidOutText(std::size_t position) const;
  std::size_t PositionAt(Point textPoint);
  std::size_t PositionUnder(Point stagePoint) {
    return PositionAt(GetNode().ToStage().Inverse()(stagePoint) - TextOrigin());
  }
  std::size_t PositionInLine(int lineOffset, float x);
  void DrawRange(draw::Canvas& canvas, std::size_t from, std::size_t to, const draw::Fill& fill, float heightFraction);

  /// Calls `change`, which may change the text, the caret or the selection. Then updates the display, and raises
  /// TextChanged if the text has changed.
  void ChangeBuffer(const std::function<void()>& change);
  void ShowNewText();
  void MoveCaret(std::size_t position, bool extendsSelection = false);
  void OnReturnKey(bool isShifted);
  void EndComposition();
  void ScrollTo(Point offset);
  void ScrollToCaret();
  void ReportCaretToScreen();
  void RestartBlinking();
  void ShowMenu(bool isShown);

  core::Inject<draw::Fonts> _fonts;
  core::Inject<Keyboard> _keyboard;
  core::InjectOptional<device::Screen> _screen;
  OptionalChild<Node> _placeholder{"placeholder"};
  OptionalChild<Node> _menu{"menu"};
  OptionalChild<Button> _cutButton{"cut"};
  OptionalChild<Button> _copyButton{"copy"};
  OptionalChild<Button> _pasteButton{"paste"};
  OptionalChild<Button> _selectAllButton{"selectAll"};

  const int _maxLines = Setting<int>("lines", 1);
  device::TextInput _textInput;
  TextBuffer _buffer;
  Margins _padding;
  draw::TextStyle _style;
  draw::Text _text;
  std::optional<float> _layoutWidth;  // the width for which `_text` is laid out
  Point _scrollOffset;
  Motion _blinkMotion;
  bool _isCaretShown = false;
  bool _isDragScrolling = false;  // true if the current drag scrolls, false if it selects text
};

}  // namespace ui
