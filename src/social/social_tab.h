#pragma once

#include "invites/table_invites_service.h"
#include "social_pages.h"
#include "ui/framework/lobby_tab.h"
#include "ui/widgets/red_dot.h"
#include "ui/widgets/tabs_controller.h"

namespace client {

class AnalService;

/// Where players talk, and see who wants to play with them.
class SocialTab : public LobbyTab {
 public:
  SocialTab();

  /// Begins with the page on which there is most to do.
  void OnEnable() override;

  bool HandleBackButton() override;

  bool IsChatListOpen() const;
  bool IsChatOpenWithPlayer(std::int64_t playerId) const;
  bool IsTableInvitesTabOpen() const;

  void OpenChatsTab() { _tabs->TrySelectTab<ChatsPage>(); }
  void OpenTableInvitesTab();
  void OpenChatWithPlayer(const data::PlayerPublic& player);

 private:
  void OnChatShown(bool isShown);

  Inject<AnalService> _analService;
  Inject<TableInvitesService> _tableInvites;
  InjectIfAny<IUnreadChats> _chats;
  Child<TabsController> _tabs{"tabs"};
  Child<Node> _tabButtons{"tabButtons"};
};

/// Says that there is something new on any page of the tab.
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
  InjectIfAny<IUnreadChats> _chats;
};

}  // namespace client
