/*
 * Picks a day's caption by comparing day numbers, falling back to a date.
 */
#include "day_row.h"

#include "util/text_helper.h"

namespace client {

void DayRow::Show(std::int64_t day, std::int64_t today, bool shouldNameYesterday) {
  if (day == today) {
    _text->SetText("ui.invites.caption.today");
  } else if (shouldNameYesterday && day == today - 1) {
    _text->SetText("ui.invites.caption.yesterday");
  } else {
    // Day 1 becomes 86400 seconds, shown as 02.01.1970.
    _text->SetTextRaw(FormatUtcDate(day * MillisecondsPerDay / 1000, "%d.%m.%Y"));  // `day` is already a local date
  }
}

}  // namespace client
