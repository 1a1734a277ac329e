#pragma once

#include "chat_message_component.h"

namespace client {

/// A text.
class ChatMessageBubble : public Component {
 public:
  void Show(const MessageLook& look, std::string_view text);

 private:
  Child<ChatMessageComponent> _message{"message"};
  Child<Text> _text{"text"};
};

}  // namespace client
