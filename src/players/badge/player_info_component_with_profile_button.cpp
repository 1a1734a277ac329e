/*
 * Connects the badge's button to a handler that opens a chat or a profile for the current player.
 * The dialogs and chats are optional services, and without the one that is needed, no view opens.
 */
#include "player_info_component_with_profile_button.h"

#include "services/player/player_profile_service.h"

namespace client {

PlayerInfoComponentWithProfileButton::PlayerInfoComponentWithProfileButton() {
  _openProfileButton->Clicked.Add(this, &PlayerInfoComponentWithProfileButton::OpenProfileOrChat);
}

void PlayerInfoComponentWithProfileButton::OpenProfileOrChat() {
  if (!Player()) {
    return;
  }
  // A copy, so that the code below doesn't depend on `_player` staying unchanged while the dialog
  // closes.
  const data::PlayerPublic player = *Player();
  if (_closeActiveProfileDialog && _profileDialogs) {
    _profileDialogs->CloseProfile();
  }
  bool isOtherPlayer = player.Id != _playerProfileService->PlayerProfile().Id;
  bool shouldOpenChat = isOtherPlayer && OpenChatByClick();
  // The local player's own badge opens the profile even if chat is requested.
  if (shouldOpenChat) {
    if (_chats) {
      _chats->OpenChatWithPlayer(player);
    }
  } else if (_profileDialogs) {
    // Listeners are told only about a dialog that really opened, so they never receive null.
    if (ProfileDialogBase* dialog = _profileDialogs->OpenProfile(player.Id)) {
      ProfileOpened.Raise(dialog);
    }
  }
}

}  // namespace client
