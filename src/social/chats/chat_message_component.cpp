/*
 * Fills the frame shared by text, smile and gift messages, converting the timestamp from
 * milliseconds to seconds.
 */
#include "chat_message_component.h"

#include "util/text_helper.h"

namespace client {

void ChatMessageComponent::SetData(const MessageInfo& info) {
  _side->ApplyItems(info.isOutgoing ? "Player" : "Opponent");
  _time->SetText(FormatLocalDate(info.timestamp / 1000, "%H:%M"));
  _tail->SetActive(info.isLastInGroup);
}

}  // namespace client
