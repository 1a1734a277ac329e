#include "player_ban_mail_handler.h"

#include "player_mailbox.h"
#include "runtime/iapplication_services.h"
#include "runtime/time_service.h"

namespace client {

Task<bool> PlayerBanMailHandler::Handle(data::Mail mail, CancellationToken token) {
  json::Result<data::PlayerBanResponse> ban = mail.GetPayload<data::PlayerBanResponse>();
  if (!ban) {
    throw std::runtime_error(ban.error);
  }
  if (ban->BanType == data::BanType::Warning) {
    co_return co_await MailPopupHandler::Handle(mail, token);
  }
  co_await _mailbox->ProcessMailAsync(mail.Id);  // first, because ShowBanScreen() ends the gameplay scope
  json::Date now(std::chrono::milliseconds(_time->ServerTimestampMs()));
  bool hasExpired = ban->EndDate && *ban->EndDate < now;
  if (ban->BanType == data::BanType::Ban && !hasExpired) {  // ignores types that this client does not know
    _applicationServices->ShowBanScreen(*ban);
  }
  co_return true;
}

}  // namespace client
