#pragma once

#include "engine/core/scope.h"
#include "players/badge/player_info_component_with_profile_button.h"

namespace client {

class IUIController;
class PlayerProfileService;

/// Opens a PrivateProfileDialog for the player who is signed in, and a PublicProfileDialog for all others.
class ProfileDialogs : public Service, public IProfileDialogs {
 public:
  ProfileDialogBase* OpenProfile(std::int64_t playerId) override;
  void CloseProfile() override;

 private:
  Inject<IUIController> _uiController;
  Inject<PlayerProfileService> _playerProfileService;
  WeakRef<ProfileDialogBase> _currentDialog;
};

}  // namespace client
