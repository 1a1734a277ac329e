#pragma once

#include "controls.h"
#include "draft.h"
#include "engine/device/screen.h"
#include "keyboard.h"

namespace ui {

/// A line, or several, that the player writes:
///
///   <TextField id="name" fill="well" radius="28" padding="36 0" most="20" returnKey="done">
///     <Text id="placeholder" text="Your name" align="start"/>
///   </TextField>
///
/// `content` is text, number or password. With `lines` it grows to so many, and then scrolls inside. A template may
/// have a "placeholder", which is there while it is empty, and a "menu" with the buttons "cut", "copy", "paste" and
/// "selectAll", which comes when a finger has selected something.
class TextField : public Control {
 public:
  TextField();

  core::Event<std::string> TextChanged;  // by the player
  core::Event<bool> FocusChanged;
  core::Event<> Submitted;  // with the return key

  const std::string& GetText() const { return _draft.Text(); }
  void SetText(std::string_view text);  // with the caret at its end

  /// Places are counted in letters; see Draft.
  std::size_t Length() const { return _draft.Length(); }
  std::size_t CaretPosition() const { return _draft.Caret(); }
  void SetCaretPosition(std::size_t place) { MoveTo(place); }
  std::string Selected() const { return _draft.Selected(); }
  void SelectAll();

  device::ReturnKey ReturnKey() const { return _writing.returnKey; }

  /// Lets the player write here, as a tap does.
  void Select() { _keyboard->Focus(this); }

  /// Takes the keyboard of a phone from the screen. Where there is none, the player writes on.
  void Hide();

  // The clipboard.
  void Copy();
  void Cut();
  void Paste();

  void OnDisable() override;
  bool TakesText() const override { return true; }
  void OnFocus(bool isFocused) override;
  bool OnKey(device::Key key, bool isShifted) override;
  void OnText(std::string_view text) override;
  void OnComposition(std::string_view text) override;

  void OnClick(const Pointer& pointer) override;
  bool OnDragBegin(const Pointer& pointer) override;
  void OnDrag(const Pointer& pointer) override;
  void OnDragEnd(const Pointer&) override;

  float Fit(Axis axis) override;
  void OnLayout() override;
  void Draw(draw::Canvas& canvas) override;

 protected:
  void OnRead() override;

 private:
  bool IsSecret() const { return _writing.content == device::Writing::Content::Password; }

  const draw::Text& LaidOut();
  Rect View() const;  // inside the padding
  Point Start();      // of the text in the node
  Rect CaretAt(std::size_t place);
  std::size_t PlaceAt(Point inText);
  std::size_t PlaceUnder(Point onStage) { return PlaceAt(GetNode().ToStage().Inverse()(onStage) - Start()); }
  std::size_t PlaceBeside(int linesBelow, float x);
  void DrawBetween(draw::Canvas& canvas, std::size_t from, std::size_t to, const draw::Fill& fill, float height);

  /// Does something to the draft, shows it, and tells if the text is another one.
  void Edit(const std::function<void()>& edit);
  void MoveTo(std::size_t place, bool selects = false);
  void Return(bool isShifted);
  void EndComposition();
  void ScrollTo(Point scroll);
  void Reveal();
  void Blink();
  void ShowMenu(bool isShown);

  core::Inject<draw::Fonts> _fonts;
  core::Inject<Keyboard> _keyboard;
  core::InjectIfAny<device::Screen> _screen;
  OptionalChild<Node> _placeholder{"placeholder"};
  OptionalChild<Node> _menu{"menu"};
  OptionalChild<Button> _cut{"cut"};
  OptionalChild<Button> _copy{"copy"};
  OptionalChild<Button> _paste{"paste"};
  OptionalChild<Button> _selectAll{"selectAll"};

  const int _lines = Setting<int>("lines", 1);
  device::Writing _writing;
  Draft _draft;
  Margins _padding;
  draw::TextStyle _style;
  draw::Text _text;
  std::optional<float> _room;  // for which it is laid out
  Point _scroll;
  Motion _blinking;
  bool _isCaretShown = false;
  bool _isScrolled = false;  // by the present drag
};

}  // namespace ui
