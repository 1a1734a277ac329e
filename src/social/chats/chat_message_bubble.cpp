#include "chat_message_bubble.h"

#include <unicode/uchar.h>
#include <unicode/utf8.h>

namespace client {

namespace {

constexpr std::string_view TimeSpacer = " \u2007\u2007\u2007\u2007";

/// True if the last line is right-to-left text, such as Arabic.
bool IsLastLineRightToLeft(std::string_view text) {
  std::string_view line = text.substr(text.rfind('\n') + 1);
  auto length = static_cast<std::int32_t>(line.size());
  for (std::int32_t i = 0; i < length;) {
    UChar32 codePoint = 0;
    U8_NEXT(line.data(), i, length, codePoint);
    UCharDirection direction = codePoint < 0 ? U_OTHER_NEUTRAL : u_charDirection(codePoint);
    if (direction == U_LEFT_TO_RIGHT) {
      return false;
    }
    if (direction == U_RIGHT_TO_LEFT || direction == U_RIGHT_TO_LEFT_ARABIC) {
      return true;
    }
  }
  return false;
}

}  // namespace

/// Appends spaces to keep the last line clear of the time in the bottom right corner. Right-to-left lines start in that
/// corner, so the time gets a line of its own.
void ChatMessageBubble::Show(const MessageInfo& info, std::string_view text) {
  _message->SetData(info);
  _text->SetText(std::string(text) + (IsLastLineRightToLeft(text) ? "\n" : "") + std::string(TimeSpacer));
}

}  // namespace client
