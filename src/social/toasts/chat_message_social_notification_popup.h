#pragma once

#include "data/chats.h"
#include "players/badge/player_info_component_with_profile_button.h"
#include "social_notification_popup.h"
#include "ui/widgets/localized_text.h"

namespace client {

class ILobbyTabs;

/// A toast that announces a new message or gift. Tapping it opens the chat.
class ChatMessageSocialNotificationPopup : public SocialNotificationPopup {
 public:
  void Initialize(const data::ChatPreviewSchema& preview);

  /// Replaces the message with another one from the same player. Returns false if the toast is already closing.
  bool ReplaceMessage(const data::ChatPreviewSchema& preview);

 protected:
  /// True if the player is already looking at the chat or the chat list.
  bool IsOutdated() const override;

 private:
  void Show(const data::ChatPreviewSchema& preview);

  std::int64_t _playerId = 0;
  InjectOptional<ILobbyTabs> _lobby;
  Inject<IPlayerChats> _chats;
  Child<PlayerInfoComponent> _playerInfoComponent{"player"};
  Child<LocalizedText> _notificationText{"text"};
  Child<Node> _giftIcon{"giftIcon"};
};

}  // namespace client
