#include "register_social.h"

#include "friends/friends_service.h"
#include "friends/players_list_adapter.h"
#include "friends/social_service.h"
#include "gifts/gifted_gift_component.h"
#include "gifts/gifts_service.h"
#include "invites/table_invites_tab_controller.h"
#include "player_chats.h"
#include "toasts/chat_message_social_notification_popup.h"
#include "toasts/friendship_toasts.h"
#include "toasts/table_invite_social_notification_popup.h"
#include "toasts/technical_works_social_notification_popup.h"

namespace client {

void RegisterSocialViews(Scope& scope) {
  scope.Get<Templates>()
      .Add<ChatsRedDot, GiftComponent, PlayersListAdapter, RoomSettingComponent, SocialNotificationFrame, SocialTab,
           SocialTabRedDot, TableInvitesRedDot, TableInvitesTabController>();
  RegisterViews<ChatMessageSocialNotificationPopup, DayRow, FriendCellGroupCategory,
                FriendInviteAcceptedSocialNotificationPopup, FriendInviteProposedSocialNotificationPopup,
                FriendInviteRejectedSocialNotificationPopup, GiftedGiftComponent, TableInviteHistoryListItem,
                TableInviteSocialNotificationPopup, TechnicalWorksSocialNotificationPopup>(scope);
}

void RegisterSocialServices(Scope& scope, Game game) {
  if (game == Game::Domino) {
    scope.Singleton<TableInvitesServiceOf<data::DominoGame>>().As<TableInvitesService>();
  } else {
    scope.Singleton<TableInvitesServiceOf<data::QuarnGame>>().As<TableInvitesService>();
  }
  scope.Singleton<SocialService>();
  scope.Singleton<FriendsService>();
  scope.Singleton<GiftsService>();
  scope.Singleton<PlayerChats>().As<IPlayerChats>();
}

}  // namespace client
