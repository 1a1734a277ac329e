#pragma once

#include "data/chats.h"
#include "smile_collection_message.h"
#include "social/gifts/gift_component.h"
#include "ui/widgets/localized_text.h"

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

/// A text.
class ChatMessageBubble : public Component {
 public:
  void Show(const MessageLook& look, std::string_view text);

 private:
  Child<ChatMessageComponent> _message{"message"};
  Child<Text> _text{"text"};
};

class ChatMessageGift : public Component {
 public:
  void Show(const MessageLook& look, const data::GiftPayload& gift);

 private:
  Child<ChatMessageComponent> _message{"message"};
  Child<GiftComponent> _gift{"gift"};
  Child<LocalizedText> _expiration{"expiration"};
};

class ChatMessageSmile : public Component {
 public:
  void Show(const MessageLook& look, const std::string& smileId, bool isNew);

 private:
  Child<ChatMessageComponent> _message{"message"};
  Child<SmileCollectionMessage> _smile{"smile"};
};

}  // namespace client
