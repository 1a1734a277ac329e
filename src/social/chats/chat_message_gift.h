/*
 * A chat row for a gift, which puts the gift and its expiration text into the frame that other
 * messages use too.
 */
#pragma once

#include "chat_message_component.h"
#include "data/chats.h"
#include "social/gifts/gift_component.h"
#include "ui/widgets/localized_text.h"

namespace client {

class ChatMessageGift : public Component {
 public:
  void Show(const MessageInfo& info, const data::GiftPayload& gift);

 private:
  Child<ChatMessageComponent> _message{"message"};
  Child<GiftComponent> _gift{"gift"};
  Child<LocalizedText> _expiration{"expiration"};
};

}  // namespace client
