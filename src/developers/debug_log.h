#pragma once

#include <deque>
#include <mutex>
#include <string>

#include "client.h"
#include "engine/core/log.h"

namespace client {

/// Keeps the last lines of the log, so that they can be read in the client.
class DebugLog {
 public:
  struct Line {
    std::size_t number;  // since the start
    LogLevel level;
    std::string text;
  };

  /// Those after this number, the oldest first.
  std::vector<Line> After(std::size_t number) const;

  /// All as one text.
  std::string ToText() const;

 private:
  static constexpr std::size_t MostLines = 500;

  void Keep(LogLevel level, std::string_view text);

  mutable std::mutex _mutex;  // lines come from all threads
  std::deque<Line> _lines;
  std::size_t _count = 0;
  LogListener _listener{[this](LogLevel level, std::string_view text) { Keep(level, text); }};
};

}  // namespace client
