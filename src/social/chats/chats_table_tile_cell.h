#pragma once

#include "chat_menu.h"
#include "chats_service.h"
#include "players/badge/player_info_component.h"
#include "players/badge/status_indicator_component.h"
#include "players/collections/collection_pictures.h"
#include "ui/widgets/localized_text.h"

namespace client {

class FriendRequests;

/// Opens a chat when its tile is tapped. Implemented by an ancestor of the tiles in the node tree.
class IChatTileActionHandler {
 public:
  virtual ~IChatTileActionHandler() = default;

  virtual void OpenChat(const data::PlayerPublic& player) = 0;
};

/// An entry in the chat list. Shows the other player, and the last message or friendship change.
class ChatsTableTileCell : public Component {
 public:
  ChatsTableTileCell();

  void Show(const ChatListEntry& entry);

 private:
  void ShowFriendship();
  void ShowMessage(const data::ChatMessageSchema& message);
  void UpdateRequestButtons();
  void OpenChat();
  void ClearChat();

  Inject<CollectionsService> _collections;
  Inject<FriendRequests> _friendRequests;
  Inject<IUIController> _uiController;
  Inject<PlayerProfileService> _profile;
  Child<States> _look{"look"};
  Child<Button> _openButton{"open"};
  Child<PlayerInfoComponent> _player{"player"};
  Child<StatusIndicatorComponent> _onlineIndicator{"online"};
  Child<SmileDisplayer> _smile{"smile"};
  Child<Node> _giftIcon{"giftIcon"};
  Child<LocalizedText> _text{"text"};
  Child<Node> _unreadBadge{"unread"};
  Child<Text> _unreadCount{"unreadCount"};
  Child<Button> _acceptButton{"accept"};
  Child<Button> _rejectButton{"reject"};
  Child<Button> _menuButton{"menuButton"};
  Child<ChatMenu> _menu{"menu"};
  data::ChatPreviewSchema _preview;
};

}  // namespace client
