#include "text_field.h"

#include "engine/core/loop.h"
#include "engine/device/system.h"
#include "engine/scene/stage.h"

namespace ui {

namespace {

constexpr std::string_view Dot = "•";  // for a letter that nobody may read
constexpr float CaretWidth = 4;
constexpr float Far = 1e6f;
constexpr float BlinkSeconds = 0.5f;
constexpr int Blinks = 10;  // then the caret stays, as each one costs frames

std::string Dots(std::size_t count) {
  std::string dots;
  for (; count > 0; --count) {
    dots += Dot;
  }
  return dots;
}

std::size_t LengthFrom(int most) { return most > 0 ? static_cast<std::size_t>(most) : Draft::Limits().length; }

}  // namespace

TextField::TextField()
    : _writing{.content = Setting<device::Writing::Content>("content"),
               .returnKey = Setting<device::ReturnKey>("returnKey"),
               .hasLines = _lines > 1},
      _draft({.length = LengthFrom(Setting<int>("most")),
              .hasLines = _writing.hasLines,
              .onlyDigits = _writing.content == device::Writing::Content::Number}) {
  TextField::OnRead();
  ShowMenu(false);
  auto bind = [this](const OptionalChild<Button>& button, void (TextField::*action)()) {
    if (button) {
      button->Clicked.Add(this, action);
    }
  };
  bind(_cut, &TextField::Cut);
  bind(_copy, &TextField::Copy);
  bind(_paste, &TextField::Paste);
  bind(_selectAll, &TextField::SelectAll);
  GetStage().GetPointers().Tapped.Add(this, [this](bool hasHit) {
    if (!hasHit) {
      ShowMenu(false);  // also where one writes on
    }
  });
}

void TextField::OnRead() {
  ReadSetting("padding", _padding);
  ReadSetting("size", _style.size, 38);
  ReadSetting("fontWeight", _style.weight, 600);
  ReadSetting("colour", _style.colour, draw::White);
  ReadSetting("align", _style.align, draw::Align::Start);
  ReadSetting("lineHeight", _style.lineHeight);
  _room.reset();
}

// How it lies.

const draw::Text& TextField::LaidOut() {
  float room = _writing.hasLines ? View().width : draw::Endless.x;
  if (_room != room) {
    _text.Set(*_fonts, IsSecret() ? Dots(Length()) : GetText(), _style, {room, draw::Endless.y});
    _room = room;
  }
  return _text;
}

Rect TextField::View() const {
  Point size = GetNode().Size();
  return {_padding.left, _padding.top, std::max(size.x - _padding.left - _padding.right, 0.0f),
          std::max(size.y - _padding.top - _padding.bottom, 0.0f)};
}

Point TextField::Start() {
  Rect view = View();
  Point free = Point{view.width, view.height} - LaidOut().Size();
  float share = _writing.hasLines ? 0 : static_cast<float>(_style.align) / 2;
  return Point{view.x + std::max(free.x, 0.0f) * share, view.y + std::max(free.y, 0.0f) / 2} - _scroll;
}

Rect TextField::CaretAt(std::size_t place) {
  Rect caret = LaidOut().Caret(IsSecret() ? place * Dot.size() : _draft.ByteOf(place));
  Point start = Start();
  return {start.x + caret.x, start.y + caret.y, CaretWidth, caret.height};
}

std::size_t TextField::PlaceAt(Point inText) {
  std::size_t byte = LaidOut().ByteAt(inText);
  std::size_t place = IsSecret() ? byte / Dot.size() : _draft.PlaceOf(byte);
  bool isInNextLine = LaidOut().LineCount() > 1 && LaidOut().Caret(_draft.ByteOf(place)).y > std::max(inText.y, 0.0f);
  return place - (isInNextLine && place > 0 ? 1 : 0);
}

/// Above the first line is the beginning, and below the last one the end.
std::size_t TextField::PlaceBeside(int linesBelow, float x) {
  Rect caret = LaidOut().Caret(_draft.ByteOf(_draft.Caret()));
  float y = caret.y + caret.height * (static_cast<float>(linesBelow) + 0.5f);
  if (y < 0) {
    return 0;
  }
  return y > LaidOut().Size().y ? Length() : PlaceAt({x, y});
}

float TextField::Fit(Axis axis) {
  Point size = LaidOut().Size();
  if (axis == Width) {
    return _padding.left + size.x + CaretWidth + _padding.right;
  }
  float line = size.y / static_cast<float>(LaidOut().LineCount());
  return _padding.top + line * static_cast<float>(std::min(LaidOut().LineCount(), _lines)) + _padding.bottom;
}

void TextField::OnLayout() { Reveal(); }

void TextField::ScrollTo(Point scroll) {
  Rect view = View();
  Rect end = LaidOut().Caret(IsSecret() ? GetText().size() * Dot.size() : GetText().size());  // maybe behind spaces
  float width = _writing.hasLines ? view.width : std::max(LaidOut().Size().x, end.x) + CaretWidth;
  _scroll = {std::clamp(scroll.x, 0.0f, std::max(width - view.width, 0.0f)),
             std::clamp(scroll.y, 0.0f, std::max(LaidOut().Size().y - view.height, 0.0f))};
  GetNode().MarkPicture();
}

/// Scrolls so far that the caret can be seen, or the beginning while nobody writes.
void TextField::Reveal() {
  if (!IsFocused()) {
    ScrollTo({});
    return;
  }
  Rect view = View();
  Rect caret = CaretAt(_draft.Caret());
  ScrollTo(_scroll + Point{std::max(caret.Right() - view.Right(), 0.0f) + std::min(caret.x - view.x, 0.0f),
                           std::max(caret.Bottom() - view.Bottom(), 0.0f) + std::min(caret.y - view.y, 0.0f)});
  if (_screen) {
    caret = CaretAt(_draft.Caret());
    Point corner = GetNode().ToStage()({caret.x, caret.y});
    Point stage = GetStage().Root().Size();
    _screen->SetCaret(corner.x / stage.x, corner.y / stage.y, caret.height / stage.y);
  }
}

void TextField::Draw(draw::Canvas& canvas) {
  Control::Draw(canvas);
  Rect view = View();
  canvas.PushClip({view.x - CaretWidth, view.y, view.width + 2 * CaretWidth, view.height});
  if (IsFocused()) {
    DrawBetween(canvas, _draft.Begin(), _draft.End(), _style.colour.Faded(0.25f), 1);
    DrawBetween(canvas, _draft.ComposedFrom(), _draft.ComposedTo(), _style.colour.Faded(0.6f), 0.06f);
  }
  canvas.DrawText(LaidOut(), Start());
  if (IsFocused() && _isCaretShown) {
    canvas.DrawBox(CaretAt(_draft.Caret()), {.fill = _style.colour, .radius = CaretWidth / 2});
  }
  canvas.Pop();
}

/// Fills the lower part of the lines between two places: the rest of the first, those between, the beginning of the
/// last.
void TextField::DrawBetween(draw::Canvas& canvas, std::size_t from, std::size_t to, const draw::Fill& fill,
                            float height) {
  if (from == to) {
    return;
  }
  Rect first = CaretAt(from);
  Rect last = CaretAt(to);
  Rect view = View();
  for (float top = first.y; top < last.Bottom() - 1; top += first.height) {
    float left = top == first.y ? first.x : view.x;
    float right = top + 1 > last.y ? last.x : view.Right();
    canvas.DrawBox({left, top + first.height * (1 - height), right - left, first.height * height}, {.fill = fill});
  }
}

// What changes it.

void TextField::Edit(const std::function<void()>& edit) {
  std::string before = GetText();
  edit();
  ShowMenu(false);
  bool hasChanged = before != GetText();
  if (hasChanged) {
    _room.reset();
    GetNode().MarkLayout();
    if (_placeholder) {
      _placeholder->SetActive(GetText().empty());
    }
  }
  Blink();
  Reveal();
  if (hasChanged) {
    TextChanged.Raise(GetText());
  }
}

void TextField::SetText(std::string_view text) {
  if (GetText() == text) {
    return;
  }
  EndComposition();
  _draft.Set(text);
  _room.reset();
  GetNode().MarkLayout();
  if (_placeholder) {
    _placeholder->SetActive(text.empty());
  }
  ShowMenu(false);
  Reveal();
}

void TextField::MoveTo(std::size_t place, bool selects) {
  EndComposition();
  Edit([&] { _draft.MoveTo(place, selects); });
}

void TextField::SelectAll() {
  MoveTo(0);
  MoveTo(Length(), true);
  ShowMenu(true);
}

void TextField::EndComposition() {
  if (_draft.IsComposing()) {
    _draft.EndComposing();
    if (_screen) {
      _screen->EndComposition();
    }
  }
}

void TextField::OnText(std::string_view text) {
  Edit([&] { _draft.Insert(text); });
}

void TextField::OnComposition(std::string_view text) {
  if (_draft.IsComposing() || !text.empty()) {
    Edit([&] { _draft.Compose(text); });
  }
}

void TextField::Copy() {
  if (!IsSecret() && _draft.HasSelection()) {
    device::SetClipboard(Selected());
  }
  ShowMenu(false);
}

void TextField::Cut() {
  if (!IsSecret() && _draft.HasSelection()) {
    Copy();
    OnText("");
  }
}

void TextField::Paste() { OnText(device::GetClipboard()); }

// The keyboard.

void TextField::Hide() {
  if (IsFocused() && _keyboard->Height() > 0) {
    _keyboard->Hide();
  }
}

/// What is no longer there can't be written in. That is nothing to tell.
void TextField::OnDisable() {
  if (IsFocused()) {
    Control::OnFocus(false);
    _keyboard->Hide();
  }
}

void TextField::OnFocus(bool isFocused) {
  if (!isFocused) {
    EndComposition();
    ShowMenu(false);
  }
  bool isNews = isFocused != IsFocused();
  Control::OnFocus(isFocused);
  if (_screen) {
    _screen->SetWriting(isFocused ? std::optional(_writing) : std::nullopt);
  }
  Blink();
  Reveal();
  if (isNews) {
    FocusChanged.Raise(isFocused);
  }
}

bool TextField::OnKey(device::Key key, bool isShifted) {
  std::size_t caret = _draft.Caret();
  float caretX = CaretAt(caret).x - Start().x;
  bool leavesSelection = _draft.HasSelection() && !isShifted;
  switch (key) {
    case device::Key::Left:
      MoveTo(leavesSelection ? _draft.Begin() : caret - std::min<std::size_t>(caret, 1), isShifted);
      break;
    case device::Key::Right:
      MoveTo(leavesSelection ? _draft.End() : caret + 1, isShifted);
      break;
    case device::Key::Up:
      MoveTo(PlaceBeside(-1, caretX), isShifted);
      break;
    case device::Key::Down:
      MoveTo(PlaceBeside(1, caretX), isShifted);
      break;
    case device::Key::Home:
      MoveTo(PlaceBeside(0, -Far), isShifted);
      break;
    case device::Key::End:
      MoveTo(PlaceBeside(0, Far), isShifted);
      break;
    case device::Key::Backspace:
      Edit([this] { _draft.EraseBefore(); });
      break;
    case device::Key::Delete:
      Edit([this] { _draft.EraseBehind(); });
      break;
    case device::Key::SelectAll:
      SelectAll();
      ShowMenu(false);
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
      Return(isShifted);
      break;
    default:
      return false;
  }
  return true;
}

void TextField::Return(bool isShifted) {
  if (_writing.hasLines && (isShifted || _writing.returnKey == device::ReturnKey::Default)) {
    OnText("\n");
    return;
  }
  Submitted.Raise();
  if (!IsFocused() || _writing.returnKey == device::ReturnKey::Send) {
    return;
  }
  if (_writing.returnKey == device::ReturnKey::Next) {
    _keyboard->FocusNext<TextField>();
  } else {
    Hide();
  }
}

void TextField::Blink() {
  _blinking.Kill();
  _isCaretShown = true;
  if (IsFocused()) {
    _blinking = Play();
    _blinking.InRealTime().Repeat().Wait(BlinkSeconds).Then([this, left = 2 * Blinks]() mutable {
      _isCaretShown = !_isCaretShown;
      GetNode().MarkPicture();
      _blinking.Repeat(--left > 0);
    });
  }
}

// Fingers.

/// A second tap selects a word, or offers to paste something where the caret stands already.
void TextField::OnClick(const Pointer& pointer) {
  if (!IsInteractable()) {
    return;
  }
  std::size_t place = PlaceUnder(pointer.position);
  bool isAtCaret = IsFocused() && !_draft.HasSelection() && place == _draft.Caret();
  EndComposition();
  Edit([&] { pointer.isAgain ? _draft.SelectWord(place) : _draft.MoveTo(place); });
  Select();
  ShowMenu(pointer.isAgain || isAtCaret);
}

/// Along the line it selects. Across, it scrolls or leaves the drag to the page.
bool TextField::OnDragBegin(const Pointer& pointer) {
  Point way = pointer.position - pointer.pressedAt;
  _isScrolled = std::abs(way.y) > std::abs(way.x);
  if (!IsFocused() || (_isScrolled && LaidOut().Size().y <= View().height)) {
    return false;
  }
  if (!_isScrolled) {
    MoveTo(PlaceUnder(pointer.pressedAt));
  }
  return true;
}

void TextField::OnDrag(const Pointer& pointer) {
  if (_isScrolled) {
    ScrollTo(_scroll - Point{0, pointer.movement.y});
  } else {
    MoveTo(PlaceUnder(pointer.position), true);
  }
}

void TextField::OnDragEnd(const Pointer&) { ShowMenu(!_isScrolled && _draft.HasSelection()); }

void TextField::ShowMenu(bool isShown) {
  if (!_menu) {
    return;
  }
  auto offer = [](const OptionalChild<Button>& button, bool isOffered) {
    if (button) {
      button->SetActive(isOffered);
    }
  };
  if (isShown) {
    offer(_cut, _draft.HasSelection() && !IsSecret());
    offer(_copy, _draft.HasSelection() && !IsSecret());
    offer(_paste, !device::GetClipboard().empty());
    offer(_selectAll, _draft.End() - _draft.Begin() < Length());
  }
  _menu->SetActive(isShown);
  _menu->SetInFront(isShown);
}

}  // namespace ui
