/*
 * Keeps a numbered, bounded list of log lines behind a mutex and hands out copies, so readers hold
 * no references into it.
 */
#include "debug_log.h"

#include <algorithm>

namespace client {

void DebugLog::Append(LogLevel level, std::string_view text) {
  std::lock_guard lock(_mutex);
  _lines.push_back({++_lastNumber, level, std::string(text)});
  if (_lines.size() > MaxLines) {
    _lines.pop_front();
  }
}

std::vector<DebugLog::Line> DebugLog::GetLinesAfter(std::size_t number) const {
  std::lock_guard lock(_mutex);
  // The binary search relies on rising numbers, which Append() ensures by numbering under the
  // lock.
  auto first = std::ranges::upper_bound(_lines, number, {}, &Line::number);
  return {first, _lines.end()};
}

std::string DebugLog::ToText() const {
  std::string text;
  for (const Line& line : GetAllLines()) {
    text += std::string(NameOf(line.level)) + ": " + line.text + "\n";
  }
  return text;
}

}  // namespace client
