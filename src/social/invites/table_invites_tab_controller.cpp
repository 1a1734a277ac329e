/*
 * Turns the loaded invitation history into rows of invitations under date headings, and follows
 * changes to it while the tab is enabled. LoadHistory() rebuilds all rows from the service, while
 * the item callbacks edit the current ones. Changes to the set of rows go through SetRows(), which
 * keeps _rows and the visible list in step.
 */
#include "table_invites_tab_controller.h"

#include <map>

#include "day_row.h"
#include "net/hubs/social_socket_actions.h"
#include "runtime/time_service.h"
#include "social/chats/chat_rows.h"
#include "table_invite_history_list_item.h"

namespace client {

void TableInvitesTabController::OnEnable() {
  _tableInvites->TableInvitesActionHandlers.Add(this);
  _socialSocketActions->ResyncNeeded.Add(this, &TableInvitesTabController::LoadHistory);
  // Drops the rows from the last time the tab was open, so that old invitations are not shown
  // beside the loader.
  SetRows({});
  _noResults->SetActive(false);
  _loader->SetActive(true);
  Start(LoadHistory());
}

void TableInvitesTabController::OnDisable() {
  _tableInvites->TableInvitesActionHandlers.Remove(this);
  _socialSocketActions->ResyncNeeded.Remove(this);
  // Otherwise a delay that is still running could mark invitations as read after the tab has
  // closed.
  _markReadCancellation.CancelPending();
  _loadCancellation.CancelPending();
}

/// Calling it again cancels the previous call.
Task<> TableInvitesTabController::LoadHistory() {
  _loadCancellation.CancelPending();
  // The loader stays visible until a load succeeds. A resync does not show it again, so the
  // current rows remain until the new ones are ready.
  co_await RetryUntilSuccess(
      *this, [this] { return _tableInvites->LoadTableInvitesHistory(); }, _loadCancellation.Token());
  _loader->SetActive(false);
  ShowHistory();
}

void TableInvitesTabController::ShowHistory() {
  // A multimap keeps invitations that have the same date. Items without an invitation get the key
  // 0, which puts them last.
  std::multimap<std::int64_t, Item, std::greater<>> newestFirst;
  for (const Item& item : _tableInvites->GetTableInvitesHistory()) {
    newestFirst.emplace(item->LastInvite ? item->LastInvite->CreateDate : 0, item);
  }
  std::vector<Row> rows;
  std::int64_t lastDay = 0;
  for (const auto& [timestamp, item] : newestFirst) {
    std::int64_t day = LocalDayOf(timestamp);
    // Invitations from days 20, 20 and 19 give heading 20, two items, heading 19 and one item. An
    // item without an invitation gets no heading.
    if (item->LastInvite && day != lastDay) {
      rows.push_back({.day = day});
      lastDay = day;
    }
    rows.push_back({.item = item});
  }
  SetRows(std::move(rows));
  _noResults->SetActive(_rows.empty());
  if (!_rows.empty()) {
    Start(MarkReadAfterDelay());
  }
}

void TableInvitesTabController::SetRows(std::vector<Row> rows) {
  // Must come before the assignment, because it compares the old rows with the new ones.
  int rowsAddedAbove = _list->CountItemsAddedAbove(_rows, rows);
  _rows = std::move(rows);
  ShowRows(rowsAddedAbove);
}

void TableInvitesTabController::ShowRows(int rowsAddedAbove) {
  std::int64_t today = LocalDayOf(_timeService->ServerTimestampMs());
  _list->ShowRows(
      _rows.size(), [this, today](std::size_t index) -> Component& { return ShowRow(_rows[index], today); },
      rowsAddedAbove);
}

Component& TableInvitesTabController::ShowRow(const Row& row, std::int64_t today) {
  if (row.item) {
    auto& invite = _list->TakeRow<TableInviteHistoryListItem>();
    invite.Show(row.item);
    return invite;
  }
  auto& date = _list->TakeRow<DayRow>();
  date.Show(row.day, today);
  return date;
}

Task<> TableInvitesTabController::MarkReadAfterDelay() {
  constexpr double ReadDelaySeconds = 1;
  LogInfo("TryReadTableInvitesAfterDelay");
  // Each call restarts the delay, so updates at 0 and 0.6 seconds lead to one check, at 1.6
  // seconds.
  _markReadCancellation.CancelPending();
  co_await Delay(ReadDelaySeconds, _markReadCancellation.Token());
  bool isAnyUnread = std::ranges::any_of(_rows, [](const Row& row) { return row.item && row.item->UnreadCount > 0; });
  if (isAnyUnread) {
    co_await _tableInvites->ReadAllTableInvites();
    ShowRows();
  }
}

void TableInvitesTabController::OnTableInviteHistoryItemUpdated(const Item& item) {
  // Compares pointers, which works because an item remains the same object until it is deleted.
  auto found = std::ranges::find(_rows, item, &Row::item);
  if (found == _rows.end()) {
    return;
  }
  if (auto* row = _list->Find<TableInviteHistoryListItem>(found - _rows.begin())) {
    row->Show(item);
  }
  Start(MarkReadAfterDelay());
}

/// Adds the item below the first date, even if that is not today. The dates are only updated when the list reloads.
void TableInvitesTabController::OnTableInviteHistoryItemAdded(const Item& item) {
  // Edits a copy, because SetRows() still needs the old rows for its comparison.
  std::vector<Row> rows = _rows;
  auto belowFirstDate = rows.empty() ? rows.begin() : rows.begin() + 1;
  rows.insert(belowFirstDate, {.item = item});
  _noResults->SetActive(false);
  SetRows(std::move(rows));
  Start(MarkReadAfterDelay());
}

void TableInvitesTabController::OnTableInviteHistoryItemDeleted(const Item& item) {
  std::vector<Row> rows = _rows;
  std::erase_if(rows, [&](const Row& row) { return row.item == item; });
  SetRows(std::move(rows));
}

}  // namespace client
