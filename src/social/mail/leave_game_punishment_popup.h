#pragma once

#include "mail_popup.h"
#include "ui/widgets/countdown_timer.h"

namespace client {

/// A popup that shows the penalty for leaving a game. The player can close it only after a few seconds.
class LeaveGamePunishmentPopup : public MailPopup<data::GameLeavePunishmentMailPayload> {
 public:
  LeaveGamePunishmentPopup() : MailPopup("Fail claim game leave punishment mail", ScreenLayer::Lobby) {}

 private:
  void Show(const data::GameLeavePunishmentMailPayload& punishment, data::MailType type) override;

  Child<CountdownTimer> _closeButtonTimer{"closeButtonTimer"};
  Child<Text> _lostAmount{"lostAmount"};
};

}  // namespace client
