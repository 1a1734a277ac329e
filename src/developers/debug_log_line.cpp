/*
 * Shows a log line in the colour of its level and keeps the text for the copy button.
 */
#include "debug_log_line.h"

#include "engine/device/system.h"

namespace client {

DebugLogLine::DebugLogLine() {
  _copyButton->Clicked.Add(this, [this] { device::SetClipboard(_text); });
}

void DebugLogLine::Show(const DebugLog::Line& line) {
  using draw::Rgb;
  // Indexed by the value of LogLevel, so the order must match that enum.
  constexpr Colour Colours[] = {Rgb(0xA9BCD8), Rgb(0xFFC84A), Rgb(0xFF9DA0), Rgb(0xFF6F73)};
  _text = line.text;
  _label->SetText(line.text);
  _label->SetColour(Colours[static_cast<std::size_t>(line.level)]);
}

}  // namespace client
