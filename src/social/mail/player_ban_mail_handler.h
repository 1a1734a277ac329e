#pragma once

#include "mail_popup.h"
#include "warning_popup.h"

namespace client {

class IApplicationServices;
class TimeService;

/// Shows mail of type PlayerBan: warnings in a popup, and bans on the ban screen.
class PlayerBanMailHandler : public MailPopupHandler<WarningPopup, data::MailType::PlayerBan> {
 public:
  Task<bool> Handle(data::Mail mail, CancellationToken token) override;

 private:
  Inject<IApplicationServices> _applicationServices;
  Inject<PlayerMailbox> _mailbox;
  Inject<TimeService> _time;
};

}  // namespace client
