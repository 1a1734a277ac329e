#include "table_invitation_dialog.h"

#include "runtime/iui_controller.h"
#include "social/friends/friends_service.h"

namespace client {

namespace {

constexpr int FriendsCountLimit = 30;
constexpr std::size_t LoadMoreFriendsOnIndexFromLast = 9;
constexpr double SecondsBetweenTries = 0.5;

}  // namespace

PlayerInviteTableCell::PlayerInviteTableCell() {
  _sendInviteButton->Clicked.Add(this, &PlayerInviteTableCell::SendInvite);
}

void PlayerInviteTableCell::OnEnable() {
  _invitesActions->PlayerInvitesHandlersContainer.Add(this);
  OnAnyInvitationStateUpdated();
}

void PlayerInviteTableCell::SetData(const data::PlayerPublic& player, bool openChatByClick) {
  PlayerTableCell::SetData(player, openChatByClick);
  _sendInviteButton->SetInteractable(true);
  OnAnyInvitationStateUpdated();
}

void PlayerInviteTableCell::OnAnyInvitationStateUpdated() {
  PlayerInvitationState state = _invitesActions->GetPlayerInvitationState(Player().Id);
  _inviteAnimator->Set("State", static_cast<float>(state));
  _sendInviteButton->GetNode().SetTouched(state == PlayerInvitationState::None);
}

/// The row may show somebody else by the time that the server answers.
Task<> PlayerInviteTableCell::SendInvite() {
  std::int64_t playerId = Player().Id;
  _sendInviteButton->SetInteractable(false);
  co_await _invitesActions->SendInvite(playerId);
  if (playerId == Player().Id) {
    _sendInviteButton->SetInteractable(true);
  }
}

TableInvitationDialog::TableInvitationDialog() {
  _listAdapter->SetCells<PlayerInviteTableCell>();
  _listAdapter->RowShown.Add(this, &TableInvitationDialog::OnRowShown);
}

Task<> TableInvitationDialog::LoadFriends() {
  _loader->SetActive(true);
  auto page = co_await _friendsService->LoadFriends(FriendsCountLimit, Lifetime());
  if (page.Success && !page.Item.empty()) {
    co_await _invitesActions->LoadRoomInvites();
  }
  _loader->SetActive(false);
  _noResults->SetActive(page.Success && page.Item.empty());
  _listAdapter->AddCategory({}, "ui.friend_invitations.separator.online", false);
  _listAdapter->AddCategory({}, "ui.friend_invitations.separator.offline", false);
  AddFriends(page.Item);
}

void TableInvitationDialog::AddFriends(const std::vector<data::PlayerFriendPublic>& friends) {
  PlayersListAdapter::Players online;
  PlayersListAdapter::Players offline;
  for (const data::PlayerFriendPublic& one : friends) {
    (one.IsOnline.value_or(false) ? online : offline).push_back(one);
  }
  _listAdapter->InsertAtStart(online);
  _listAdapter->InsertAtEnd(offline);
  _listAdapter->InitAndResetData();
}

void TableInvitationDialog::OnRowShown(std::size_t index) {
  std::size_t count = _listAdapter->Count();
  if (count - index == LoadMoreFriendsOnIndexFromLast && _countOnLoadMore != count) {
    _countOnLoadMore = count;
    Start(LoadMoreFriendsUntilSuccess());
  }
}

Task<> TableInvitationDialog::LoadMoreFriendsUntilSuccess() {
  auto page = co_await _friendsService->LoadMoreFriends(FriendsCountLimit, Lifetime());
  while (!page.Success) {
    co_await Delay(SecondsBetweenTries);
    page = co_await _friendsService->LoadMoreFriends(FriendsCountLimit, Lifetime());
  }
  if (!page.Item.empty()) {
    AddFriends(page.Item);
  }
}

InviteFriendsButton::InviteFriendsButton() {
  _button->Clicked.Add(this, [this] { _dialog = _uiController->PushScreen<TableInvitationDialog>(); });
}

void InviteFriendsButton::OnDestroy() {
  if (_dialog) {
    _dialog->Close();
  }
}

}  // namespace client
