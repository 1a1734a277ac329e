#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "util/atomic_bool.h"

namespace client {

/// What the player is writing in a chat. It belongs to the chat and not to a field, so that it is there when he comes
/// back, and goes when the chat has it.
struct MessageDraft {
  std::string Text;
  AtomicBool IsOnItsWay;

  /// Words that are still here, as nobody knows yet whether the chat has them.
  struct LostWords {
    std::string Text;
    std::int64_t LastBefore;  // the time of the message after which they would come
  };
  std::optional<LostWords> Lost;

  /// Who types fast has begun the next message, which stays.
  void TakeOut(const std::string& sent);
};

}  // namespace client
