#pragma once

#include "client.h"
#include "data/chats.h"

namespace client {

/// A row in a chat: a message, or the date above the first message of a day.
struct ChatRow {
  static constexpr std::size_t NoMessage = static_cast<std::size_t>(-1);

  std::size_t messageIndex = NoMessage;  // index in PlayerChat::Messages
  std::int64_t timestamp = 0;            // of the message
  std::int64_t day = 0;                  // days since 1970, in the device's time zone
  bool isLastInGroup = false;            // the last in a run of messages with the same type and sender

  bool IsDate() const { return messageIndex == NoMessage; }
  bool operator==(const ChatRow&) const = default;
};

std::vector<ChatRow> MakeChatRows(const std::vector<data::ChatMessageSchema>& messages);

/// Converts a timestamp in milliseconds to the number of days since 1970, in the local time zone.
std::int64_t LocalDayOf(std::int64_t timestamp);

}  // namespace client
