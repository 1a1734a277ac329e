#include "table_invite_social_notification_popup.h"

#include "room/room_state_service.h"
#include "runtime/igame_room_actions.h"
#include "runtime/igame_screen.h"
#include "social/social_tab.h"

namespace client {

void TableInviteSocialNotificationPopup::Initialize(const TableInvite& invite) {
  _tableInviteData = invite;
  _player->SetPlayer(invite.PlayerPublic);
  _room->Show(invite);
  _rejectButton->Clicked.Add(this, &TableInviteSocialNotificationPopup::Close);  // the player can still accept later
  _acceptButton->Clicked.Add(this, &TableInviteSocialNotificationPopup::Accept);
  Clicked.Add(this, &TableInviteSocialNotificationPopup::OpenInvites);
  _roomStateService->RoomStateChanged.Add(this, &TableInviteSocialNotificationPopup::CloseIfInInvitedRoom);
  CloseIfInInvitedRoom();
}

/// Shows the toast only if it is still relevant. While it was queued, the invitation may have expired, or the player
/// may have seen it.
void TableInviteSocialNotificationPopup::OnEnable() {
  bool isInitialized = !_tableInviteData.RoomId.empty();  // false when the view has just been created
  if (!isInitialized) {
    return;
  }
  if (!_tableInvites->CheckCanShowTableInvitePopup(_tableInviteData)) {
    Close();
    return;
  }
  _tableInvites->TableInvitesActionHandlers.Add(this);
}

void TableInviteSocialNotificationPopup::OnDisable() { _tableInvites->TableInvitesActionHandlers.Remove(this); }

void TableInviteSocialNotificationPopup::CloseIfInInvitedRoom() {
  if (_roomStateService->RoomId() == _tableInviteData.RoomId) {
    Close();
  }
}

bool TableInviteSocialNotificationPopup::CanAccept() const {
  const IGameScreen* gameScreen = _gameRoomActions->GameScreen();
  bool isAtTable = gameScreen && _roomStateService->IsInRoom();
  return !isAtTable || gameScreen->CanAcceptTableInvite();
}

/// Updates the button in each frame, because a game may begin or end at any moment.
void TableInviteSocialNotificationPopup::OnUpdate() { _acceptButton->SetInteractable(!IsCompleted() && CanAccept()); }

/// Checks again, because a game may have started since the last frame.
void TableInviteSocialNotificationPopup::Accept() {
  if (!CanAccept()) {
    return;
  }
  _acceptButton->SetInteractable(false);
  _rejectButton->SetInteractable(false);
  Close();
  Start(_tableInvites->AcceptTableInvite(_tableInviteData));
}

void TableInviteSocialNotificationPopup::OpenInvites() {
  Close();
  if (auto* tab = _lobby ? _lobby->Open<SocialTab>() : nullptr) {
    tab->OpenTableInvitesTab();
  }
}

void TableInviteSocialNotificationPopup::OnTableInviteHistoryItemUpdated(const Item& item) {
  bool isSameInvite = item->LastInvite && item->LastInvite->RoomId == _tableInviteData.RoomId &&
                      item->LastInvite->FromPlayerId == _tableInviteData.FromPlayerId;
  if (isSameInvite && !item->IsActive()) {
    Close();
  }
}

}  // namespace client
