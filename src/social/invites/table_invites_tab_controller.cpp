#include "table_invites_tab_controller.h"

#include "day_row.h"
#include "net/hubs/social_socket_actions.h"
#include "runtime/time_service.h"
#include "social/chats/chat_rows.h"
#include "table_invite_history_list_item.h"

namespace client {

void TableInvitesTabController::OnEnable() {
  _tableInvites->TableInvitesActionHandlers.Add(this);
  _socialSocketActions->ResyncNeeded.Add(this, &TableInvitesTabController::LoadHistory);
  SetRows({});
  _noResults->SetActive(false);
  _loader->SetActive(true);
  Start(LoadHistory());
}

void TableInvitesTabController::OnDisable() {
  _tableInvites->TableInvitesActionHandlers.Remove(this);
  _socialSocketActions->ResyncNeeded.Remove(this);
  _markReadCancellation.Cancel();
  _loadCancellation.Cancel();
}

/// Retries until it succeeds. Another call cancels this one.
Task<> TableInvitesTabController::LoadHistory() {
  constexpr double RetrySeconds = 3;
  std::exchange(_loadCancellation, {}).Cancel();
  CancellationToken token = _loadCancellation;
  while (!co_await _tableInvites->LoadTableInvitesHistory().WithCancellation(token)) {
    co_await Delay(RetrySeconds, token);
  }
  _loader->SetActive(false);
  ShowHistory();
}

void TableInvitesTabController::ShowHistory() {
  std::vector<Item> history;
  auto timeOf = [](const Item& item) { return item->LastInvite ? item->LastInvite->CreateDate : 0; };
  for (const Item& item : _tableInvites->GetTableInvitesHistory()) {
    history.insert(std::ranges::upper_bound(history, timeOf(item), std::greater(), timeOf), item);
  }
  std::vector<Row> rows;
  std::int64_t lastDay = 0;
  for (const Item& item : history) {
    std::int64_t day = LocalDayOf(timeOf(item));
    if (item->LastInvite && day != lastDay) {
      rows.push_back({.day = lastDay = day});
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
  int shift = _list->FindShift(_rows, rows);
  _rows = std::move(rows);
  ShowRows(shift);
}

void TableInvitesTabController::ShowRows(int shift) {
  std::int64_t today = LocalDayOf(_timeService->ServerTimestampMs());
  auto show = [this, today](std::size_t index) -> Component& {
    const Row& row = _rows[index];
    if (!row.item) {
      auto& day = _list->TakeRow<DayRow>();
      day.Show(row.day, today);
      return day;
    }
    auto& invite = _list->TakeRow<TableInviteHistoryListItem>();
    invite.Show(row.item);
    return invite;
  };
  _list->ShowRows(_rows.size(), std::move(show), shift);
}

Task<> TableInvitesTabController::MarkReadAfterDelay() {
  constexpr double ReadDelaySeconds = 1;
  LogInfo("TryReadTableInvitesAfterDelay");
  std::exchange(_markReadCancellation, {}).Cancel();
  co_await Delay(ReadDelaySeconds, _markReadCancellation);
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
  Start(MarkReadAfterDelay());
}

/// Inserts the invitation below the first date heading.
void TableInvitesTabController::OnTableInviteHistoryItemAdded(const Item& item) {
  std::vector<Row> rows = _rows;
  rows.insert(rows.begin() + (rows.empty() ? 0 : 1), {.item = item});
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
