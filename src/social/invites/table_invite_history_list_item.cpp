#include "table_invite_history_list_item.h"

#include "ui/widgets/busy.h"
#include "util/text_helper.h"

namespace client {

TableInviteHistoryListItem::TableInviteHistoryListItem() {
  _acceptButton->Clicked.Add(this, [this] { return _tableInvitesService->AcceptTableInvite(*_item->LastInvite); });
  _rejectButton->Clicked.Add(this,
                             [this] { return _tableInvitesService->RejectTableInvite(*_item->LastInvite, true); });
}

void TableInviteHistoryListItem::Show(const Item& item) {
  _item = item;
  ShowButtons();
  if (item->LastInvite) {
    ShowInvite(*item->LastInvite);
  } else {
    _playerInfo->SetPlayer({.Name = "Error!"});
  }
  ShowUnread();
}

void TableInviteHistoryListItem::ShowButtons() {
  bool canAnswer = _item->IsActive() && !_item->IsDeclined;
  _acceptButton->SetInteractable(canAnswer);
  _rejectButton->SetInteractable(canAnswer);
  ShowWaiting(*_rejectButton, _item->IsDeclined);
  _look->ApplyItems(_item->IsActive() ? "Active" : "Inactive");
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

}  // namespace client
