/*
 * Loads a profile from the server and hands it to the view and then to the subclass. LoadProfile
 * cancels the load before it, waits for the config, and requests the profile until it succeeds or
 * is cancelled. ShowProfile then stores the player, whose id also decides whether the next load is
 * a reload.
 */
#include "profile_dialog_base.h"

#include "net/rest/methods/social_server_methods.h"
#include "net/rest/server_methods.h"
#include "services/configs/configs_keeper.h"
#include "social/gifts/gifts_screen.h"
#include "util/task_helper.h"

namespace client {

ProfileDialogBase::ProfileDialogBase() {
  _profile->ShowGiftsButton->Clicked.Add(this, [this] {
    if (auto* gifts = _uiController->PushScreen<GiftsScreen>()) {
      gifts->Initialize(_playerPublic.Id);
    }
  });
}

Task<> ProfileDialogBase::LoadProfile(std::int64_t playerId) {
  LogInfo("LoadProfile: {0}", playerId);
  _loadCancellation.CancelPending();
  // Taken after the cancellation, so that the token belongs to this load and not to the one just
  // cancelled.
  CancellationToken token = _loadCancellation.Token();
  bool isReload = _playerPublic.Id == playerId;  // if so, the old profile stays visible
  if (!isReload) {
    _profile->ShowLoading();
  }
  co_await _loadCancellation.Await(_configs->LoadProfileConfig(token));  // needed to validate names
  auto request = [=, this] { return _serverMethods->Social->GetProfile(playerId, token); };
  auto closeUnlessReload = [=, this](const auto&) {
    if (!isReload) {
      _loadCancellation.CancelPending();  // stops the retries
      Close();
    }
  };
  auto profile = co_await RetryUntilSuccess(*this, request, token, closeUnlessReload);
  ShowProfile(playerId, *profile);
}

void ProfileDialogBase::ShowProfile(std::int64_t playerId, const data::PlayerProfileSchema& profile) {
  _playerPublic = profile.GetPlayerPublic(playerId);
  _playerPublic.ProfileStatusId = profile.ProfileStatusId;
  _profile->Show(_playerPublic, profile);
  // This comes last because subclasses read PlayerPublic() in OnProfileLoaded.
  OnProfileLoaded(profile);
}

}  // namespace client
