/*
 * Loads friends page by page into an online and an offline category, and keeps seats reserved
 * meanwhile. The first page also starts the reservation loop, and later pages are requested as the
 * player scrolls towards the end. Both paths add their friends through AddFriends, which needs the
 * two categories to exist.
 */
#include "table_invitation_dialog.h"

#include "player_invite_table_cell.h"
#include "social/friends/friends_service.h"
#include "util/task_helper.h"

namespace client {

namespace {

constexpr int FriendsCountLimit = 30;
constexpr std::size_t LoadMoreFriendsOnIndexFromLast = 9;
// These are positions in the adapter, so they must match the order of the AddCategory calls in
// LoadFriends.
constexpr std::size_t OnlineCategory = 0;
constexpr std::size_t OfflineCategory = 1;

}  // namespace

TableInvitationDialog::TableInvitationDialog() {
  _listAdapter->SetCellType<PlayerInviteTableCell>();
  _listAdapter->RowShown.Add(this, &TableInvitationDialog::OnRowShown);
}

Task<> TableInvitationDialog::LoadFriends() {
  constexpr bool OpenChatByClick = false;
  _loader->SetActive(true);
  auto page =
      co_await RetryUntilSuccess(*this, [this] { return _friendsService->LoadFriends(FriendsCountLimit, Lifetime()); });
  if (!page.Item.empty()) {
    // Awaited before any rows are added, because each row reads its invitation state when it is
    // filled.
    co_await _invitesActions->LoadRoomInvites();
    Start(ReserveSeatsWhileOpen());
  }
  _loader->SetActive(false);
  _noResults->SetActive(page.Item.empty());
  _listAdapter->AddCategory(/*players=*/{}, "ui.friend_invitations.separator.online", OpenChatByClick);
  _listAdapter->AddCategory(/*players=*/{}, "ui.friend_invitations.separator.offline", OpenChatByClick);
  AddFriends(page.Item);
}

/// Reserves the free seats while the dialog is open. Each request for the invitations reserves them for 20 seconds.
/// Sends the first one immediately, because LoadRoomInvites may have failed.
Task<> TableInvitationDialog::ReserveSeatsWhileOpen() {
  // Shorter than the 20 seconds of a reservation, which leaves about 5 seconds for a slow or
  // repeated request.
  constexpr double IntervalSeconds = 15;
  while (true) {
    co_await RetryUntilSuccess(*this, [this] { return _invitesActions->HoldSeats(); });
    co_await Delay(IntervalSeconds);
  }
}

void TableInvitationDialog::AddFriends(const std::vector<data::PlayerFriendPublic>& friends) {
  PlayersListAdapter::Players online;
  PlayersListAdapter::Players offline;
  for (const data::PlayerFriendPublic& player : friends) {
    // A friend whose status is missing is listed as offline.
    bool isOnline = player.IsOnline.value_or(false);
    PlayersListAdapter::Players& category = isOnline ? online : offline;
    category.push_back(player);
  }
  _listAdapter->InsertAtStart(online, OnlineCategory);  // also moves up those who have just come online
  _listAdapter->InsertAtEnd(offline, OfflineCategory);
  _listAdapter->InitAndResetData();
}

void TableInvitationDialog::OnRowShown(std::size_t index) {
  std::size_t count = _listAdapter->Count();
  // If Count() is 30, the row with index 21 triggers the load, since 30 - 21 = 9.
  bool isNearEnd = count - index == LoadMoreFriendsOnIndexFromLast;  // never true in shorter lists, which are complete
  bool hasRequestedMore = _countAtLastLoad == count;
  if (isNearEnd && !hasRequestedMore) {
    // Scrolling back over the same row finds the count unchanged and sends nothing. An empty page
    // also leaves it unchanged, which ends the loading.
    _countAtLastLoad = count;
    Start(LoadMoreFriendsUntilSuccess());
  }
}

// Has to retry by itself, because OnRowShown will not ask again for the same count.
Task<> TableInvitationDialog::LoadMoreFriendsUntilSuccess() {
  auto page = co_await RetryUntilSuccess(
      *this, [this] { return _friendsService->LoadMoreFriends(FriendsCountLimit, Lifetime()); });
  if (!page.Item.empty()) {
    AddFriends(page.Item);
  }
}

}  // namespace client
