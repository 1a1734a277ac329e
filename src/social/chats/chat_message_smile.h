/*
 * A chat row for a smile, which reuses the common message frame and passes on whether the smile is
 * new.
 */
#pragma once

#include "chat_message_component.h"
#include "smile_collection_message.h"

namespace client {

class ChatMessageSmile : public Component {
 public:
  void Show(const MessageInfo& info, const std::string& smileId, bool isNew);

 private:
  Child<ChatMessageComponent> _message{"message"};
  Child<SmileCollectionMessage> _smile{"smile"};
};

}  // namespace client
