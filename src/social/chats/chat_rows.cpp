#include "chat_rows.h"

#include <chrono>
#include <ctime>

namespace client {

namespace {

constexpr std::int64_t SecondsPerDay = 24 * 60 * 60;

/// Converts timestamps to local days. Caches the last hour, because most messages are close together in time.
class LocalDayCache {
 public:
  std::int64_t DayOf(std::int64_t timestamp) {
    std::int64_t seconds = timestamp / 1000;
    if (seconds < _from || seconds >= _to) {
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
    _from = seconds - local.tm_min * 60 - local.tm_sec;  // an hour, because daylight saving changes a day's length
    _to = _from + 60 * 60;
  }

  std::int64_t _from = 0;
  std::int64_t _to = 0;
  std::int64_t _day = 0;
};

}  // namespace

std::int64_t LocalDayOf(std::int64_t timestamp) { return LocalDayCache().DayOf(timestamp); }

std::vector<ChatRow> MakeChatRows(const std::vector<data::ChatMessageSchema>& messages) {
  std::vector<ChatRow> rows;
  rows.reserve(messages.size() + messages.size() / 8 + 1);
  LocalDayCache days;
  for (std::size_t i = 0; i < messages.size(); ++i) {
    std::int64_t day = days.DayOf(messages[i].Timestamp);
    bool isNewDay = rows.empty() || rows.back().day != day;
    if (!isNewDay && messages[i].FromId == messages[i - 1].FromId && messages[i].Type == messages[i - 1].Type) {
      rows.back().isLastInGroup = false;
    }
    if (isNewDay) {
      rows.push_back({.day = day});
    }
    rows.push_back({.messageIndex = i, .timestamp = messages[i].Timestamp, .day = day, .isLastInGroup = true});
  }
  return rows;
}

}  // namespace client
