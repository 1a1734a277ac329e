#pragma once

#include "smile_collection_message.h"
#include "social/gifts/gift_component.h"

namespace client {

/// Data that all types of messages have in common.
struct MessageInfo {
  std::int64_t timestamp = 0;  // in milliseconds
  bool isOutgoing = false;
  bool isLastInGroup = false;  // the last in a run of messages with the same type and sender
};

/// The bubble around a chat message, with the time when it was sent.
class ChatMessageComponent : public Component {
 public:
  void SetData(const MessageInfo& info);

 private:
  Child<States> _side{"side"};
  Child<Text> _time{"time"};
  Child<Node> _tail{"tail"};
};

}  // namespace client
