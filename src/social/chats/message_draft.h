#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "util/atomic_bool.h"

namespace client {

/// The message that the player is writing in a chat. Each chat has its own draft, so that the text is still there when
/// the player returns.
struct MessageDraft {
  std::string Text;
  AtomicBool IsSending;

  /// A sent message that may or may not have been delivered, because the response was lost.
  struct UnconfirmedText {
    std::string Text;
    std::int64_t LastKnownTimestamp;  // of the last message known before it was sent
  };
  std::optional<UnconfirmedText> Unconfirmed;

  /// Removes the sent text, but keeps anything typed after it.
  void RemoveSentText(const std::string& sentText);
};

}  // namespace client
