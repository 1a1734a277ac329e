#pragma once

#include "mail_popup.h"

namespace client {

/// Shows a custom message from the server, with its rewards.
class CustomMessagePopup : public MailPopup<data::CustomMessagePayload> {
 public:
  CustomMessagePopup() : MailPopup("Fail claim custom message mail") {}

 private:
  void Show(const data::CustomMessagePayload& message, data::MailType type) override;
  void ShowRewards(const std::vector<data::ResourceData>& rewards);

  Child<Text> _header{"header"};
  Child<Text> _subHeader{"subHeader"};
  Child<Text> _body{"body"};
  Child<Node> _rewards{"rewards"};  // its children are the rows
  Setting<int> _rewardsInRow{"rewardsInRow", 3};
};

}  // namespace client
