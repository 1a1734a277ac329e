#include "chat_message_smile.h"

namespace client {

/// Leaves out `isLastInGroup`, which would add the tail of a speech bubble.
void ChatMessageSmile::Show(const MessageInfo& info, const std::string& smileId, bool isNew) {
  _message->SetData({.timestamp = info.timestamp, .isOutgoing = info.isOutgoing});
  _smile->SetReaction(smileId, isNew);
}

}  // namespace client
