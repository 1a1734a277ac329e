#pragma once

#include "ui/widgets/localized_text.h"

namespace client {

/// A row that shows a date, above the messages or invitations of that day.
class DayRow : public Component {
 public:
  static constexpr std::int64_t MillisecondsPerDay = 24 * 60 * 60 * 1000;

  /// `day` and `today` are days since 1970. If `shouldNameYesterday` is false, shows yesterday's date instead of the
  /// word "Yesterday".
  void Show(std::int64_t day, std::int64_t today, bool shouldNameYesterday = true);

 private:
  Child<LocalizedText> _text{"text"};
};

}  // namespace client
