#include "table_invites_tab_controller.h"

#include "day_row.h"
#include "net/hubs/social_socket_actions.h"
#include "runtime/time_service.h"
#include "table_invite_history_list_item.h"

namespace client {

void TableInvitesTabController::OnEnable() {
  _tableInvites->TableInvitesActionHandlers.Add(this);
  _socialSocketActions->NewsMissed.Add(this, &TableInvitesTabController::Load);
  Start(Load());
}

void TableInvitesTabController::OnDisable() {
  _tableInvites->TableInvitesActionHandlers.Remove(this);
  _socialSocketActions->NewsMissed.Remove(this);
  _reading.Cancel();
  _loading.Cancel();
}

/// Of several at a time the last one counts.
Task<> TableInvitesTabController::Load() {
  std::exchange(_loading, {}).Cancel();
  CancellationToken isOld = _loading;
  _rows.clear();
  ShowRows();
  _noResults->SetActive(false);
  _loader->SetActive(true);
  co_await _tableInvites->LoadTableInvitesHistory();
  if (!isOld.IsCancelled()) {
    _loader->SetActive(false);
    ShowHistory();
  }
}

void TableInvitesTabController::ShowHistory() {
  std::vector<Item> history;
  auto timeOf = [](const Item& item) { return item->LastInvite ? item->LastInvite->CreateDate : 0; };
  for (const Item& item : _tableInvites->GetTableInvitesHistory()) {
    history.insert(std::ranges::upper_bound(history, timeOf(item), std::greater(), timeOf), item);
  }
  _rows.clear();
  std::int64_t last = 0;
  for (const Item& item : history) {
    std::int64_t day = timeOf(item) / DayRow::Milliseconds;
    if (item->LastInvite && day != last) {
      _rows.push_back({.day = last = day});
    }
    _rows.push_back({.item = item});
  }
  ShowRows();
  _noResults->SetActive(_rows.empty());
  if (!_rows.empty()) {
    _list->JumpTo(0);
    Start(ReadAfterDelay());
  }
}

void TableInvitesTabController::ShowRows(int shift) {
  std::int64_t today = _timeService->ServerTimestampMs() / DayRow::Milliseconds;
  auto show = [this, today](std::size_t index) -> Component& {
    const Row& row = _rows[index];
    if (!row.item) {
      auto& day = _list->Take<DayRow>();
      day.Show(row.day, today);
      return day;
    }
    auto& invite = _list->Take<TableInviteHistoryListItem>();
    invite.Show(row.item);
    return invite;
  };
  _list->ShowRows(_rows.size(), std::move(show), shift);
}

Task<> TableInvitesTabController::ReadAfterDelay() {
  constexpr double SecondsToSee = 1;
  LogInfo("TryReadTableInvitesAfterDelay");
  std::exchange(_reading, {}).Cancel();
  co_await Delay(SecondsToSee, _reading);
  bool isAnyUnread = std::ranges::any_of(_rows, [](const Row& row) { return row.item && row.item->UnreadCount > 0; });
  if (isAnyUnread) {
    co_await _tableInvites->ReadAllTableInvites();
    ShowRows();
  }
}

void TableInvitesTabController::OnTableInviteHistoryItemUpdated(const Item& item) {
  auto found = std::ranges::find(_rows, item, &Row::item);
  if (found == _rows.end()) {
    return;
  }
  if (auto* row = _list->Find<TableInviteHistoryListItem>(found - _rows.begin())) {
    row->Show(item);
  }
  Start(ReadAfterDelay());
}

/// Below the first day.
void TableInvitesTabController::OnTableInviteHistoryItemAdded(const Item& item) {
  _rows.insert(_rows.begin() + (_rows.empty() ? 0 : 1), {.item = item});
  _noResults->SetActive(false);
  ShowRows();
  Start(ReadAfterDelay());
}

void TableInvitesTabController::OnTableInviteHistoryItemDeleted(const Item& item) {
  std::erase_if(_rows, [&](const Row& row) { return row.item == item; });
  ShowRows();
}

}  // namespace client
