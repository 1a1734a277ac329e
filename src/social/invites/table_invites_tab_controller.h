#pragma once

#include "engine/ui/list.h"
#include "profile/badge/player_info_component_with_profile_button.h"
#include "profile/badge/status_indicator_component.h"
#include "room_setting_component.h"
#include "ui/widgets/localized_text.h"

namespace client {

class SocialSocketActions;
class TimeService;

/// A day above what has happened on it.
class DayRow : public Component {
 public:
  // Since 1970. Without `namesYesterday` only today has a name, and all other days are dates.
  void Show(std::int64_t day, std::int64_t today, bool namesYesterday = true);

 private:
  Child<LocalizedText> _text{"text"};
};

/// The last invitation of a player, who waits for an answer or does no more.
class TableInviteHistoryListItem : public Component {
 public:
  using Item = std::shared_ptr<TableInviteHistoryItem>;

  TableInviteHistoryListItem();

  void Show(const Item& item);

 private:
  void ShowInvite(const TableInvite& invite);
  void ShowUnread();
  void EnableButtons(bool isEnabled);

  /// Lets the buttons be until it is over. `answer` tells whether it has worked.
  Task<> Answer(Task<bool> answer);

  Inject<TableInvitesService> _tableInvitesService;
  Child<PlayerInfoComponentWithProfileButton> _playerInfo{"player"};
  Child<StatusIndicatorComponent> _online{"online"};
  Child<RoomSettingComponent> _roomSetting{"room"};
  Child<Text> _timeText{"time"};
  Child<Node> _unread{"unread"};
  Child<Text> _unreadCounter{"unreadCount"};
  Child<Button> _rejectButton{"reject"};
  Child<Button> _acceptButton{"accept"};
  Child<States> _look{"look"};
  Item _item;
};

/// The page with the invitations to tables, the newest first. What is new counts as read when the player has had a
/// moment to see it.
class TableInvitesTabController : public Component, public ITableInvitesActionsHandler {
 public:
  void OnEnable() override;
  void OnDisable() override;

  void OnTableInviteHistoryItemUpdated(const Item& item) override;
  void OnTableInviteHistoryItemAdded(const Item& item) override;
  void OnTableInviteHistoryItemDeleted(const Item& item) override;

 private:
  /// An invitation or, without one, a day.
  struct Row {
    Item item;
    std::int64_t day = 0;

    bool operator==(const Row&) const = default;
  };

  Task<> Load();
  Task<> LoadSoon();
  void ShowHistory();
  void ShowRows(int shift = 0);
  Task<> ReadAfterDelay();

  Inject<TableInvitesService> _tableInvites;
  Inject<SocialSocketActions> _socialSocketActions;
  Inject<TimeService> _timeService;
  Child<List> _list{"invites"};
  Child<Node> _loader{"loader"};
  Child<Node> _noResults{"noResults"};
  std::vector<Row> _rows;
  CancellationSource _reading;
  CancellationSource _loading;
};

}  // namespace client
