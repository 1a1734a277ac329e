#include "chat_message_component.h"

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

void ChatMessageComponent::SetData(const MessageLook& look) {
  _side->ApplyItems(look.isSelf ? "Player" : "Opponent");
  _time->SetText(ToLocalDate(look.timestamp / 1000, "%H:%M"));
  _tail->SetActive(look.isLast);
}

/// The time stands behind the last word or, where there is no room on the right, below it.
void ChatMessageBubble::Show(const MessageLook& look, std::string_view text) {
  _message->SetData(look);
  _text->SetText(std::string(text) + (EndsLeft(text) ? "\n" : "") + std::string(RoomForTime));
}

void ChatMessageGift::Show(const MessageLook& look, const data::GiftPayload& gift) {
  _message->SetData(look);
  _gift->SetTileType(gift.TileType);
  _gift->SetImage(gift.ImageUrl);
  if (gift.ExpirationTimestamp) {
    _expiration->SetTextOfKeys("{0} {1}", {"ui.player_chat.caption.gift_duration_until",
                                           ToUtcDate(*gift.ExpirationTimestamp / 1000, "%d.%m.%Y")});
  } else {
    _expiration->SetText("ui.player_chat.caption.gift_duration_endless");
  }
}

/// It has no bubble, and so no tail.
void ChatMessageSmile::Show(const MessageLook& look, const std::string& smileId, bool isNew) {
  _message->SetData({look.timestamp, look.isSelf});
  _smile->SetReaction(smileId, isNew);
}

}  // namespace client
