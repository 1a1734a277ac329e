#pragma once

#include "invites/table_invites_service.h"
#include "social_pages.h"
#include "ui/framework/lobby_tab.h"
#include "ui/widgets/red_dot.h"
#include "ui/widgets/tabs_controller.h"

namespace client {

class AnalService;

/// The lobby tab that contains chats and table invitations.
class SocialTab : public LobbyTab {
 public:
  SocialTab();

  /// Opens the page with new invitations or unread chats, if there are any.
  void OnEnable() override;

  bool HandleBackButton() override;

  bool IsChatListOpen() const;
  bool IsChatOpenWithPlayer(std::int64_t playerId) const;
  bool IsTableInvitesTabOpen() const;

  void OpenChatsTab() { _tabs->TrySelectTab<ChatsPage>(); }
  void OpenTableInvitesTab();
  void OpenChatWithPlayer(const data::PlayerPublic& player);

 private:
  void OpenMostRelevantPage();
  void UpdateHeader(bool isChatShown);
  bool CloseSmilePicker();

  Inject<AnalService> _analytics;
  Inject<TableInvitesService> _tableInvites;
  InjectOptional<IUnreadChats> _chats;
  Child<TabsController> _tabs{"tabs"};
  Child<Node> _tabButtons{"tabButtons"};
};

/// The red dot on the social tab that indicates unread chats and invitations.
class SocialTabRedDot : public RedDot,
                        public ITableInvitesUnreadCountActionsHandler,
                        public IChatUnreadCountActionsHandler {
 public:
  SocialTabRedDot();

  void OnTableInvitesUnreadCountUpdated(int) override { UpdateState(); }
  void OnUnreadChatsCountUpdated(int) override { UpdateState(); }

 private:
  bool GetIsVisible() const override;

  Inject<TableInvitesService> _tableInvites;
  InjectOptional<IUnreadChats> _chats;
};

}  // namespace client
