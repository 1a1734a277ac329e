#pragma once

#include "smile_collection_message.h"
#include "social/gifts/gift_component.h"

namespace client {

/// What a row shows of every message, whatever it says.
struct MessageLook {
  std::int64_t timestamp = 0;  // in milliseconds
  bool isSelf = false;
  bool isLast = false;  // of a run of such messages: the bubble has a tail
};

/// What is around a message: the bubble, on the side of who has said it, and the time.
class ChatMessageComponent : public Component {
 public:
  void SetData(const MessageLook& look);

 private:
  Child<States> _side{"side"};
  Child<Text> _time{"time"};
  Child<Node> _tail{"tail"};
};

}  // namespace client
