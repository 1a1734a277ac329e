/*
 * Edits a UTF-8 text whose caret, selection and composition are counted in visible characters
 * while storage is in bytes. ICU finds where characters begin, and that table converts between the
 * two units, so it is rebuilt whenever the text is stored. Typing, deleting and composing all end
 * in Insert, which replaces a range, applies the limits and places the caret.
 */
#include "text_buffer.h"

#include <unicode/ubrk.h>

#include <map>
#include <memory>

#include "engine/core/text.h"

namespace ui {

namespace {

/// Returns the byte offsets at which characters or words begin, followed by the length of the text.
std::vector<std::size_t> FindBoundaries(const std::string& text, UBreakIteratorType boundaryType) {
  struct Close {
    void operator()(UBreakIterator* iterator) const { ubrk_close(iterator); }
  };
  // Iterators are reused because opening one is expensive, and kept per thread because they hold
  // the text and position of the current search.
  static thread_local std::map<UBreakIteratorType, std::unique_ptr<UBreakIterator, Close>> iterators;
  std::vector<std::size_t> boundaries{0};
  UErrorCode error = U_ZERO_ERROR;
  auto& iterator = iterators[boundaryType];
  if (!iterator) {
    iterator.reset(ubrk_open(boundaryType, "", nullptr, 0, &error));
  }
  // Wrapping the UTF-8 bytes makes ICU report byte offsets, without a conversion to UTF-16.
  UText bytes = UTEXT_INITIALIZER;
  utext_openUTF8(&bytes, text.data(), static_cast<std::int64_t>(text.size()), &error);
  ubrk_setUText(iterator.get(), &bytes, &error);
  if (U_SUCCESS(error)) {
    for (std::int32_t boundary = ubrk_next(iterator.get()); boundary != UBRK_DONE;
         boundary = ubrk_next(iterator.get())) {
      boundaries.push_back(static_cast<std::size_t>(boundary));
    }
  }
  utext_close(&bytes);
  return boundaries;
}

}  // namespace

std::size_t CountCharacters(const std::string& text) { return FindBoundaries(text, UBRK_CHARACTER).size() - 1; }

std::size_t TextBuffer::PositionOf(std::size_t byteOffset) const {
  // An offset inside a character rounds up to its end: with offsets {0, 1, 4}, byte 2 gives
  // position 2.
  auto character = std::ranges::lower_bound(_characterOffsets, byteOffset);
  return std::min<std::size_t>(character - _characterOffsets.begin(), Length());
}

void TextBuffer::StoreText(std::string text) {
  _text = std::move(text);
  _characterOffsets = FindBoundaries(_text, UBRK_CHARACTER);
}

void TextBuffer::Set(std::string_view text) {
  EndComposition();
  StoreText(std::string(text));
  MoveCaret(Length());
}

void TextBuffer::MoveCaret(std::size_t position, bool extendsSelection) {
  _caret = std::min(position, Length());
  _anchor = extendsSelection ? _anchor : _caret;
}

void TextBuffer::SelectWord(std::size_t position) {
  // An empty text has the single boundary 0, so there would be no earlier boundary to step back to
  // below.
  if (Length() == 0) {
    return;
  }
  std::vector<std::size_t> boundaries = FindBoundaries(_text, UBRK_WORD);
  // In "hi you" the boundaries are 0, 2, 3 and 6, so position 4 selects from 3 to 6, and position
  // 2 selects the space.
  auto wordEnd = std::ranges::upper_bound(boundaries, ByteOffsetOf(position));
  if (wordEnd == boundaries.end()) {
    --wordEnd;  // after the last word
  }
  _anchor = PositionOf(*std::prev(wordEnd));
  _caret = PositionOf(*wordEnd);
}

void TextBuffer::SetComposition(std::string_view text) {
  // Read before Insert, which ends the composition and moves the caret.
  std::size_t from = IsComposing() ? _compositionBegin : SelectionBegin();
  Insert(text);
  _compositionBegin = std::min(from, _caret);
  _compositionEnd = _caret;
}

void TextBuffer::Insert(std::string_view text) {
  if (IsComposing()) {
    // Select the text that the input method is composing, so that it is replaced.
    _anchor = _compositionBegin;
    _caret = _compositionEnd;
    EndComposition();
  }
  std::string insertedText = FilterInput(text);
  std::size_t begin = ByteOffsetOf(SelectionBegin());
  std::size_t end = ByteOffsetOf(SelectionEnd());
  for (;;) {
    std::string newText = _text.substr(0, begin) + insertedText + _text.substr(end);
    std::size_t length = CountCharacters(newText);
    // Without the second condition, a text that Set made longer than the limit could not be
    // shortened by deleting.
    if (length <= _limits.maxLength || insertedText.empty()) {
      StoreText(std::move(newText));
      MoveCaret(PositionOf(begin + insertedText.size()));
      return;
    }
    // Truncate the text and count again, because its first and last characters may merge with the characters around
    // them.
    std::vector<std::size_t> boundaries = FindBoundaries(insertedText, UBRK_CHARACTER);
    std::size_t insertedLength = boundaries.size() - 1;
    // With a limit of 5, inserting "xyz" into "abcd" gives length 7 and surplus 2, so only "x"
    // remains for the next round.
    std::size_t surplus = std::min(length - _limits.maxLength, insertedLength);
    insertedText.resize(boundaries[insertedLength - surplus]);
  }
}

/// Removes characters that cannot be displayed or that the limits do not allow.
std::string TextBuffer::FilterInput(std::string_view text) const {
  std::string filteredText;
  while (!text.empty()) {
    std::string_view rest = text;
    char32_t character = core::TakeCharacter(rest);
    std::string_view bytes = text.substr(0, text.size() - rest.size());
    text = rest;
    bool isDigit = character >= '0' && character <= '9';
    if (_limits.allowsOnlyDigits && !isDigit) {
      continue;
    }
    bool isControlCharacter = character < ' ' || character == 0x7F;
    // A carriage return matches neither of the first two cases and is dropped, so "\r\n" leaves a
    // single line break or space.
    if (character == '\n' && _limits.isMultiline) {
      filteredText += '\n';
    } else if (character == '\n' || character == '\t') {
      filteredText += ' ';
    } else if (!isControlCharacter && character != core::ReplacementCharacter) {
      filteredText += bytes;
    }
  }
  return filteredText;
}

void TextBuffer::DeleteBackward() {
  if (!HasSelection() && _caret > 0) {
    --_anchor;  // selects the character before the caret
  }
  Insert("");
}

void TextBuffer::DeleteForward() {
  if (!HasSelection() && _caret < Length()) {
    // Moving the anchor instead of the caret keeps the selection's beginning, where Insert leaves
    // the caret, at its old place.
    ++_anchor;  // selects the character after the caret
  }
  Insert("");
}

}  // namespace ui
