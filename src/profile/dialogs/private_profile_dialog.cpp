#include "private_profile_dialog.h"

#include "change_name_dialog.h"
#include "competitions/leagues/league_tab.h"
#include "data/player_profile_data.h"
#include "economy/vip/vip_application_service.h"
#include "players/collections/collections_tab.h"
#include "profile/photos/avatar_service.h"
#include "room/room_state_service.h"
#include "services/player/player_profile_service.h"

namespace client {

class MyTrophiesPopup;

PrivateProfileDialog::PrivateProfileDialog() {
  _playerProfileService->ProfileUpdated.Add(this, &PrivateProfileDialog::OnPlayerProfileUpdated);
  _avatarService->AvatarChanging.Add(this, &PrivateProfileDialog::OnPlayerProfileUpdated);
  _vip->VipStatusUpdated.Add(this, &PrivateProfileDialog::ReloadProfile);
  _profile->Photos->AvatarChanged.Add(this, &PrivateProfileDialog::ReloadProfile);
  _menu->ChangeAvatarClicked.Add(this, [this] { Start(_profile->Photos->ChangeAvatar()); });
  _menu->CollectionOpened.Add(this, [this] { Close(); });
  _profile->MenuButton->Clicked.Add(this, [this] { _menu->Toggle(); });
  _profile->NameButton->Clicked.Add(this, [this] { _uiController->PushScreen<ChangeNameDialog>(); });
  _profile->HatButton->Clicked.Add(this, &PrivateProfileDialog::OpenHats);
  _profile->LeagueButton->Clicked.Add(this, [this] {
    _lobby->Open<LeagueTab>();
    Close();
  });
  _profile->TrophyButton->Clicked.Add(this, [this] { _uiController->EnqueuePopup<MyTrophiesPopup>(); });
}

/// The name, hat and league buttons work only in the lobby. The last two open its pages. The trophy button also depends
/// on the profile, so OnPlayerProfileUpdated updates it.
void PrivateProfileDialog::OnActivate() {
  ProfileDialogBase::OnActivate();
  bool isInLobby = _uiController->IsScreenOpen<LobbyScreen>();
  _profile->MenuButton->SetActive(!_roomStateService->IsInRoom());
  _profile->NameButton->GetNode().SetTouchable(isInLobby);
  _profile->NameButton->GetNode().FindInTree("pencil")->SetActive(isInLobby);
  _profile->HatButton->SetActive(isInLobby);
  _profile->LeagueButton->GetNode().SetTouchable(isInLobby);
  ReloadProfile();
}

void PrivateProfileDialog::ReloadProfile() { Start(LoadProfile(_playerProfileService->PlayerProfile().Id)); }

void PrivateProfileDialog::OnProfileLoaded(const data::PlayerProfileSchema& profile) {
  _profile->Photos->SetValue(PlayerPublic().Id, profile, /*isSelfProfile=*/true);
  _profileUpdates->AcceptData(profile);
  if (_avatarService->IsChangingPhotos()) {
    Start(ReloadAfterPhotoChanges());
  }
}

/// Reloads the profile when all photo changes have finished. Until then, it may be outdated. For example, it lacks a
/// photo that is still being uploaded, which the player must not add again.
Task<> PrivateProfileDialog::ReloadAfterPhotoChanges() {
  BusyGuard busy = _profile->Photos->BlockNewPhotos();
  while (_avatarService->IsChangingPhotos()) {
    co_await NextFrame();
  }
  ReloadProfile();
}

void PrivateProfileDialog::OnPlayerProfileUpdated() {
  const data::PlayerProfileData& player = _playerProfileService->PlayerProfile();
  _profile->Update(player);
  _profile->ShowAvatarLoading(_avatarService->IsChangingAvatarInProgress() ? _avatarService->UploadProgress()
                                                                           : nullptr);
  bool canOpenTrophies = player.SelectedTrophy.IsEquipped() && _uiController->IsScreenOpen<LobbyScreen>();
  _profile->TrophyButton->GetNode().SetTouchable(canOpenTrophies);
}

void PrivateProfileDialog::OpenHats() {
  if (auto* collections = _lobby->Open<CollectionsTab>()) {
    collections->OpenHatsTab();
    Close();
  }
}

}  // namespace client
