#pragma once

#include "data/sign_in.h"
#include "mail_popup.h"

namespace client {

/// A popup that warns the player about misconduct, and lists the violations.
class WarningPopup : public MailPopup<data::PlayerBanResponse> {
 public:
  WarningPopup() : MailPopup("Failed to process warning mail") {}

 private:
  void Show(const data::PlayerBanResponse& warning, data::MailType type) override;

  Child<Text> _reason{"reason"};
};

}  // namespace client
