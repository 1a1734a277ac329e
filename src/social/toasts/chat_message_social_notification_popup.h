#pragma once

#include "data/chats.h"
#include "players/badge/player_info_component_with_profile_button.h"
#include "social_notification_popup.h"
#include "ui/widgets/localized_text.h"

namespace client {

class ILobbyTabs;

/// Says that there is a message or a gift. A tap opens the chat.
class ChatMessageSocialNotificationPopup : public SocialNotificationPopup {
 public:
  void Initialize(const data::ChatPreviewSchema& preview);

  /// Announces one more message of the same player. Tells whether it is not too late for that.
  bool ShowNext(const data::ChatPreviewSchema& preview);

 protected:
  /// The player sees the message already.
  bool IsOutdated() const override;

 private:
  void Show(const data::ChatPreviewSchema& preview);

  std::int64_t _playerId = 0;
  InjectIfAny<ILobbyTabs> _lobby;
  InjectIfAny<IPlayerChats> _chats;
  Child<PlayerInfoComponent> _playerInfoComponent{"player"};
  Child<LocalizedText> _notificationText{"text"};
  Child<Node> _giftIcon{"giftIcon"};
};

}  // namespace client
