#pragma once

#include <string>

#include "client.h"
#include "engine/core/task.h"

namespace data {
enum class ChatMessageType;
}  // namespace data

namespace client {

struct MessageDraft;

/// A chat that takes what the player says in its inputs. They find it above themselves.
class ISendChatMessageHandler {
 public:
  virtual ~ISendChatMessageHandler() = default;

  virtual MessageDraft& Draft() = 0;

  /// Texts, and smiles by their id. Tells whether the server has it. Then it is in view, and no longer in the draft.
  virtual Task<bool> Send(data::ChatMessageType type, std::string text) = 0;

  virtual void ScrollToBottomSmooth(float seconds) = 0;
};

}  // namespace client
