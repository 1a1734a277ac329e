#include "table_invites_tab_controller.h"

#include "net/hubs/social_socket_actions.h"
#include "runtime/time_service.h"
#include "util/task_helper.h"

namespace client {

namespace {

constexpr std::int64_t MillisecondsPerDay = 24 * 60 * 60 * 1000;

}  // namespace

void DayRow::Show(std::int64_t day, std::int64_t today, bool namesYesterday) {
  if (day == today) {
    _text->SetText("ui.invites.caption.today");
  } else if (namesYesterday && day == today - 1) {
    _text->SetText("ui.invites.caption.yesterday");
  } else {
    _text->SetTextRaw(ToUtcDate(day * MillisecondsPerDay / 1000, "%d.%m.%Y"));
  }
}

TableInviteHistoryListItem::TableInviteHistoryListItem() {
  _acceptButton->Clicked.Add(this,
                             [this] { return Answer(_tableInvitesService->AcceptTableInvite(*_item->LastInvite)); });
  _rejectButton->Clicked.Add(
      this, [this] { return Answer(_tableInvitesService->RejectTableInvite(*_item->LastInvite, true)); });
}

void TableInviteHistoryListItem::Show(const Item& item) {
  _item = item;
  EnableButtons(item->IsActive());
  if (item->LastInvite) {
    ShowInvite(*item->LastInvite);
  } else {
    _playerInfo->SetPlayer({.Name = "Error!"});
  }
  ShowUnread();
}

void TableInviteHistoryListItem::ShowInvite(const TableInvite& invite) {
  _timeText->SetText(ToLocalDate(invite.CreateDate / 1000, "%H:%M"));
  _roomSetting->Show(invite);
  _playerInfo->SetPlayer(invite.PlayerPublic);
  _online->SetOnlineStatus(invite.PlayerPublic.IsOnline);
}

void TableInviteHistoryListItem::ShowUnread() {
  _unread->SetActive(_item->UnreadCount > 0);
  _unreadCounter->SetText(std::to_string(_item->UnreadCount));
}

void TableInviteHistoryListItem::EnableButtons(bool isEnabled) {
  _acceptButton->SetInteractable(isEnabled);
  _rejectButton->SetInteractable(isEnabled);
  _look->ApplyItems(isEnabled ? "Active" : "Inactive");
}

/// The row may have been given another invitation by the time that the server answers.
Task<> TableInviteHistoryListItem::Answer(Task<bool> answer) {
  Item item = _item;
  EnableButtons(false);
  bool hasWorked = co_await std::move(answer);
  if (item == _item) {
    ShowUnread();
    EnableButtons(!hasWorked && item->IsActive());
  }
}

void TableInvitesTabController::OnEnable() {
  _tableInvites->TableInvitesActionHandlers.Add(this);
  _socialSocketActions->Reconnected.Add(this, &TableInvitesTabController::LoadSoon);
  Start(Load());
}

void TableInvitesTabController::OnDisable() {
  _tableInvites->TableInvitesActionHandlers.Remove(this);
  _socialSocketActions->Reconnected.Remove(this);
  _reading.Cancel();
  _loading.Cancel();
}

Task<> TableInvitesTabController::LoadSoon() {
  co_await DelayAfterReconnect();
  if (GetNode().IsShown()) {
    co_await Load();
  }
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
    std::int64_t day = timeOf(item) / MillisecondsPerDay;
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
  std::int64_t today = _timeService->ServerTimestampMs() / MillisecondsPerDay;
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
