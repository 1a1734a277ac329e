#pragma once

#include "chat_message_component.h"

namespace client {

/// A text message in a chat.
class ChatMessageBubble : public Component {
 public:
  void Show(const MessageInfo& info, std::string_view text);

 private:
  Child<ChatMessageComponent> _message{"message"};
  Child<Text> _text{"text"};
};

}  // namespace client
