#pragma once

#include "client.h"
#include "data/mails.h"
#include "engine/core/task.h"

namespace client {

/// Shows mails of some types to the player. Each feature registers its own, and the mailbox finds them.
class IMailHandler {
 public:
  virtual ~IMailHandler() = default;

  virtual bool Handles(data::MailType type) const = 0;

  /// Ends when the mail has been dealt with, and fails if it can't be read. Gives false if it was called off before.
  virtual Task<bool> Handle(data::Mail mail, CancellationToken token) = 0;
};

}  // namespace client
