#include "register_mail.h"

#include "mail_popups.h"
#include "player_mailbox.h"

namespace client {

void RegisterMailViews(Scope& scope) {
  RegisterViews<CustomMessagePopup, LeaveGamePunishmentPopup, WarningPopup>(scope);
}

void RegisterMailServices(Scope& scope) {
  using enum data::MailType;
  scope.Singleton<PlayerMailbox>();
  scope.Singleton<PlayerBanMailHandler>().As<IMailHandler>();
  scope.Singleton<MailPopupHandler<LeaveGamePunishmentPopup, GameLeavePunishment>>().As<IMailHandler>();
  scope.Singleton<MailPopupHandler<CustomMessagePopup, CustomMessage>>().As<IMailHandler>();
}

}  // namespace client
