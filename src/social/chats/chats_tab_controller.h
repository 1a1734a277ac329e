/*
 * Declares the chats page, which switches between a list and a message view and lets list rows
 * open chats through IChatTileActionHandler.
 */
#pragma once

#include "chat_messages_view.h"
#include "chats_table_tile_cell.h"
#include "chats_view_controller.h"
#include "social/social_pages.h"

namespace client {

/// Shows the chat list or the open chat.
class ChatsTabController : public ChatsPage, public IChatTileActionHandler {
 public:
  void OnEnable() override;
  void OnDisable() override;

  // False during a search too, even though the list's node is still shown.
  bool IsChatListOpen() const override { return _list && _list->GetNode().IsShown() && !_list->IsSearchSelected(); }
  bool IsChatOpenWithPlayer(std::int64_t playerId) const override;
  void OpenChat(const data::PlayerPublic& player) override;
  // Returns false if there was no active chat to close.
  bool CloseChat() override;

 private:
  void SetListVisible(bool isVisible);

  // Created when first shown.
  WeakRef<ChatsViewController> _list;
  WeakRef<ChatMessagesView> _messages;
};

}  // namespace client
