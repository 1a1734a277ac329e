#include "chat_message_bubble.h"

#include <unicode/uchar.h>
#include <unicode/utf8.h>

namespace client {

namespace {

constexpr std::string_view RoomForTime = " \u2007\u2007\u2007\u2007";

/// Whether the last line of a text ends on the left side, as one in Arabic does.
bool EndsLeft(std::string_view text) {
  std::string_view line = text.substr(text.rfind('\n') + 1);
  auto length = static_cast<std::int32_t>(line.size());
  for (std::int32_t i = 0; i < length;) {
    UChar32 letter = 0;
    U8_NEXT(line.data(), i, length, letter);
    UCharDirection direction = letter < 0 ? U_OTHER_NEUTRAL : u_charDirection(letter);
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

/// The time stands behind the last word or, where there is no room on the right, below it.
void ChatMessageBubble::Show(const MessageLook& look, std::string_view text) {
  _message->SetData(look);
  _text->SetText(std::string(text) + (EndsLeft(text) ? "\n" : "") + std::string(RoomForTime));
}

}  // namespace client
