#include "chat_message_smile.h"

namespace client {

/// Leaves out `isLastInGroup`. It adds a tail to the speech bubble, and an emoji has no bubble.
void ChatMessageSmile::Show(const MessageInfo& info, const std::string& smileId, bool isNew) {
  _message->SetData({.timestamp = info.timestamp, .isOutgoing = info.isOutgoing});
  _smile->SetReaction(smileId, isNew);
}

}  // namespace client
