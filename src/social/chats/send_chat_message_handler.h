#pragma once

#include <string>

#include "client.h"
#include "engine/core/task.h"

namespace data {
enum class ChatMessageType;
}  // namespace data

namespace client {

struct MessageDraft;

/// Sends the messages that the player enters in a chat. Input components find it by walking up the node tree.
class ISendChatMessageHandler {
 public:
  virtual ~ISendChatMessageHandler() = default;

  virtual MessageDraft& Draft() = 0;

  /// `text` is the message text or the id of a smile. Returns true if the server accepts the message. By then, it is
  /// visible in the chat and removed from the draft.
  virtual Task<bool> Send(data::ChatMessageType type, std::string text) = 0;

  virtual void ScrollToBottomSmooth(float seconds) = 0;
};

}  // namespace client
