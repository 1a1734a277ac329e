/*
 * Turns a handful of messages into chat rows and writes the rows as one short string, which shows
 * day headings, order and grouping at once.
 */
#include <gtest/gtest.h>

#include "social/chats/chat_rows.h"

namespace client {

namespace {

constexpr std::int64_t Minute = 60'000;
constexpr std::int64_t Hour = 60 * Minute;

TEST(ChatRows, AreGroupedByDayAndSender) {
  using enum data::ChatMessageType;
  setenv("TZ", "Asia/Kolkata", 1);  // UTC+5:30
  tzset();
  // Local midnight at the start of day 20,000 since 1970, in milliseconds. In UTC this is still
  // 18:30 of day 19,999, so grouping by UTC days would fail.
  constexpr std::int64_t Midnight = 20'000 * 24 * Hour - 5 * Hour - 30 * Minute;
  std::vector<data::ChatMessageSchema> messages;
  for (auto [from, type, time] : {std::tuple(1, Text, -3 * Minute),
                                  {1, Text, -2 * Minute},
                                  {1, Gift, -1 * Minute},
                                  {2, Text, -1},
                                  {2, Text, 0},
                                  {2, Text, 25 * Hour}}) {
    messages.push_back({.FromId = from, .Type = type, .Timestamp = Midnight + time});
  }
  std::string rows;
  for (const ChatRow& row : MakeChatRows(messages)) {
    rows += row.messageIndex == ChatRow::NoMessage ? std::to_string(row.day) + ':' : std::to_string(row.messageIndex);
    rows += row.isLastInGroup ? "< " : " ";
  }
  // Message 2 stands alone because it is a gift, and 4 is separated from 3 only by midnight, one
  // millisecond later.
  EXPECT_EQ(rows, "19999: 0 1< 2< 3< 20000: 4< 20001: 5< ");
  EXPECT_TRUE(MakeChatRows({}).empty());
}

}  // namespace

}  // namespace client
