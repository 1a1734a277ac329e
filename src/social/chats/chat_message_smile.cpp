#include "chat_message_smile.h"

#include <unicode/uchar.h>
#include <unicode/utf8.h>

namespace client {

/// It has no bubble, and so no tail.
void ChatMessageSmile::Show(const MessageLook& look, const std::string& smileId, bool isNew) {
  _message->SetData({look.timestamp, look.isSelf});
  _smile->SetReaction(smileId, isNew);
}

}  // namespace client
