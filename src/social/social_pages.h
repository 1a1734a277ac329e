#pragma once

#include "client.h"
#include "data/player.h"
#include "engine/scene/component.h"
#include "util/action_handlers_container.h"

namespace client {

/// The chats page of the social tab.
class ChatsPage : public Component {
 public:
  /// Raised with true when a chat opens, and with false when the chat list is shown again.
  Event<bool> ChatShown;

  virtual bool IsChatListOpen() const = 0;
  virtual bool IsChatOpenWithPlayer(std::int64_t playerId) const = 0;
  virtual void OpenChat(const data::PlayerPublic& player) = 0;

  /// Closes the panel that is open in the chat, or else the chat itself. Returns false if no chat was open.
  virtual bool CloseChat() = 0;
};

/// The global chat page of the social tab.
class GlobalChatPage : public Component {};

class IChatUnreadCountActionsHandler {
 public:
  virtual ~IChatUnreadCountActionsHandler() = default;

  virtual void OnUnreadChatsCountUpdated(int unreadCount) = 0;
};

/// Provides the number of unread chats.
class IUnreadChats {
 public:
  virtual ~IUnreadChats() = default;

  ActionHandlersContainer<IChatUnreadCountActionsHandler> ChatUnreadCountActionHandlers;

  virtual bool IsAnyChatUnread() const = 0;
  virtual Task<> LoadUnreadChatsCount() = 0;
};

}  // namespace client
