/*
 * Updates the dot when the unread count changes, if IUnreadChats is available.
 */
#include "chats_red_dot.h"

namespace client {

ChatsRedDot::ChatsRedDot() {
  if (_chats) {
    _chats->ChatUnreadCountActionHandlers.Add(this);
  }
}

}  // namespace client
