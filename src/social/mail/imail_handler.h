#pragma once

#include "client.h"
#include "data/mails.h"
#include "engine/core/task.h"

namespace client {

/// Shows certain types of mail to the player. Each feature registers its own handlers, and PlayerMailbox finds them.
class IMailHandler {
 public:
  virtual ~IMailHandler() = default;

  virtual bool CanHandle(data::MailType type) const = 0;

  /// Shows the mail, and completes when the player has closed it. Throws if the mail can't be parsed. Returns false if
  /// cancelled.
  virtual Task<bool> Handle(data::Mail mail, CancellationToken token) = 0;
};

}  // namespace client
