/*
 * Fills the toast from a chat preview, and updates it when the same player writes again.
 */
#include "chat_message_social_notification_popup.h"

#include "social/social_tab.h"

namespace client {

void ChatMessageSocialNotificationPopup::Initialize(const data::ChatPreviewSchema& preview) {
  _playerId = preview.PlayerId;
  Show(preview);
  if (preview.PlayerPublic) {
    _playerInfoComponent->SetPlayer(*preview.PlayerPublic);
  }
  // Keeps a copy of the player, because the handler runs after Initialize() has returned. Without
  // player data, a tap only closes the toast.
  Clicked.Add(this, [this, player = preview.PlayerPublic] {
    Close();
    if (player) {
      _chats->OpenChatWithPlayer(*player);
    }
  });
}

bool ChatMessageSocialNotificationPopup::ReplaceMessage(const data::ChatPreviewSchema& preview) {
  bool isStillOpen = RestartTimer();
  if (isStillOpen) {
    // Changes only the text and the gift icon. The player and the tap handler stay as Initialize()
    // set them.
    Show(preview);
  }
  return isStillOpen;
}

void ChatMessageSocialNotificationPopup::Show(const data::ChatPreviewSchema& preview) {
  bool isGift = preview.LastMessage && preview.LastMessage->Type == data::ChatMessageType::Gift;
  _notificationText->SetText(isGift ? "ui.ingame_notification.text.player_sent_you_a_gift"
                                    : "ui.ingame_notification.title.new_message");
  _giftIcon->SetActive(isGift);
}

bool ChatMessageSocialNotificationPopup::IsOutdated() const {
  // Without a lobby or an open social tab, the toast is still relevant.
  const SocialTab* tab = _lobby ? _lobby->FindOpen<SocialTab>() : nullptr;
  return tab && (tab->IsChatOpenWithPlayer(_playerId) || tab->IsChatListOpen());
}

}  // namespace client
