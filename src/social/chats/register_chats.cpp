/*
 * Registers the views, components and services of the chats, the player search and the global chat
 * with a scope. Views and services have separate functions, so the caller decides when each group
 * is added.
 */
#include "register_chats.h"

#include "chat_message_bubble.h"
#include "chat_message_component.h"
#include "chat_message_gift.h"
#include "chat_message_smile.h"
#include "chats_tab_controller.h"
#include "clear_chat_dialog.h"
#include "friend_requests.h"
#include "messenger_screen.h"
#include "social/friends/player_from_search_table_cell.h"
#include "social/friends/search_players_controller.h"
#include "social/global_chat/global_chat_controller.h"
#include "social/global_chat/global_chat_message_component.h"
#include "social/global_chat/global_chat_rules_popup.h"
#include "social/global_chat/global_chat_service.h"
#include "social/global_chat/global_chat_tab.h"
#include "undo_popup.h"

namespace client {

void RegisterChatsViews(Scope& scope) {
  // These types go directly to the scope's Templates, while the views below go through
  // RegisterViews.
  scope.Get<Templates>()
      .RegisterComponents<ChatMenu, ChatMessageComponent, ChatsTabController, GlobalChatTab, MessagesInputComponent,
                          ReactionMessagesInputComponent, SearchFieldContainer, SearchPlayersController,
                          SmileCollectionMessage, TableInviteMessagesInputComponent>();
  RegisterViews<ChatMessageBubble, ChatMessageGift, ChatMessageSmile, ChatMessagesView, ChatsTableTileCell,
                ChatsViewController, ClearChatDialog, GlobalChatController, GlobalChatMessageComponent,
                GlobalChatRulesPopup, MessengerScreen, PlayerFromSearchTableCell, TableInviteSender, UndoPopup>(scope);
}

void RegisterChatsServices(Scope& scope) {
  // The same instance also serves those who ask for IUnreadChats, so they share its state with the
  // chat list.
  scope.Singleton<ChatsService>().As<IUnreadChats>();
  // Must be a single instance, so that leaving the chat list sends the rejections that were
  // started from any other place.
  scope.Singleton<FriendRequests>();
  scope.Singleton<GlobalChatService>();
}

}  // namespace client
