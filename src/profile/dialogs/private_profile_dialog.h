/*
 * Loads the local player's profile on each activation, through LoadProfile of the base class,
 * which ends in OnProfileLoaded. Updates of the player data only refresh the view, through
 * OnPlayerProfileUpdated. If photos are still changing after a load, ReloadAfterPhotoChanges waits
 * for them and loads again.
 */
#pragma once

#include "profile_dialog_base.h"
#include "profile_floating_menu.h"
#include "util/data_pipe.h"

namespace client {

class ILobbyTabs;
class PlayerProfileService;
class VipApplicationService;

/// Shows the local player's profile, with buttons for editing it.
class PrivateProfileDialog : public ProfileDialogBase {
 public:
  PrivateProfileDialog();

  void OnActivate() override;

  void ReloadProfile();

 private:
  void OnProfileLoaded(const data::PlayerProfileSchema& profile) override;
  Task<> ReloadAfterPhotoChanges();
  void OnPlayerProfileUpdated();
  void OpenHats();

  Inject<AvatarService> _avatarService;
  Inject<DataPipe<data::PlayerProfileData>> _profileUpdates;
  Inject<ILobbyTabs> _lobby;
  Inject<PlayerProfileService> _playerProfileService;
  Inject<RoomStateService> _roomStateService;
  Inject<VipApplicationService> _vip;
  Child<ProfileFloatingMenu> _menu{"menu"};
};

}  // namespace client
