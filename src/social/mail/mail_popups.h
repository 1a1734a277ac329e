#pragma once

#include "data/sign_in.h"
#include "mail_popup.h"
#include "ui/widgets/countdown_timer.h"

namespace client {

class IApplicationServices;
class TimeService;

/// Tells players what they have done wrong.
class WarningPopup : public MailPopup<data::PlayerBanResponse> {
 public:
  WarningPopup() : MailPopup("Failed to process warning mail") {}

 private:
  void Show(const data::PlayerBanResponse& warning, data::MailType type) override;

  Child<Text> _reason{"reason"};
};

/// Says what the service has to say, in its own words, and brings what it gives.
class CustomMessagePopup : public MailPopup<data::CustomMessagePayload> {
 public:
  CustomMessagePopup() : MailPopup("Fail claim custom message mail") {}

 private:
  void Show(const data::CustomMessagePayload& message, data::MailType type) override;
  void ShowRewards(const std::vector<data::ResourceData>& rewards);

  Child<Text> _header{"header"};
  Child<Text> _subHeader{"subHeader"};
  Child<Text> _body{"body"};
  Child<Node> _rewards{"rewards"};  // with the rows for them
  Setting<int> _rewardsInRow{"rewardsInRow", 3};
};

/// Tells what it has cost to leave a game. It takes a moment until one can go on.
class LeaveGamePunishmentPopup : public MailPopup<data::GameLeavePunishmentMailPayload> {
 public:
  LeaveGamePunishmentPopup() : MailPopup("Fail claim game leave punishment mail", ScreenLayer::Lobby) {}

 private:
  void Show(const data::GameLeavePunishmentMailPayload& loss, data::MailType type) override;

  Child<CountdownTimer> _closeButtonTimer{"closeButtonTimer"};
  Child<Text> _rewardLost{"rewardLost"};
};

/// Bans and warnings.
class PlayerBanMailHandler : public MailPopupHandler<WarningPopup, data::MailType::PlayerBan> {
 public:
  Task<bool> Handle(data::Mail mail, CancellationToken token) override;

 private:
  Inject<IApplicationServices> _applicationServices;
  Inject<PlayerMailbox> _mailbox;
  Inject<TimeService> _time;
};

}  // namespace client
