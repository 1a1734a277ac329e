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
  constexpr double RetrySeconds = 2;
  LogInfo("LoadProfile: {0}", playerId);
  _loadCancellation.Restart();
  CancellationToken token = _loadCancellation.Token();
  bool isReload = _playerPublic.Id == playerId;  // if so, the old profile stays visible
  if (!isReload) {
    _profile->ShowLoading();
  }
  co_await _configs->LoadProfileConfig(token);  // needed to validate names
  auto profile = co_await _serverMethods->Social->GetProfile(playerId, token);
  while (!profile && isReload && !token.IsCancelled()) {
    co_await SafeDelay(RetrySeconds, token);
    profile = co_await _serverMethods->Social->GetProfile(playerId, token);
  }
  if (token.IsCancelled()) {
    co_return;
  }
  if (profile) {
    ShowProfile(playerId, *profile);
  } else {
    Close();
  }
}

void ProfileDialogBase::ShowProfile(std::int64_t playerId, const data::PlayerProfileSchema& profile) {
  _playerPublic = profile.GetPlayerPublic(playerId);
  _playerPublic.ProfileStatusId = profile.ProfileStatusId;  // GetPlayerPublic leaves it out
  _profile->Show(_playerPublic, profile);
  OnProfileLoaded(profile);
}

}  // namespace client
