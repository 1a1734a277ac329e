/*
 * Lets the owner of a private room make it public, and hides its content from everyone else. Room
 * updates decide the visibility, while the toggle sends the request.
 */
#include "room_private_widget.h"

#include "net/hubs/room_server_methods.h"
#include "room/room_data_model.h"
#include "services/player/player_profile_service.h"

namespace client {

namespace {

// States of the animator.
constexpr int RoomIsPrivate = 0;
constexpr int RoomIsPublic = 1;

}  // namespace

void RoomPrivateWidget::OnCreate() {
  _toggle->Changed.Add(this, &RoomPrivateWidget::MakePublic);
  _room->Updated.Add(this, &RoomPrivateWidget::Refresh);
  Refresh();
}

void RoomPrivateWidget::Refresh() {
  const data::RoomUpdateData* update = _room->RoomUpdateData();
  bool isOwner = update && update->OwnerId == _playerProfileService->PlayerProfile().Id;
  // Without an update isOwner is false, so the null pointer isn't dereferenced.
  bool canMakeRoomPublic = isOwner && update->IsPrivate;
  _content->SetActive(canMakeRoomPublic);
  if (canMakeRoomPublic) {
    _animator->Set("State", RoomIsPrivate);
    // A notification here would start MakePublic without a click.
    _toggle->SetWithoutNotifying(true);
  }
}

/// Once the room is public, the next update hides this widget.
Task<> RoomPrivateWidget::MakePublic() {
  // Blocks a second request while this one is pending. After success the toggle stays disabled;
  // after a refusal it is put back and enabled.
  _toggle->SetInteractable(false);
  if (co_await _server->SetRoomPrivate(_room->RoomId(), /*isPrivate=*/false)) {
    _animator->Set("State", RoomIsPublic);
  } else {
    _toggle->SetWithoutNotifying(true);
    _toggle->SetInteractable(true);
  }
}

}  // namespace client
