#pragma once

#include "social_pages.h"
#include "ui/widgets/red_dot.h"

namespace client {

/// Says that there are messages that the player has not read.
class ChatsRedDot : public RedDot, public IChatUnreadCountActionsHandler {
 public:
  ChatsRedDot();

  void OnUnreadChatsCountUpdated(int) override { UpdateState(); }

 private:
  bool GetIsVisible() const override { return _chats && _chats->IsAnyChatUnread(); }

  InjectIfAny<IUnreadChats> _chats;
};

}  // namespace client
