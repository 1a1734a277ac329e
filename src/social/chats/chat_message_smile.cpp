#include "chat_message_smile.h"

#include <unicode/uchar.h>
#include <unicode/utf8.h>

namespace client {

/// Omits `isLast`, because a smile has no bubble and therefore no tail.
void ChatMessageSmile::Show(const MessageInfo& info, const std::string& smileId, bool isNew) {
  _message->SetData({info.timestamp, info.isOutgoing});
  _smile->SetReaction(smileId, isNew);
}

}  // namespace client
