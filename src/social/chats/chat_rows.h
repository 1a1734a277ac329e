#pragma once

#include "client.h"
#include "data/chats.h"

namespace client {

/// A line of a chat: a message or, above the first one of each day, that day.
struct ChatRow {
  static constexpr std::size_t NoMessage = static_cast<std::size_t>(-1);

  std::size_t message = NoMessage;  // its place in the chat
  std::int64_t timestamp = 0;       // of the message
  std::int64_t day = 0;             // since 1970, in the zone of the device
  bool isLast = false;              // of what the same player has said one after the other

  bool operator==(const ChatRow&) const = default;
};

std::vector<ChatRow> MakeChatRows(const std::vector<data::ChatMessageSchema>& messages);

/// The day of a time in milliseconds.
std::int64_t LocalDayOf(std::int64_t timestamp);

/// What a message says. None if this client can't read it.
template <class T>
std::optional<T> PayloadOf(const data::ChatMessageSchema& message) {
  auto payload = message.GetPayload<T>();
  return payload ? *payload : std::nullopt;
}

}  // namespace client
