#include "table_invitation_dialog.h"

#include "player_invite_table_cell.h"
#include "social/friends/friends_service.h"
#include "util/task_helper.h"

namespace client {

namespace {

constexpr int FriendsCountLimit = 30;
constexpr std::size_t LoadMoreFriendsOnIndexFromLast = 9;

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
    co_await _invitesActions->LoadRoomInvites();
    Start(KeepSeatsFree());
  }
  _loader->SetActive(false);
  _noResults->SetActive(page.Item.empty());
  _listAdapter->AddCategory(/*players=*/{}, "ui.friend_invitations.separator.online", OpenChatByClick);
  _listAdapter->AddCategory(/*players=*/{}, "ui.friend_invitations.separator.offline", OpenChatByClick);
  AddFriends(page.Item);
}

/// The server keeps the free seats for friends for 20 seconds after each request for the invitations. Sends the first
/// one immediately, because LoadRoomInvites may have failed.
Task<> TableInvitationDialog::KeepSeatsFree() {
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
    bool isOnline = player.IsOnline.value_or(false);
    PlayersListAdapter::Players& category = isOnline ? online : offline;
    category.push_back(player);
  }
  _listAdapter->InsertAtStart(online);
  _listAdapter->InsertAtEnd(offline);
  _listAdapter->InitAndResetData();
}

void TableInvitationDialog::OnRowShown(std::size_t index) {
  std::size_t count = _listAdapter->Count();
  bool isNearEnd = count - index == LoadMoreFriendsOnIndexFromLast;  // RowShown does not skip any index
  bool hasRequestedMore = _countAtLastLoad == count;
  if (isNearEnd && !hasRequestedMore) {
    _countAtLastLoad = count;
    Start(LoadMoreFriendsUntilSuccess());
  }
}

Task<> TableInvitationDialog::LoadMoreFriendsUntilSuccess() {
  auto page = co_await RetryUntilSuccess(
      *this, [this] { return _friendsService->LoadMoreFriends(FriendsCountLimit, Lifetime()); });
  if (!page.Item.empty()) {
    AddFriends(page.Item);
  }
}

}  // namespace client
