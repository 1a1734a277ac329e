#pragma once

#include "smile_collection_message.h"
#include "social/gifts/gift_component.h"

namespace client {

/// Data that all types of messages have in common.
struct MessageInfo {
  std::int64_t timestamp = 0;  // in milliseconds
  bool isOutgoing = false;
  bool isLastInGroup = false;  // last in a run of messages of the same type and sender, so it has a tail
};

/// The frame of a message: a bubble on the sender's side, with the time.
class ChatMessageComponent : public Component {
 public:
  void SetData(const MessageInfo& info);

 private:
  Child<States> _side{"side"};
  Child<Text> _time{"time"};
  Child<Node> _tail{"tail"};
};

}  // namespace client
