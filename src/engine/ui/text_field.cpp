#include "text_field.h"

#include "engine/core/loop.h"
#include "engine/device/system.h"
#include "engine/scene/stage.h"

namespace ui {

namespace {

constexpr std::string_view PasswordDot = "•";  // replaces each character of a password
constexpr float CaretWidth = 4;
constexpr float OutsideX = 1e6f;  // beyond the end of any line
constexpr float BlinkSeconds = 0.5f;
constexpr int MaxBlinks = 10;  // then the caret stays visible, because each blink costs frames

std::string PasswordDots(std::size_t count) {
  std::string dots;
  for (; count > 0; --count) {
    dots += PasswordDot;
  }
  return dots;
}

/// Returns how far to scroll along one axis to see everything from `begin` to `end`.
float DistanceIntoView(float begin, float end, float viewBegin, float viewEnd) {
  return std::max(end - viewEnd, 0.0f) + std::min(begin - viewBegin, 0.0f);
}

std::size_t MaxLengthOrDefault(int maxLength) {
  return maxLength > 0 ? static_cast<std::size_t>(maxLength) : TextBuffer::Limits().maxLength;
}

}  // namespace

TextField::TextField()
    : _textInput{.content = Setting<device::TextInput::Content>("content"),
                 .returnKey = Setting<device::ReturnKey>("returnKey"),
                 .isMultiline = _maxLines > 1},
      _buffer({.maxLength = MaxLengthOrDefault(Setting<int>("maxLength")),
               .isMultiline = _textInput.isMultiline,
               .allowsOnlyDigits = _textInput.content == device::TextInput::Content::Number}) {
  TextField::ReadSettings();
  ShowMenu(false);
  auto bind = [this](const OptionalChild<Button>& button, void (TextField::*action)()) {
    if (button) {
      button->Clicked.Add(this, action);
    }
  };
  bind(_cutButton, &TextField::Cut);
  bind(_copyButton, &TextField::Copy);
  bind(_pasteButton, &TextField::Paste);
  bind(_selectAllButton, &TextField::SelectAll);
  GetStage().GetPointerInput().Tapped.Add(this, [this](bool hasPressedNode) {
    if (!hasPressedNode) {
      ShowMenu(false);  // even if the field keeps the focus
    }
  });
}

void TextField::ReadSettings() {
  ReadSetting("padding", _padding);
  ReadSetting("size", _style.size, 38);
  ReadSetting("fontWeight", _style.weight, 600);
  ReadSetting("colour", _style.colour, draw::White);
  ReadSetting("align", _style.align, draw::Align::Start);
  ReadSetting("lineHeight", _style.lineHeight);
  InvalidateTextLayout();
}

const draw::Text& TextField::GetLaidOutText() {
  float availableWidth = _textInput.isMultiline ? ContentRect().width : draw::Unbounded.x;
  if (_layoutWidth != availableWidth) {
    _text.Set(*_fonts, IsPassword() ? PasswordDots(Length()) : GetText(), _style, {availableWidth, draw::Unbounded.y});
    _layoutWidth = availableWidth;
  }
  return _text;
}

Rect TextField::ContentRect() const {
  Point size = GetNode().Size();
  return {_padding.left, _padding.top, std::max(size.x - _padding.left - _padding.right, 0.0f),
          std::max(size.y - _padding.top - _padding.bottom, 0.0f)};
}

Point TextField::TextOrigin() {
  Rect contentRect = ContentRect();
  Point textSize = GetLaidOutText().Size();
  float freeWidth = std::max(contentRect.width - textSize.x, 0.0f);
  float freeHeight = std::max(contentRect.height - textSize.y, 0.0f);
  // If the field has several lines, the text layout has already aligned them.
  float alignment = _textInput.isMultiline ? 0 : static_cast<float>(_style.align) / 2;  // 0.5 for Align::Centre
  return Point{contentRect.x + freeWidth * alignment, contentRect.y + freeHeight / 2} - _scrollOffset;
}

Rect TextField::CaretRect(std::size_t position) {
  Rect caret = GetLaidOutText().CaretRect(ByteInLaidOutText(position));
  Point origin = TextOrigin();
  return {origin.x + caret.x, origin.y + caret.y, CaretWidth, caret.height};
}

/// Converts a position to a byte offset in the text as it is laid out. Passwords are laid out as dots.
std::size_t TextField::ByteInLaidOutText(std::size_t position) const {
  return IsPassword() ? position * PasswordDot.size() : _buffer.ByteOffsetOf(position);
}

std::size_t TextField::PositionAt(Point textPoint) {
  const draw::Text& text = GetLaidOutText();
  std::size_t byte = text.ByteAt(textPoint);
  std::size_t position = IsPassword() ? byte / PasswordDot.size() : _buffer.PositionOf(byte);
  if (position == 0 || text.LineCount() <= 1) {
    return position;
  }
  // The end of a wrapped line is also the start of the next line, where the caret would appear. Move it back by one
  // character, so that it stays in the line that was tapped.
  float caretTop = text.CaretRect(ByteInLaidOutText(position)).y;
  bool isCaretBelowTappedLine = caretTop > std::max(textPoint.y, 0.0f);
  return isCaretBelowTappedLine ? position - 1 : position;
}

/// Returns the position at `x`, `lineOffset` lines below the caret. If there is no such line, returns the start or the
/// end of the text.
std::size_t TextField::PositionInLine(int lineOffset, float x) {
  Rect caret = GetLaidOutText().CaretRect(ByteInLaidOutText(_buffer.Caret()));
  float y = caret.y + caret.height * (static_cast<float>(lineOffset) + 0.5f);
  if (y < 0) {
    return 0;
  }
  if (y > GetLaidOutText().Size().y) {
    return Length();
  }
  return PositionAt({x, y});
}

float TextField::PreferredSize(Axis axis) {
  Point textSize = GetLaidOutText().Size();
  if (axis == Width) {
    return _padding.left + textSize.x + CaretWidth + _padding.right;
  }
  int lineCount = GetLaidOutText().LineCount();
  float lineHeight = textSize.y / static_cast<float>(lineCount);
  return _padding.top + lineHeight * static_cast<float>(std::min(lineCount, _maxLines)) + _padding.bottom;
}

void TextField::OnLayout() { ScrollToCaret(); }

/// Scrolls to this offset, or as close to it as the text allows.
void TextField::ScrollTo(Point offset) {
  Rect contentRect = ContentRect();
  Point scrollableSize = GetLaidOutText().Size();
  if (_textInput.isMultiline) {
    scrollableSize.x = contentRect.width;
  } else {
    float endX = GetLaidOutText().CaretRect(ByteInLaidOutText(Length())).x;  // may be after trailing spaces
    scrollableSize.x = std::max(scrollableSize.x, endX) + CaretWidth;
  }
  _scrollOffset = {std::clamp(offset.x, 0.0f, std::max(scrollableSize.x - contentRect.width, 0.0f)),
                   std::clamp(offset.y, 0.0f, std::max(scrollableSize.y - contentRect.height, 0.0f))};
  GetNode().RequestRedraw();
}

/// Scrolls the caret into view, or to the start if the field does not have the focus.
void TextField::ScrollToCaret() {
  if (!IsFocused()) {
    ScrollTo({});
    return;
  }
  Rect contentRect = ContentRect();
  Rect caret = CaretRect(_buffer.Caret());
  Point distance{DistanceIntoView(caret.x, caret.Right(), contentRect.x, contentRect.Right()),
                 DistanceIntoView(caret.y, caret.Bottom(), contentRect.y, contentRect.Bottom())};
  ScrollTo(_scrollOffset + distance);
  if (_screen) {
    ReportCaretToScreen();
  }
}

/// Lets the input method show its suggestions next to the caret. The stage is as high as the screen, and in the middle
/// of a wide one.
void TextField::ReportCaretToScreen() {
  Rect caret = CaretRect(_buffer.Caret());
  Point corner = GetNode().ToStage()({caret.x, caret.y});
  Point stageSize = GetStage().Root().Size();
  float screenWidth = stageSize.y * static_cast<float>(_screen->Width()) / static_cast<float>(_screen->Height());
  float stageLeft = (screenWidth - stageSize.x) / 2;
  _screen->SetCaret((stageLeft + corner.x) / screenWidth, corner.y / stageSize.y, caret.height / stageSize.y);
}

void TextField::Draw(draw::Canvas& canvas) {
  constexpr float SelectionHeightFraction = 1;
  constexpr float UnderlineHeightFraction = 0.06f;
  Control::Draw(canvas);
  Rect contentRect = ContentRect();
  canvas.PushClip({contentRect.x - CaretWidth, contentRect.y, contentRect.width + 2 * CaretWidth, contentRect.height});
  if (IsFocused()) {
    DrawRange(canvas, _buffer.SelectionBegin(), _buffer.SelectionEnd(), _style.colour.Faded(0.25f),
              SelectionHeightFraction);
    DrawRange(canvas, _buffer.CompositionBegin(), _buffer.CompositionEnd(), _style.colour.Faded(0.6f),
              UnderlineHeightFraction);
  }
  canvas.DrawText(GetLaidOutText(), TextOrigin());
  if (IsFocused() && _isCaretShown) {
    canvas.DrawBox(CaretRect(_buffer.Caret()), {.fill = _style.colour, .radius = CaretWidth / 2});
  }
  canvas.Pop();
}

/// Fills the lower part of each line between two positions, to show a selection or an underline. `heightFraction` is
/// the filled part of the line's height.
void TextField::DrawRange(draw::Canvas& canvas, std::size_t from, std::size_t to, const draw::Fill& fill,
                          float heightFraction) {
  constexpr float RoundingError = 1;
  if (from == to) {
    return;
  }
  Rect first = CaretRect(from);
  Rect last = CaretRect(to);
  Rect contentRect = ContentRect();
  float offset = first.height * (1 - heightFraction);
  float height = first.height * heightFraction;
  for (float top = first.y; top < last.Bottom() - RoundingError; top += first.height) {
    bool isFirstLine = top == first.y;
    bool isLastLine = top > last.y - RoundingError;
    float left = isFirstLine ? first.x : contentRect.x;
    float right = isLastLine ? last.x : contentRect.Right();
    canvas.DrawBox({left, top + offset, right - left, height}, {.fill = fill});
  }
}

void TextField::ChangeBuffer(const std::function<void()>& change) {
  std::string previousText = GetText();
  change();
  ShowMenu(false);
  bool hasChanged = previousText != GetText();
  if (hasChanged) {
    ShowNewText();
  }
  RestartBlinking();
  ScrollToCaret();
  if (hasChanged) {
    TextChanged.Raise(GetText());
  }
}

void TextField::SetText(std::string_view text) {
  if (GetText() == text) {
    return;
  }
  EndComposition();
  _buffer.Set(text);
  ShowNewText();
  ShowMenu(false);
  ScrollToCaret();
}

/// Updates the layout and the placeholder after the text has changed.
void TextField::ShowNewText() {
  InvalidateTextLayout();
  GetNode().RequestLayout();
  if (_placeholder) {
    _placeholder->SetActive(GetText().empty());
  }
}

void TextField::MoveCaret(std::size_t position, bool extendsSelection) {
  EndComposition();
  ChangeBuffer([&] { _buffer.MoveCaret(position, extendsSelection); });
}

void TextField::SelectAll() {
  MoveCaret(0);
  MoveCaret(Length(), true);
  ShowMenu(true);
}

void TextField::EndComposition() {
  if (_buffer.IsComposing()) {
    _buffer.EndComposition();
    if (_screen) {
      _screen->EndComposition();
    }
  }
}

void TextField::OnText(std::string_view text) {
  ChangeBuffer([&] { _buffer.Insert(text); });
}

/// Ignores an empty text if there is no composition, because it would delete the selection.
void TextField::OnComposition(std::string_view text) {
  if (_buffer.IsComposing() || !text.empty()) {
    ChangeBuffer([&] { _buffer.SetComposition(text); });
  }
}

void TextField::Copy() {
  if (!IsPassword() && _buffer.HasSelection()) {
    device::SetClipboard(SelectedText());
  }
  ShowMenu(false);
}

void TextField::Cut() {
  if (!IsPassword() && _buffer.HasSelection()) {
    Copy();
    OnText("");  // deletes the selection
  }
}

void TextField::Paste() {
  std::string text = device::GetClipboard();  // empty if it contains a picture
  if (!text.empty()) {                        // or the selection would be deleted
    OnText(text);
  }
}

void TextField::HideKeyboard() {
  if (IsFocused() && _keyboard->Height() > 0) {
    _keyboard->Hide();
  }
}

/// If the field is hidden, it loses the focus without raising FocusChanged.
void TextField::OnDisable() {
  if (IsFocused()) {
    Control::OnFocus(false);  // first, so that TextField::OnFocus finds nothing changed
    _keyboard->Hide();
  }
}

void TextField::OnFocus(bool isFocused) {
  if (!isFocused) {
    EndComposition();
    ShowMenu(false);
  }
  bool hasChanged = isFocused != IsFocused();
  Control::OnFocus(isFocused);
  if (_screen) {
    _screen->SetTextInput(isFocused ? std::optional(_textInput) : std::nullopt);
  }
  RestartBlinking();
  ScrollToCaret();
  if (hasChanged) {
    FocusChanged.Raise(isFocused);
  }
}

bool TextField::OnKey(device::Key key, bool isShifted) {
  std::size_t caret = _buffer.Caret();
  float caretX = CaretRect(caret).x - TextOrigin().x;
  bool endsSelection = _buffer.HasSelection() && !isShifted;
  switch (key) {
    case device::Key::Left: {
      std::size_t previousPosition = caret > 0 ? caret - 1 : 0;
      MoveCaret(endsSelection ? _buffer.SelectionBegin() : previousPosition, isShifted);
      break;
    }
    case device::Key::Right:
      MoveCaret(endsSelection ? _buffer.SelectionEnd() : caret + 1, isShifted);
      break;
    case device::Key::Up:
      MoveCaret(PositionInLine(-1, caretX), isShifted);
      break;
    case device::Key::Down:
      MoveCaret(PositionInLine(1, caretX), isShifted);
      break;
    case device::Key::Home:
      MoveCaret(PositionInLine(0, -OutsideX), isShifted);
      break;
    case device::Key::End:
      MoveCaret(PositionInLine(0, OutsideX), isShifted);
      break;
    case device::Key::Backspace:
      ChangeBuffer([this] { _buffer.DeleteBackward(); });
      break;
    case device::Key::Delete:
      ChangeBuffer([this] { _buffer.DeleteForward(); });
      break;
    case device::Key::SelectAll:
      SelectAll();
      ShowMenu(false);  // players with a keyboard don't need it
      break;
    case device::Key::Copy:
      Copy();
      break;
    case device::Key::Cut:
      Cut();
      break;
    case device::Key::Paste:
      Paste();
      break;
    case device::Key::Enter:
      OnReturnKey(isShifted);
      break;
    default:
      return false;
  }
  return true;
}

void TextField::OnReturnKey(bool isShifted) {
  if (_textInput.isMultiline && (isShifted || _textInput.returnKey == device::ReturnKey::Default)) {
    OnText("\n");
    return;
  }
  Submitted.Raise();
  bool hasLostFocus = !IsFocused();                                   // because of a handler
  bool keepsFocus = _textInput.returnKey == device::ReturnKey::Send;  // for the next message
  if (hasLostFocus || keepsFocus) {
    return;
  }
  if (_textInput.returnKey == device::ReturnKey::Next) {
    _keyboard->FocusNext<TextField>();
  } else {
    HideKeyboard();
  }
}

void TextField::RestartBlinking() {
  _blinkMotion.Kill();
  _isCaretShown = true;
  if (!IsFocused()) {
    return;
  }
  _blinkMotion = Play();
  _blinkMotion.InRealTime().Repeat().Wait(BlinkSeconds).Then([this, remainingToggles = 2 * MaxBlinks]() mutable {
    _isCaretShown = !_isCaretShown;
    GetNode().RequestRedraw();
    --remainingToggles;
    bool keepsBlinking = remainingToggles > 0;
    _blinkMotion.Repeat(keepsBlinking);
  });
}

/// A double tap selects a word. A tap on the caret shows the menu, for example to paste something.
void TextField::OnClick(const Pointer& pointer) {
  if (!IsInteractable()) {
    return;
  }
  std::size_t position = PositionUnder(pointer.position);
  bool isAtCaret = IsFocused() && !_buffer.HasSelection() && position == _buffer.Caret();
  if (pointer.isDoubleClick) {
    EndComposition();
    ChangeBuffer([&] { _buffer.SelectWord(position); });
  } else {
    MoveCaret(position);
  }
  Focus();
  ShowMenu(pointer.isDoubleClick || isAtCaret);
}

/// Horizontal drags select text, and vertical drags scroll it. If all of the text is visible, a surrounding scroll view
/// handles vertical drags.
bool TextField::OnDragBegin(const Pointer& pointer) {
  if (!IsFocused()) {
    return false;
  }
  Point offset = pointer.position - pointer.pressPosition;
  _isDragScrolling = std::abs(offset.y) > std::abs(offset.x);
  if (_isDragScrolling) {
    bool canScroll = GetLaidOutText().Size().y > ContentRect().height;
    return canScroll;
  }
  MoveCaret(PositionUnder(pointer.pressPosition));
  return true;
}

void TextField::OnDrag(const Pointer& pointer) {
  if (_isDragScrolling) {
    ScrollTo(_scrollOffset - Point{0, pointer.movement.y});
  } else {
    MoveCaret(PositionUnder(pointer.position), true);
  }
}

void TextField::OnDragEnd(const Pointer&) { ShowMenu(!_isDragScrolling && _buffer.HasSelection()); }

void TextField::ShowMenu(bool isShown) {
  if (!_menu) {
    return;
  }
  auto showButton = [](const OptionalChild<Button>& button, bool isVisible) {
    if (button) {
      button->SetActive(isVisible);
    }
  };
  if (isShown) {
    showButton(_cutButton, _buffer.HasSelection() && !IsPassword());
    showButton(_copyButton, _buffer.HasSelection() && !IsPassword());
    showButton(_pasteButton, !device::GetClipboard().empty());
    showButton(_selectAllButton, _buffer.SelectionEnd() - _buffer.SelectionBegin() < Length());
  }
  _menu->SetActive(isShown);
  _menu->SetInFront(isShown);
}

}  // namespace ui
