#pragma once

#include "chat_messages_view.h"
#include "chats_table_tile_cell.h"
#include "chats_view_controller.h"
#include "social/social_pages.h"

namespace client {

/// The list of chats, or the one that the player has opened.
class ChatsTabController : public ChatsPage, public IChatTileActionHandler {
 public:
  void OnEnable() override;
  void OnDisable() override;

  bool IsChatListOpen() const override { return _list && _list->GetNode().IsShown() && !_list->IsSearching(); }
  bool IsChatOpenWithPlayer(std::int64_t playerId) const override;
  void OpenChat(const data::PlayerPublic& player) override;
  bool CloseChat() override;

 private:
  void ShowList(bool isShown);

  // They are made when they are first seen.
  Ref<ChatsViewController> _list;
  Ref<ChatMessagesView> _messages;
};

}  // namespace client
