/*
 * Opens the dialog that fits the player id and remembers it in _currentDialog, so that
 * CloseProfile can close it later. If OpenProfile is called while that dialog is still closing,
 * the new one appears without its opening animation.
 */
#include "profile_dialogs.h"

#include "private_profile_dialog.h"
#include "public_profile_dialog.h"
#include "services/player/player_profile_service.h"

namespace client {

ProfileDialogBase* ProfileDialogs::OpenProfile(std::int64_t playerId) {
  // Must be read before _currentDialog is overwritten below, since it concerns the old dialog.
  bool isReplacement = _currentDialog && _currentDialog->IsClosing();
  if (playerId == _playerProfileService->PlayerProfile().Id) {
    _currentDialog = _uiController->PushScreen<PrivateProfileDialog>();
  } else {
    auto* dialog = _uiController->PushScreen<PublicProfileDialog>();
    Start(dialog->SetPlayerInfo(playerId));
    _currentDialog = dialog;
  }
  if (isReplacement) {
    _currentDialog->ShowWithoutAnimation();
  }
  return _currentDialog.Get();
}

void ProfileDialogs::CloseProfile() {
  if (_currentDialog && !_currentDialog->IsClosing()) {
    _currentDialog->MuteSounds();  // because another view opens at the same time
    _currentDialog->Close();
  }
}

}  // namespace client
