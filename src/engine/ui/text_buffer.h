#pragma once

#include <algorithm>
#include <limits>
#include <string>
#include <string_view>
#include <vector>

namespace ui {

/// Text that is being edited, with a caret and a selection. The selection lies between the anchor and the caret.
/// Positions count visible characters, each of which can consist of several code points. Position 0 is before the first
/// character.
class TextBuffer {
 public:
  struct Limits {
    std::size_t maxLength = std::numeric_limits<std::size_t>::max();
    bool isMultiline = false;
    bool allowsOnlyDigits = false;
  };

  explicit TextBuffer(const Limits& limits) : _limits(limits) {}

  const std::string& Text() const { return _text; }
  std::size_t Length() const { return _characterOffsets.size() - 1; }
  std::size_t Caret() const { return _caret; }
  std::size_t SelectionBegin() const { return std::min(_caret, _anchor); }
  std::size_t SelectionEnd() const { return std::max(_caret, _anchor); }
  bool HasSelection() const { return _caret != _anchor; }
  std::string SelectedText() const {
    std::size_t begin = ByteOffsetOf(SelectionBegin());
    return _text.substr(begin, ByteOffsetOf(SelectionEnd()) - begin);
  }

  std::size_t ByteOffsetOf(std::size_t position) const { return _characterOffsets[std::min(position, Length())]; }
  std::size_t PositionOf(std::size_t byteOffset) const;

  // The part of the text that an input method is still composing.
  bool IsComposing() const { return _compositionBegin != _compositionEnd; }
  std::size_t CompositionBegin() const { return _compositionBegin; }
  std::size_t CompositionEnd() const { return _compositionEnd; }
  void SetComposition(std::string_view text);  // inserts the text, or replaces the one that was composed so far
  void EndComposition() { _compositionBegin = _compositionEnd = 0; }

  /// Replaces the whole text and moves the caret to the end. Ignores the limits.
  void Set(std::string_view text);

  void MoveCaret(std::size_t position, bool extendsSelection = false);
  void SelectWord(std::size_t position);  // the word at this position

  /// Replaces the composition or the selection. Omits characters that the limits do not allow.
  void Insert(std::string_view text);

  // Delete the selection or, if there is none, the character before or after the caret.
  void DeleteBackward();
  void DeleteForward();

 private:
  std::string FilterInput(std::string_view text) const;
  void StoreText(std::string text);

  Limits _limits;
  std::string _text;
  std::vector<std::size_t> _characterOffsets{0};  // the byte at which each character begins, and the end
  std::size_t _caret = 0;
  std::size_t _anchor = 0;
  std::size_t _compositionBegin = 0;
  std::size_t _compositionEnd = 0;
};

/// Counts visible characters.
std::size_t CountCharacters(const std::string& text);

}  // namespace ui
