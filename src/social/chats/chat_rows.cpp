#include "chat_rows.h"

#include <chrono>
#include <ctime>

namespace client {

namespace {

constexpr std::int64_t SecondsPerDay = 24 * 60 * 60;

/// Tells the days of many times, most of which are on the same one.
class LocalDays {
 public:
  std::int64_t DayOf(std::int64_t timestamp) {
    std::int64_t second = timestamp / 1000;
    if (second < _from || second >= _to) {
      Find(second);
    }
    return _day;
  }

 private:
  void Find(std::int64_t second) {
    std::time_t time = second;
    std::tm local{};
    localtime_r(&time, &local);
    _day = (second + local.tm_gmtoff) / SecondsPerDay;
    _from = second - local.tm_min * 60 - local.tm_sec;  // this hour, as some days have no midnight
    _to = _from + 60 * 60;
  }

  std::int64_t _from = 0;
  std::int64_t _to = 0;
  std::int64_t _day = 0;
};

}  // namespace

std::int64_t LocalDayOf(std::int64_t timestamp) { return LocalDays().DayOf(timestamp); }

std::vector<ChatRow> MakeChatRows(const std::vector<data::ChatMessageSchema>& messages) {
  std::vector<ChatRow> rows;
  rows.reserve(messages.size() + messages.size() / 8 + 1);
  LocalDays days;
  for (std::size_t i = 0; i < messages.size(); ++i) {
    std::int64_t day = days.DayOf(messages[i].Timestamp);
    bool isNewDay = rows.empty() || rows.back().day != day;
    if (!isNewDay && messages[i].FromId == messages[i - 1].FromId && messages[i].Type == messages[i - 1].Type) {
      rows.back().isLast = false;
    }
    if (isNewDay) {
      rows.push_back({.day = day});
    }
    rows.push_back({.message = i, .timestamp = messages[i].Timestamp, .day = day, .isLast = true});
  }
  return rows;
}

}  // namespace client
