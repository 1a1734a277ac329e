#include "mails_server_methods.h"

#include "data/mails.h"
#include "net/rest/authorized_rest_service.h"

namespace client {

Task<RequestResultOf<data::MailsResponse>> MailsServerMethods::GetMails(CancellationToken token) {
  return _rest->Get<data::MailsResponse>("/social/mails", token);
}

Task<RequestResult> MailsServerMethods::ProcessMail(int mailId, CancellationToken token) {
  return _rest->Get("/social/processMail/" + std::to_string(mailId), token);
}

}  // namespace client
