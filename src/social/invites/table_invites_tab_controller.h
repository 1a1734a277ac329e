#pragma once

#include "engine/ui/list.h"
#include "players/badge/player_info_component_with_profile_button.h"
#include "room_setting_component.h"

namespace client {

class SocialSocketActions;
class TimeService;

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
