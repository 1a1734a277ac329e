/*
 * Fills a reusable row from a shared history item and sends the player's answer to the invites
 * service. Show stores the item first, because the other methods and the button handlers read it
 * from there. The buttons follow the item's state, so a pending rejection blocks both answers.
 */
#include "table_invite_history_list_item.h"

#include "engine/scene/stage.h"
#include "ui/widgets/busy_guard.h"
#include "util/text_helper.h"

namespace client {

TableInviteHistoryListItem::TableInviteHistoryListItem() {
  // The item is read at the moment of the click, so a reused row answers the invitation it shows
  // now.
  _acceptButton->Clicked.Add(this, [this] { return _tableInvitesService->AcceptTableInvite(*_item->LastInvite); });
  _rejectButton->Clicked.Add(
      this, [this] { return _tableInvitesService->RejectTableInvite(*_item->LastInvite, /*isPermanent=*/true); });
}

void TableInviteHistoryListItem::Show(const Item& item) {
  // This compares pointers, so showing the same item again does not interrupt a tap.
  if (_item != item) {
    GetStage().GetPointerInput().CancelInput(GetNode());  // a tap on the previous invitation must not answer this one
  }
  _item = item;
  ShowButtons();
  if (item->LastInvite) {
    ShowInvite(*item->LastInvite);
  } else {
    _playerInfo->SetPlayer({.Name = "Error!"});
  }
  ShowUnreadCount();
}

void TableInviteHistoryListItem::ShowButtons() {
  bool canAnswer = _item->IsActive() && !_item->IsBeingRejected;
  _acceptButton->SetInteractable(canAnswer);
  _rejectButton->SetInteractable(canAnswer);
  ShowBusy(*_rejectButton, _item->IsBeingRejected);
  _look->ApplyItems(_item->IsActive() ? "Active" : "Inactive");
}

void TableInviteHistoryListItem::ShowInvite(const TableInvite& invite) {
  // CreateDate is in milliseconds, while the formatter takes seconds.
  _timeText->SetText(FormatLocalDate(invite.CreateDate / 1000, "%H:%M"));
  _roomSetting->Show(invite);
  _playerInfo->SetPlayer(invite.PlayerPublic);
  _onlineIndicator->SetOnlineStatus(invite.PlayerPublic.IsOnline);
}

void TableInviteHistoryListItem::ShowUnreadCount() {
  _unreadBadge->SetActive(_item->UnreadCount > 0);
  _unreadCounter->SetText(std::to_string(_item->UnreadCount));
}

}  // namespace client
