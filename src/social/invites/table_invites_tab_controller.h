#pragma once

#include "engine/ui/list.h"
#include "players/badge/player_info_component_with_profile_button.h"
#include "room_setting_component.h"

namespace client {

class SocialSocketActions;
class TimeService;

/// The list of table invitations, newest first. Marks new ones as read after they have been visible for a moment.
class TableInvitesTabController : public Component, public ITableInvitesActionsHandler {
 public:
  void OnEnable() override;
  void OnDisable() override;

  void OnTableInviteHistoryItemUpdated(const Item& item) override;
  void OnTableInviteHistoryItemAdded(const Item& item) override;
  void OnTableInviteHistoryItemDeleted(const Item& item) override;

 private:
  /// An invitation, or a date heading if `item` is null.
  struct Row {
    Item item;
    std::int64_t day = 0;

    bool operator==(const Row&) const = default;
  };

  Task<> LoadHistory();
  void ShowHistory();
  void SetRows(std::vector<Row> rows);
  void ShowRows(int rowsAddedAbove = 0);
  Component& ShowRow(const Row& row, std::int64_t today);
  Task<> MarkReadAfterDelay();

  Inject<TableInvitesService> _tableInvites;
  Inject<SocialSocketActions> _socialSocketActions;
  Inject<TimeService> _timeService;
  Child<List> _list{"invites"};
  Child<Node> _loader{"loader"};
  Child<Node> _noResults{"noResults"};
  std::vector<Row> _rows;
  CancellationScope _markReadCancellation;
  CancellationScope _loadCancellation;
};

}  // namespace client
