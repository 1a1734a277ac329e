#include "room_private_widget.h"

#include "net/hubs/room_server_methods.h"
#include "room/room_data_model.h"
#include "services/player/player_profile_service.h"

namespace client {

void RoomPrivateWidget::OnCreate() {
  _toggle->Changed.Add(this, &RoomPrivateWidget::SetPrivate);
  _room->Updated.Add(this, &RoomPrivateWidget::Refresh);
  Refresh();
}

void RoomPrivateWidget::Refresh() {
  const data::RoomUpdateData* update = _room->RoomUpdateData();
  bool isOwner = update && update->OwnerId == _playerProfileService->PlayerProfile().Id;
  bool canBeOpened = isOwner && update->IsPrivate;
  _content->SetActive(canBeOpened);
  if (canBeOpened) {
    _animator->Set("State", 0);
    _toggle->SetWithoutNotifying(true);
  }
}

/// Once the room is public, the next update hides this widget.
Task<> RoomPrivateWidget::SetPrivate(bool isPrivate) {
  _toggle->SetInteractable(false);
  if (co_await _server->SetRoomPrivate(_room->RoomId(), isPrivate)) {
    _animator->Set("State", 1);
  } else {
    _toggle->SetWithoutNotifying(true);
    _toggle->SetInteractable(true);
  }
}

}  // namespace client
