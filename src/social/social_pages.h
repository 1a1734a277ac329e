#pragma once

#include "client.h"
#include "data/player.h"
#include "engine/scene/component.h"
#include "util/action_handlers_container.h"

namespace client {

/// The page of the social tab with the chats, as others know it.
class ChatsPage : public Component {
 public:
  /// Whether one chat has taken the place of their list.
  Event<bool> ChatShown;

  virtual bool IsChatListOpen() const = 0;
  virtual bool IsChatOpenWithPlayer(std::int64_t playerId) const = 0;
  virtual void OpenChat(const data::PlayerPublic& player) = 0;

  /// Goes back to the list. Tells whether a chat was open.
  virtual bool CloseChat() = 0;
};

/// The page of the social tab on which all talk to all.
class GlobalChatPage : public Component {};

class IChatUnreadCountActionsHandler {
 public:
  virtual ~IChatUnreadCountActionsHandler() = default;

  virtual void OnUnreadChatsCountUpdated(int unreadCount) = 0;
};

/// Knows in how many chats there is something new.
class IUnreadChats {
 public:
  virtual ~IUnreadChats() = default;

  ActionHandlersContainer<IChatUnreadCountActionsHandler> ChatUnreadCountActionHandlers;

  virtual bool IsAnyChatUnread() const = 0;
  virtual Task<> LoadUnreadChatsCount() = 0;
};

}  // namespace client
