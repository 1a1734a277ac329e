#include "player_info_component_with_profile_button.h"

#include "services/player/player_profile_service.h"

namespace client {

PlayerInfoComponentWithProfileButton::PlayerInfoComponentWithProfileButton() {
  _openProfileButton->Clicked.Add(this, &PlayerInfoComponentWithProfileButton::Open);
}

void PlayerInfoComponentWithProfileButton::Open() {
  if (!Player()) {
    return;
  }
  const data::PlayerPublic player = *Player();  // as what closes may hold this badge
  if (_closeActiveProfileDialog && _profileDialogs) {
    _profileDialogs->CloseProfile();
  }
  bool isOther = player.Id != _playerProfileService->PlayerProfile().Id;
  if (isOther && OpenChatByClick()) {
    if (_chats) {
      _chats->OpenChatWithPlayer(player);
    }
  } else if (ProfileDialogBase* dialog = _profileDialogs ? _profileDialogs->OpenProfile(player.Id) : nullptr) {
    ProfileOpened.Raise(dialog);
  }
}

}  // namespace client
