/*
 * Edits a UTF-8 text whose places count visible letters, not bytes. Each change of the text goes
 * through Keep, which finds the letter boundaries again with ICU; ByteOf and PlaceOf convert
 * between the two units. Compose and both erase methods work by way of Insert, which replaces the
 * composed or selected range, filters the new text and shortens it to the limit. Only Set bypasses
 * the limits.
 */
#include "draft.h"

#include <unicode/ubrk.h>

#include <memory>

#include "engine/core/text.h"

namespace ui {

namespace {

/// Where the parts of a text begin, and its end.
std::vector<std::size_t> FindStops(const std::string& text, UBreakIteratorType parts) {
  struct Close {
    void operator()(UBreakIterator* iterator) const { ubrk_close(iterator); }
  };
  // An iterator holds a text and a position, so each thread has its own for each kind. The array
  // has room for the kinds numbered below UBRK_SENTENCE: character, word and line.
  static thread_local std::unique_ptr<UBreakIterator, Close> iterators[UBRK_SENTENCE];
  // ubrk_next doesn't report the start, so 0 is put in first. A two-byte letter followed by "a"
  // gives 0, 2, 3; an empty text gives just 0.
  std::vector<std::size_t> stops{0};
  UErrorCode error = U_ZERO_ERROR;
  auto& iterator = iterators[parts];
  if (!iterator) {
    iterator.reset(ubrk_open(parts, "", nullptr, 0, &error));
  }
  UText bytes = UTEXT_INITIALIZER;
  utext_openUTF8(&bytes, text.data(), static_cast<std::int64_t>(text.size()), &error);
  ubrk_setUText(iterator.get(), &bytes, &error);
  if (U_SUCCESS(error)) {
    for (std::int32_t at = ubrk_next(iterator.get()); at != UBRK_DONE; at = ubrk_next(iterator.get())) {
      stops.push_back(static_cast<std::size_t>(at));
    }
  }
  utext_close(&bytes);
  return stops;
}

}  // namespace

std::size_t CountLetters(const std::string& text) { return FindStops(text, UBRK_CHARACTER).size() - 1; }

std::size_t Draft::PlaceOf(std::size_t byte) const {
  // A byte inside a letter counts as the place behind it: with stops 0, 2, 3, byte 1 gives place
  // 1. Bytes past the end give Length().
  return std::min<std::size_t>(std::ranges::lower_bound(_stops, byte) - _stops.begin(), Length());
}

void Draft::Keep(std::string text) {
  _text = std::move(text);
  _stops = FindStops(_text, UBRK_CHARACTER);
}

void Draft::Set(std::string_view text) {
  EndComposing();
  Keep(std::string(text));
  MoveTo(Length());
}

void Draft::MoveTo(std::size_t place, bool selects) {
  _caret = std::min(place, Length());
  _anchor = selects ? _anchor : _caret;
}

void Draft::SelectWord(std::size_t place) {
  std::vector<std::size_t> words = FindStops(_text, UBRK_WORD);
  // Finds the first boundary behind the place. In "ab cd" the boundaries are 0, 2, 3, 5, so place
  // 1 selects 0 to 2, and place 2 selects the space.
  auto end = std::ranges::upper_bound(words, ByteOf(place));
  if (end == words.end()) {
    --end;  // behind the last word
  }
  // In an empty text the only boundary is 0, which has none before it.
  _anchor = end == words.begin() ? 0 : PlaceOf(*std::prev(end));
  _caret = PlaceOf(*end);
}

void Draft::Compose(std::string_view text) {
  // Read before Insert, which ends the composition. If the new text is empty, both ends meet and
  // IsComposing becomes false.
  std::size_t from = IsComposing() ? _composedFrom : Begin();
  Insert(text);
  _composedFrom = std::min(from, _caret);
  _composedTo = _caret;
}

void Draft::Insert(std::string_view text) {
  if (IsComposing()) {
    // Makes the composed part the selection, so that it is replaced like one.
    _anchor = _composedFrom;
    _caret = _composedTo;
    EndComposing();
  }
  std::string added = Allowed(text);
  std::size_t begin = ByteOf(Begin());
  std::size_t end = ByteOf(End());
  // Counts the whole text again after each cut, because letters can merge with their neighbours.
  // With "abcd" and a limit of 5, "xyz" makes 7 letters, loses 2 and fits as "x". An empty
  // addition is accepted at any length, so a text that Set made too long can still be erased.
  for (;;) {
    std::string whole = _text.substr(0, begin) + added + _text.substr(end);
    std::size_t length = CountLetters(whole);
    if (length <= _limits.length || added.empty()) {
      Keep(std::move(whole));
      MoveTo(PlaceOf(begin + added.size()));
      return;
    }
    std::vector<std::size_t> letters = FindStops(added, UBRK_CHARACTER);
    std::size_t surplus = std::min(length - _limits.length, letters.size() - 1);
    added.resize(letters[letters.size() - 1 - surplus]);
  }
}

/// Without what can't be shown, and what the limits exclude.
std::string Draft::Allowed(std::string_view text) const {
  std::string allowed;
  while (!text.empty()) {
    std::string_view rest = text;
    char32_t character = core::TakeCharacter(rest);
    std::string_view bytes = text.substr(0, text.size() - rest.size());
    text = rest;
    bool isDigit = character >= '0' && character <= '9';
    if (character == '\n' || character == '\t') {
      // A line break becomes a space if there is only one line, and a tab always does. With
      // onlyDigits both are dropped, because isDigit describes the original character.
      bytes = character == '\n' && _limits.hasLines ? "\n" : " ";
    } else if (character < ' ' || character == 0x7F || character == core::BrokenCharacter) {
      continue;
    }
    if (isDigit || !_limits.onlyDigits) {
      allowed += bytes;
    }
  }
  return allowed;
}

void Draft::EraseBefore() {
  if (!HasSelection() && _caret > 0) {
    // Selects one letter for Insert to remove. During a composition, Insert removes the composed
    // part instead.
    --_anchor;
  }
  Insert("");
}

void Draft::EraseBehind() {
  if (!HasSelection() && _caret < Length()) {
    ++_anchor;
  }
  Insert("");
}

}  // namespace ui
