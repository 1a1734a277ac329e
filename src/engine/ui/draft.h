#pragma once

#include <algorithm>
#include <limits>
#include <string>
#include <string_view>
#include <vector>

namespace ui {

/// A text that somebody is writing, with its caret. Places are counted in letters as one sees them, whatever they are
/// made of: 0 is before the first one. What is between the anchor and the caret is selected.
class Draft {
 public:
  struct Limits {
    std::size_t length = std::numeric_limits<std::size_t>::max();
    bool hasLines = false;  // else there is only one
    bool onlyDigits = false;
  };

  explicit Draft(const Limits& limits) : _limits(limits) {}

  const std::string& Text() const { return _text; }
  std::size_t Length() const { return _stops.size() - 1; }
  std::size_t Caret() const { return _caret; }
  std::size_t Begin() const { return std::min(_caret, _anchor); }
  std::size_t End() const { return std::max(_caret, _anchor); }
  bool HasSelection() const { return _caret != _anchor; }
  std::string Selected() const { return _text.substr(ByteOf(Begin()), ByteOf(End()) - ByteOf(Begin())); }

  std::size_t ByteOf(std::size_t place) const { return _stops[std::min(place, Length())]; }
  std::size_t PlaceOf(std::size_t byte) const;

  // What an input method is still writing, as a part of the text.
  bool IsComposing() const { return _composedFrom != _composedTo; }
  std::size_t ComposedFrom() const { return _composedFrom; }
  std::size_t ComposedTo() const { return _composedTo; }
  void Compose(std::string_view text);
  void EndComposing() { _composedFrom = _composedTo = 0; }

  /// As it is, whatever the limits say. The caret comes to stand at its end.
  void Set(std::string_view text);

  void MoveTo(std::size_t place, bool selects = false);
  void SelectWord(std::size_t place);

  /// Puts a text in the place of what is composed or selected, as far as the limits allow.
  void Insert(std::string_view text);

  /// Removes what is selected or else the letter before the caret, or behind it.
  void EraseBefore();
  void EraseBehind();

 private:
  std::string Allowed(std::string_view text) const;
  void Keep(std::string text);

  Limits _limits;
  std::string _text;
  std::vector<std::size_t> _stops{0};  // the byte at which each letter begins, and the end
  std::size_t _caret = 0;
  std::size_t _anchor = 0;
  std::size_t _composedFrom = 0;
  std::size_t _composedTo = 0;
};

/// How many letters one sees.
std::size_t CountLetters(const std::string& text);

}  // namespace ui
