/*
 * Fills a gift row: the common message frame, the gift's tile and image, and a line that says how
 * long the gift lasts.
 */
#include "chat_message_gift.h"

#include "util/text_helper.h"

namespace client {

void ChatMessageGift::Show(const MessageInfo& info, const data::GiftPayload& gift) {
  _message->SetData(info);
  _gift->SetTileType(gift.TileType);
  _gift->SetImage(gift.ImageUrl);
  // A gift without an expiration timestamp is shown as endless.
  if (gift.ExpirationTimestamp) {
    _expiration->SetTextWithLocalizedValues("{0} {1}", {"ui.player_chat.caption.gift_duration_until",
                                                        FormatUtcDate(*gift.ExpirationTimestamp / 1000, "%d.%m.%Y")});
  } else {
    _expiration->SetText("ui.player_chat.caption.gift_duration_endless");
  }
}

}  // namespace client
