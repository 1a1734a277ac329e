#include "table_invite_history_list_item.h"

#include "util/text_helper.h"

namespace client {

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

}  // namespace client
