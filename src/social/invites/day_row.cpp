#include "day_row.h"

#include "util/text_helper.h"

namespace client {

void DayRow::Show(std::int64_t day, std::int64_t today, bool namesYesterday) {
  if (day == today) {
    _text->SetText("ui.invites.caption.today");
  } else if (namesYesterday && day == today - 1) {
    _text->SetText("ui.invites.caption.yesterday");
  } else {
    _text->SetTextRaw(ToUtcDate(day * Milliseconds / 1000, "%d.%m.%Y"));
  }
}

}  // namespace client
