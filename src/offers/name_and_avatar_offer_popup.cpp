#include "name_and_avatar_offer_popup.h"

#include "net/rest/methods/social_server_methods.h"
#include "offers_service.h"
#include "profile/dialogs/change_name_dialog.h"
#include "profile/photos/avatar_service.h"
#include "services/player/player_profile_service.h"
#include "ui/widgets/busy.h"
#include "util/result_keys.h"

namespace client {

void NameAndAvatarOfferPopup::Deed::Show(bool isDoneNow) {
  if (isDoneNow && !std::exchange(isDone, true)) {
    animator->Pull("Loaded");
  }
}

NameAndAvatarOfferPopup::NameAndAvatarOfferPopup() {
  _avatarDeed.button->Clicked.Add(this, &NameAndAvatarOfferPopup::ChangeAvatar);
  _nameDeed.button->Clicked.Add(this, [this] { _uiController->PushScreen<ChangeNameDialog>(); });
  _profile->ProfileUpdated.Add(this, &NameAndAvatarOfferPopup::OnProfileUpdated);
}

void NameAndAvatarOfferPopup::OnActivate() {
  FramedOfferPopup::OnActivate();
  if (!IsCompleted()) {
    Start(Refresh());
  }
}

bool NameAndAvatarOfferPopup::Present() {
  const data::NameAndAvatarOfferResponse& offer = Offer();
  _offerFrame->ShowOffer(offer);
  _currency->SetCurrency(offer.Reward, true);
  _avatarDeed.Show(offer.IsAvatarSet);
  _nameDeed.Show(offer.IsNameChanged);
  _offerFrame->SetClaimInteractable(IsAllDone());
  ShowPlayer();
  return true;
}

void NameAndAvatarOfferPopup::SetInteractable(bool isInteractable) {
  FramedOfferPopup::SetInteractable(isInteractable);
  _offerFrame->SetClaimInteractable(isInteractable && IsAllDone());
}

void NameAndAvatarOfferPopup::ShowPlayer() {
  const data::PlayerProfileData& player = _profile->PlayerProfile();
  _shown = {player.Name, player.Avatar};
  _avatar->SetOwner(player.Id);
  _avatar->SetAvatar(player.Avatar);
  _name->SetText(player.Name);
}

/// Most of what changes in a profile is neither.
void NameAndAvatarOfferPopup::OnProfileUpdated() {
  const data::PlayerProfileData& player = _profile->PlayerProfile();
  if (!GetNode().IsShown() || IsCompleted() || _shown == std::pair(player.Name, player.Avatar)) {
    return;
  }
  ShowPlayer();
  if (!IsAllDone()) {
    Start(Refresh());
  }
}

/// The server alone knows whether it is done. As long as it does not answer, this looks like something to come.
Task<> NameAndAvatarOfferPopup::Refresh() {
  constexpr double SecondsBetweenTries = 2;
  for (Deed* deed : {&_avatarDeed, &_nameDeed}) {
    deed->animator->Set("Loading", true);
  }
  auto ask = [this] { return _offers->GetLobbyOffer<data::NameAndAvatarOfferResponse>(Handler().OfferName()); };
  auto offer = co_await ask();
  while (!offer) {
    co_await Delay(SecondsBetweenTries);
    offer = co_await ask();
  }
  for (Deed* deed : {&_avatarDeed, &_nameDeed}) {
    deed->animator->Set("Loading", false);
  }
  if (!IsClaiming() && !IsCompleted()) {
    if (Handler().Offer()) {  // still, or the popup closes
      Handler().RefreshState(*std::move(offer));
    }
    TryUpdateState();
  }
}

Task<> NameAndAvatarOfferPopup::ChangeAvatar() {
  Busy busy({&*_avatarDeed.button});
  _avatarDeed.animator->Set("Loading", true);
  OperationResult result = co_await ChooseAvatar();
  _avatarDeed.animator->Set("Loading", false);
  if (!result.Success && result.Key != ResultKeys::LoadTextureCancelled) {
    _uiController->EnqueueResultPopup(result);
  }
}

/// The picture becomes one of the photos. Who has no room for it learns that first.
Task<OperationResult> NameAndAvatarOfferPopup::ChooseAvatar() {
  auto profile = co_await _profiles->GetSelfProfile(Lifetime());
  if (profile && profile->PhotosProfileLimit) {
    const data::PhotosProfileLimit& limit = *profile->PhotosProfileLimit;
    if (std::ssize(profile->Photos) >= (profile->IsVip ? limit.VipLimit : limit.DefaultLimit)) {
      co_return {.Key = ResultKeys::AvatarUnableToUpload};
    }
  }
  co_return co_await _avatars->ChangeAvatarAsync();
}

}  // namespace client
