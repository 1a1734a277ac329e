#pragma once

#include "net/rest/rest_caller.h"

namespace data {
struct MailsResponse;
}  // namespace data

namespace client {

class AuthorizedRestService;

/// What the service writes to the player.
class MailsServerMethods : public Service {
 public:
  Task<RequestResultOf<data::MailsResponse>> GetMails(CancellationToken token = {});
  /// Tells that a mail has been dealt with.
  Task<RequestResult> ProcessMail(int mailId);

 private:
  Inject<AuthorizedRestService> _rest;
};

}  // namespace client
