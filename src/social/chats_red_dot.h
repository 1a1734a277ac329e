#pragma once

#include "social_pages.h"
#include "ui/widgets/red_dot.h"

namespace client {

/// The red dot that indicates unread chats.
class ChatsRedDot : public RedDot, public IChatUnreadCountActionsHandler {
 public:
  ChatsRedDot();

  void OnUnreadChatsCountUpdated(int) override { UpdateState(); }

 private:
  bool GetIsVisible() const override { return _chats && _chats->IsAnyChatUnread(); }

  InjectOptional<IUnreadChats> _chats;
};

}  // namespace client
