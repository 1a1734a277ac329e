/*
 * Adds the social features to a scope, in separate functions for the views, the services and the
 * parts used in a room. Views go into the Templates of the scope or through RegisterViews(), while
 * services become singletons that other classes receive by injection. The chats have their own
 * registration functions, which are called from here. Some services are registered under a base
 * type, so that the classes that use them don't depend on the implementation.
 */
#include "register_social.h"

#include "chats/register_chats.h"
#include "chats_red_dot.h"
#include "friends/analytic_social_actions_handler.h"
#include "friends/friend_cell_group_category.h"
#include "friends/friends_service.h"
#include "friends/public_profile_friendship_buttons.h"
#include "gifts/gift_shop_group_component.h"
#include "gifts/gift_shop_screen.h"
#include "gifts/gifts_screen.h"
#include "gifts/gifts_service.h"
#include "gifts/shop_gift_component.h"
#include "invites/day_row.h"
#include "invites/invite_friends_button.h"
#include "invites/player_invite_table_cell.h"
#include "invites/table_invitation_dialog.h"
#include "invites/table_invite_history_list_item.h"
#include "invites/table_invites_tab_controller.h"
#include "player_chats.h"
#include "push_notifications_ui_navigator.h"
#include "runtime/visit_game.h"
#include "social_application_focus_watcher.h"
#include "table_invites_red_dot.h"
#include "toasts/chat_message_social_notification_popup.h"
#include "toasts/friend_invite_accepted_social_notification_popup.h"
#include "toasts/friend_invite_proposed_social_notification_popup.h"
#include "toasts/friend_invite_rejected_social_notification_popup.h"
#include "toasts/table_invite_social_notification_popup.h"
#include "toasts/technical_works_social_notification_popup.h"

namespace client {

void RegisterSocialViews(Scope& scope) {
  RegisterChatsViews(scope);
  // Templates is taken from the scope, so it has to be available there before this function is
  // called.
  scope.Get<Templates>()
      .RegisterComponents<ChatsRedDot, GiftComponent, PlayersListAdapter, PublicProfileFriendshipButtons,
                          RoomSettingComponent, ToastFrame, ToastTimer, SocialTab, SocialTabRedDot, TableInvitesRedDot,
                          TableInvitesTabController>();
  RegisterViews<ChatMessageSocialNotificationPopup, DayRow, FriendCellGroupCategory,
                FriendInviteAcceptedSocialNotificationPopup, FriendInviteProposedSocialNotificationPopup,
                FriendInviteRejectedSocialNotificationPopup, GiftedGiftComponent, GiftShopGroupComponent,
                GiftShopScreen, GiftsScreen, ShopGiftComponent, TableInviteHistoryListItem,
                TableInviteSocialNotificationPopup, TechnicalWorksSocialNotificationPopup>(scope);
}

void RegisterSocialServices(Scope& scope) {
  // Only the type of the argument matters: it selects the invitation service for the game.
  // SocialTab and the red dots inject the base type TableInvitesService, so they work with
  // whichever game was chosen.
  VisitGame(scope, [&]<class Game>(Game) {
    // The "template" keyword is required, because the type that Singleton() returns depends on
    // Game.
    scope.Singleton<TableInvitesServiceOf<Game>>().template As<TableInvitesService>();
  });
  scope.Singleton<SocialService>();
  scope.Singleton<SocialApplicationFocusWatcher>();
  scope.Singleton<AnalyticSocialActionsHandler>();
  RegisterChatsServices(scope);
  scope.Singleton<FriendsService>();
  scope.Singleton<GiftsService>();
  // The toasts inject IPlayerChats to open a chat when tapped, and get PlayerChats through this
  // line.
  scope.Singleton<PlayerChats>().As<IPlayerChats>();
  scope.Singleton<PushNotificationsUINavigator>();
}

void RegisterSocialInRoom(Scope& scope) {
  scope.Get<Templates>().RegisterComponents<InviteFriendsButton>();
  RegisterViews<PlayerInviteTableCell, TableInvitationDialog>(scope);
}

}  // namespace client
