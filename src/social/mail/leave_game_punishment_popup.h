#pragma once

#include "mail_popup.h"
#include "ui/widgets/countdown_timer.h"

namespace client {

/// Tells what it has cost to leave a game. It takes a moment until one can go on.
class LeaveGamePunishmentPopup : public MailPopup<data::GameLeavePunishmentMailPayload> {
 public:
  LeaveGamePunishmentPopup() : MailPopup("Fail claim game leave punishment mail", ScreenLayer::Lobby) {}

 private:
  void Show(const data::GameLeavePunishmentMailPayload& loss, data::MailType type) override;

  Child<CountdownTimer> _closeButtonTimer{"closeButtonTimer"};
  Child<Text> _rewardLost{"rewardLost"};
};

}  // namespace client
