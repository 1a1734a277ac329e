#include "chat_rows.h"

#include <chrono>
#include <ctime>

namespace client {

namespace {

constexpr std::int64_t SecondsPerDay = 24 * 60 * 60;

/// Converts timestamps to days in the local time zone. Caches the result for timestamps within the same hour. Caching
/// it for a whole day would be wrong when daylight saving time begins or ends.
class LocalDayCache {
 public:
  std::int64_t DayOf(std::int64_t timestamp) {
    std::int64_t seconds = timestamp / 1000;
    if (seconds < _hourBegin || seconds >= _hourEnd) {
      Update(seconds);
    }
    return _day;
  }

 private:
  void Update(std::int64_t seconds) {
    std::time_t time = seconds;
    std::tm local{};
    localtime_r(&time, &local);
    _day = (seconds + local.tm_gmtoff) / SecondsPerDay;
    _hourBegin = seconds - local.tm_min * 60 - local.tm_sec;
    _hourEnd = _hourBegin + 60 * 60;
  }

  std::int64_t _hourBegin = 0;
  std::int64_t _hourEnd = 0;
  std::int64_t _day = 0;
};

}  // namespace

std::int64_t LocalDayOf(std::int64_t timestamp) { return LocalDayCache().DayOf(timestamp); }

std::vector<ChatRow> MakeChatRows(const std::vector<data::ChatMessageSchema>& messages) {
  constexpr std::size_t TypicalMessagesPerDay = 8;
  std::size_t expectedDays = messages.size() / TypicalMessagesPerDay + 1;
  std::vector<ChatRow> rows;
  rows.reserve(messages.size() + expectedDays);
  LocalDayCache days;
  for (std::size_t i = 0; i < messages.size(); ++i) {
    const data::ChatMessageSchema& message = messages[i];
    std::int64_t day = days.DayOf(message.Timestamp);
    if (rows.empty() || rows.back().day != day) {
      rows.push_back({.day = day});
    } else if (message.FromId == messages[i - 1].FromId && message.Type == messages[i - 1].Type) {
      rows.back().isLastInGroup = false;
    }
    rows.push_back({.messageIndex = i, .timestamp = message.Timestamp, .day = day, .isLastInGroup = true});
  }
  return rows;
}

}  // namespace client
