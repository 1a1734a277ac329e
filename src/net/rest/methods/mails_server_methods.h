#pragma once

#include "net/rest/rest_caller.h"

namespace data {
struct MailsResponse;
}  // namespace data

namespace client {

class AuthorizedRestService;

/// Loads the player's in-game mail, such as rewards and warnings.
class MailsServerMethods : public Service {
 public:
  Task<RequestResultOf<data::MailsResponse>> GetMails(CancellationToken token = {});
  /// Marks mail as read, and claims its rewards.
  Task<RequestResult> ProcessMail(int mailId);

 private:
  Inject<AuthorizedRestService> _rest;
};

}  // namespace client
