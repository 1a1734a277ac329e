#include "chat_message_smile.h"

namespace client {

/// Leaves out `isLastInGroup`, because a smile has no bubble and therefore no tail.
void ChatMessageSmile::Show(const MessageInfo& info, const std::string& smileId, bool isNew) {
  _message->SetData({.timestamp = info.timestamp, .isOutgoing = info.isOutgoing});
  _smile->SetReaction(smileId, isNew);
}

}  // namespace client
