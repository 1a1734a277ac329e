#include "table_invites_tab_controller.h"

#include "day_row.h"
#include "net/hubs/social_socket_actions.h"
#include "runtime/time_service.h"
#include "social/chats/chat_rows.h"
#include "table_invite_history_list_item.h"

namespace client {

void TableInvitesTabController::OnEnable() {
  _tableInvites->TableInvitesActionHandlers.Add(this);
  _socialSocketActions->NewsMissed.Add(this, &TableInvitesTabController::Load);
  Show({});
  _noResults->SetActive(false);
  _loader->SetActive(true);
  Start(Load());
}

void TableInvitesTabController::OnDisable() {
  _tableInvites->TableInvitesActionHandlers.Remove(this);
  _socialSocketActions->NewsMissed.Remove(this);
  _reading.Cancel();
  _loading.Cancel();
}

/// Of several at a time the last one counts. It tries until it succeeds, and what is there stays meanwhile.
Task<> TableInvitesTabController::Load() {
  constexpr double SecondsBetweenTries = 3;
  std::exchange(_loading, {}).Cancel();
  CancellationToken token = _loading;
  while (!co_await _tableInvites->LoadTableInvitesHistory().While(token)) {
    co_await Delay(SecondsBetweenTries, token);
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
  std::int64_t last = 0;
  for (const Item& item : history) {
    std::int64_t day = LocalDayOf(timeOf(item));
    if (item->LastInvite && day != last) {
      rows.push_back({.day = last = day});
    }
    rows.push_back({.item = item});
  }
  Show(std::move(rows));
  _noResults->SetActive(_rows.empty());
  if (!_rows.empty()) {
    Start(ReadAfterDelay());
  }
}

void TableInvitesTabController::Show(std::vector<Row> rows) {
  int shift = _list->ShiftOf(_rows, rows);
  _rows = std::move(rows);
  ShowRows(shift);
}

void TableInvitesTabController::ShowRows(int shift) {
  std::int64_t today = LocalDayOf(_timeService->ServerTimestampMs());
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
  std::vector<Row> rows = _rows;
  rows.insert(rows.begin() + (rows.empty() ? 0 : 1), {.item = item});
  _noResults->SetActive(false);
  Show(std::move(rows));
  Start(ReadAfterDelay());
}

void TableInvitesTabController::OnTableInviteHistoryItemDeleted(const Item& item) {
  std::vector<Row> rows = _rows;
  std::erase_if(rows, [&](const Row& row) { return row.item == item; });
  Show(std::move(rows));
}

}  // namespace client
