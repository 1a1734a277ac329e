#pragma once

#include "data/sign_in.h"
#include "mail_popup.h"

namespace client {

/// Warns the player, and lists what they have done wrong.
class WarningPopup : public MailPopup<data::PlayerBanResponse> {
 public:
  WarningPopup() : MailPopup("Failed to process warning mail") {}

 private:
  void Show(const data::PlayerBanResponse& warning, data::MailType type) override;

  Child<Text> _reason{"reason"};
};

}  // namespace client
