#pragma once

#include <string>

#include "client.h"
#include "engine/core/task.h"

namespace data {
enum class ChatMessageType;
}  // namespace data

namespace client {

struct MessageDraft;

/// Sends the messages that the player enters in a chat. Implemented by an ancestor of the input components in the node
/// tree.
class ISendChatMessageHandler {
 public:
  virtual ~ISendChatMessageHandler() = default;

  virtual MessageDraft& Draft() = 0;

  /// `text` is the message text or an emoji id. When the server has accepted the message, adds it to the chat, removes
  /// it from the draft, and returns true.
  virtual Task<bool> Send(data::ChatMessageType type, std::string text) = 0;

  virtual void ScrollToBottomSmooth(float seconds) = 0;
};

}  // namespace client
