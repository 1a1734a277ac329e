/*
 * Registers the mail popups, the mailbox and the handlers that connect types of mail to them.
 */
#include "register_mail.h"

#include "custom_message_popup.h"
#include "leave_game_punishment_popup.h"
#include "player_ban_mail_handler.h"
#include "player_mailbox.h"
#include "warning_popup.h"

namespace client {

void RegisterMailViews(Scope& scope) {
  RegisterViews<CustomMessagePopup, LeaveGamePunishmentPopup, WarningPopup>(scope);
}

void RegisterMailServices(Scope& scope) {
  using enum data::MailType;
  scope.Singleton<PlayerMailbox>();
  // PlayerMailbox looks handlers up as IMailHandler, so one registered without As() would not be
  // found, and its mail would be logged and skipped.
  scope.Singleton<PlayerBanMailHandler>().As<IMailHandler>();
  scope.Singleton<MailPopupHandler<LeaveGamePunishmentPopup, GameLeavePunishment>>().As<IMailHandler>();
  scope.Singleton<MailPopupHandler<CustomMessagePopup, CustomMessage>>().As<IMailHandler>();
}

}  // namespace client
