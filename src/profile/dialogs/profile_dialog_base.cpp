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
  constexpr double SecondsBetweenTries = 2;
  LogInfo("LoadProfile: {0}", playerId);
  std::exchange(_loading, {}).Cancel();
  CancellationToken cancelled = _loading;
  bool isShown = _playerPublic.Id == playerId;  // and stays so until it has come anew
  if (!isShown) {
    _profile->ShowLoading();
  }
  co_await _configs->LoadProfileConfig(cancelled);  // names are checked by it
  auto profile = co_await _serverMethods->Social->GetProfile(playerId, cancelled);
  while (!profile && isShown && !cancelled.IsCancelled()) {
    co_await SafeDelay(SecondsBetweenTries, cancelled);
    profile = co_await _serverMethods->Social->GetProfile(playerId, cancelled);
  }
  if (cancelled.IsCancelled()) {
    co_return;
  }
  if (!profile) {
    Close();
    co_return;
  }
  _playerPublic = profile->GetPlayerPublic(playerId);
  _playerPublic.ProfileStatusId = profile->ProfileStatusId;
  _profile->Show(playerId, *profile);
  _profile->ShowGiftsButton->SetActive(!profile->Gifts.empty());
  OnProfileLoaded(*profile);
}

}  // namespace client
