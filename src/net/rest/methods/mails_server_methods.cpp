/*
 * Loads the mail list and processes single mails by id. Processing goes out as an idempotent
 * request: if the mail is gone or was processed before, the server's error is listed as already
 * done, so repeating a call is harmless to the caller.
 */
#include "mails_server_methods.h"

#include "data/mails.h"
#include "net/rest/authorized_rest_service.h"
#include "util/result_keys.h"

namespace client {

Task<RequestResultOf<data::MailsResponse>> MailsServerMethods::GetMails(CancellationToken token) {
  return _rest->Get<data::MailsResponse>("/social/mails", token);
}

/// Although this is a change, the server expects a GET request.
Task<RequestResult> MailsServerMethods::ProcessMail(int mailId) {
  return _rest->SendIdempotent({.url = "/social/processMail/" + std::to_string(mailId),
                                .method = "GET",
                                .isQuiet = true,
                                .alreadyDoneErrors = {ResultKeys::MailDoesNotExist, ResultKeys::MailAlreadyProcessed}});
}

}  // namespace client
