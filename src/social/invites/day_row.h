#pragma once

#include "ui/widgets/localized_text.h"

namespace client {

/// A day above what has happened on it.
class DayRow : public Component {
 public:
  static constexpr std::int64_t Milliseconds = 24 * 60 * 60 * 1000;

  // Since 1970. Without `namesYesterday` only today has a name, and all other days are dates.
  void Show(std::int64_t day, std::int64_t today, bool namesYesterday = true);

 private:
  Child<LocalizedText> _text{"text"};
};

}  // namespace client
