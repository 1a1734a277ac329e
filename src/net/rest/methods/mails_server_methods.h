#pragma once

#include "net/rest/rest_caller.h"

namespace data {
struct MailsResponse;
}  // namespace data

namespace client {

class AuthorizedRestService;

/// Messages from the service to the player.
class MailsServerMethods : public Service {
 public:
  Task<RequestResultOf<data::MailsResponse>> GetMails(CancellationToken token = {});
  /// Marks a message as read and claims its rewards.
  Task<RequestResult> ProcessMail(int mailId);

 private:
  Inject<AuthorizedRestService> _rest;
};

}  // namespace client
