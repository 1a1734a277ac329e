#pragma once

#include "players/badge/player_info_component_with_profile_button.h"
#include "players/badge/status_indicator_component.h"
#include "room_setting_component.h"

namespace client {

/// A row that shows the last table invitation from another player. Has buttons to accept or reject it while it is
/// active.
class TableInviteHistoryListItem : public Component {
 public:
  using Item = std::shared_ptr<TableInviteHistoryItem>;

  TableInviteHistoryListItem();

  void Show(const Item& item);

 private:
  void ShowInvite(const TableInvite& invite);
  void ShowUnreadCount();
  void ShowButtons();

  Inject<TableInvitesService> _tableInvitesService;
  Child<PlayerInfoComponentWithProfileButton> _playerInfo{"player"};
  Child<StatusIndicatorComponent> _onlineIndicator{"online"};
  Child<RoomSettingComponent> _roomSetting{"room"};
  Child<Text> _timeText{"time"};
  Child<Node> _unreadBadge{"unread"};
  Child<Text> _unreadCounter{"unreadCount"};
  Child<Button> _rejectButton{"reject"};
  Child<Button> _acceptButton{"accept"};
  Child<States> _look{"look"};
  Item _item;
};

}  // namespace client
