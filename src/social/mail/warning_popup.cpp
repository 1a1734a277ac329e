/*
 * Splits the reason string of the warning at semicolons and numbers the parts from 1, so "a;b"
 * gives "1. a" and "2. b".
 */
#include "warning_popup.h"

#include "util/text_helper.h"

namespace client {

void WarningPopup::Show(const data::PlayerBanResponse& warning, data::MailType) {
  std::string reasons;
  int number = 0;
  for (auto reason : std::views::split(std::string_view(warning.ReasonKey), ';')) {
    reasons += std::to_string(++number) + ". " + EscapeMarkup({reason.begin(), reason.end()}) + "<br>";
  }
  _reason->SetText(reasons);
}

}  // namespace client
