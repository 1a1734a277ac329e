#include "chat_message_component.h"

#include <unicode/uchar.h>
#include <unicode/utf8.h>

#include "util/text_helper.h"

namespace client {

void ChatMessageComponent::SetData(const MessageLook& look) {
  _side->ApplyItems(look.isSelf ? "Player" : "Opponent");
  _time->SetText(ToLocalDate(look.timestamp / 1000, "%H:%M"));
  _tail->SetActive(look.isLast);
}

}  // namespace client
