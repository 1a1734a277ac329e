#include "chat_message_bubble.h"

#include <unicode/uchar.h>

#include "engine/core/text.h"

namespace client {

namespace {

constexpr std::string_view SpaceForTime = " \u2007\u2007\u2007\u2007";  // as wide as four digits

/// True if the last line is right-to-left text, such as Arabic.
bool IsLastLineRightToLeft(std::string_view text) {
  std::string_view rest = text.substr(text.rfind('\n') + 1);
  while (!rest.empty()) {
    auto character = static_cast<UChar32>(TakeCharacter(rest));
    switch (u_charDirection(character)) {
      case U_LEFT_TO_RIGHT:
        return false;
      case U_RIGHT_TO_LEFT:
      case U_RIGHT_TO_LEFT_ARABIC:
        return true;
      default:
        break;  // digits and punctuation have no direction of their own
    }
  }
  return false;
}

}  // namespace

/// Appends space for the time, which is displayed in the bottom right corner. If the last line is right-to-left text,
/// it starts in that corner, so the time gets a separate line.
void ChatMessageBubble::Show(const MessageInfo& info, std::string_view text) {
  std::string textWithSpace(text);
  if (IsLastLineRightToLeft(text)) {
    textWithSpace += '\n';
  }
  textWithSpace += SpaceForTime;
  _message->SetData(info);
  _text->SetText(textWithSpace);
}

}  // namespace client
