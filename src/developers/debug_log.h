#pragma once

#include <deque>
#include <mutex>
#include <string>

#include "client.h"
#include "engine/core/log.h"

namespace client {

/// Stores the most recent lines of the log, so that they can be read in the client.
class DebugLog {
 public:
  struct Line {
    std::size_t number;  // 1 for the first line since the start
    LogLevel level;
    std::string text;
  };

  /// Returns the lines whose number is higher than `number`, oldest first.
  std::vector<Line> GetLinesAfter(std::size_t number) const;
  std::vector<Line> GetAllLines() const { return GetLinesAfter(0); }

  std::string ToText() const;

 private:
  static constexpr std::size_t MaxLines = 500;

  void Append(LogLevel level, std::string_view text);

  mutable std::mutex _mutex;  // lines come from all threads
  std::deque<Line> _lines;
  std::size_t _lastNumber = 0;
  LogListener _listener{[this](LogLevel level, std::string_view text) { Append(level, text); }};
};

}  // namespace client
