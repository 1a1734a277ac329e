#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "util/atomic_bool.h"

namespace client {

/// An unsent message. Belongs to the chat, not to the text field, so that it is still there when the player returns.
struct MessageDraft {
  std::string Text;
  AtomicBool IsSending;

  /// A sent message that may or may not have been delivered, because the response was lost.
  struct UnconfirmedText {
    std::string Text;
    std::int64_t LastKnownTimestamp;  // of the last message before this one
  };
  std::optional<UnconfirmedText> Unconfirmed;

  /// Removes the sent text, but keeps anything typed after it.
  void RemoveSentText(const std::string& sentText);
};

}  // namespace client
