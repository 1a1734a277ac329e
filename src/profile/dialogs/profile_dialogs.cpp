#include "profile_dialogs.h"

#include "private_profile_dialog.h"
#include "public_profile_dialog.h"
#include "services/player/player_profile_service.h"

namespace client {

ProfileDialogBase* ProfileDialogs::OpenProfile(std::int64_t playerId) {
  bool isInPlaceOfAnother = _newest && _newest->IsLeaving();
  if (playerId == _playerProfileService->PlayerProfile().Id) {
    _newest = _uiController->PushScreen<PrivateProfileDialog>();
  } else {
    auto* dialog = _uiController->PushScreen<PublicProfileDialog>();
    Start(dialog->SetPlayerInfo(playerId));
    _newest = dialog;
  }
  if (isInPlaceOfAnother) {
    _newest->ShowAtOnce();
  }
  return _newest.Get();
}

void ProfileDialogs::CloseProfile() {
  if (_newest && !_newest->IsLeaving()) {
    _newest->SetWithSound(false);
    _newest->Close();
  }
}

}  // namespace client
