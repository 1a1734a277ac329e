#include "name_and_avatar_offer_popup.h"

#include "net/rest/methods/social_server_methods.h"
#include "offers_service.h"
#include "profile/dialogs/change_name_dialog.h"
#include "profile/photos/avatar_service.h"
#include "services/player/player_profile_service.h"
#include "ui/widgets/busy_guard.h"
#include "util/result_keys.h"
#include "util/task_helper.h"

namespace client {

void NameAndAvatarOfferPopup::Requirement::Update(bool isDoneNow) {
  if (isDoneNow && !isDone) {
    isDone = true;
    animator->Fire("Loaded");
  }
}

NameAndAvatarOfferPopup::NameAndAvatarOfferPopup() {
  _avatarRequirement.button->Clicked.Add(this, &NameAndAvatarOfferPopup::ChangeAvatar);
  _nameRequirement.button->Clicked.Add(this, [this] { _uiController->PushScreen<ChangeNameDialog>(); });
  _profile->ProfileUpdated.Add(this, &NameAndAvatarOfferPopup::OnProfileUpdated);
}

void NameAndAvatarOfferPopup::OnActivate() {
  FramedOfferPopup::OnActivate();
  if (!IsCompleted()) {
    Start(Refresh());
  }
}

void NameAndAvatarOfferPopup::ShowOffer() {
  const data::NameAndAvatarOfferResponse& offer = Offer();
  _offerFrame->ShowOffer(offer);
  _currency->SetCurrency(offer.Reward);
  _avatarRequirement.Update(offer.IsAvatarSet);
  _nameRequirement.Update(offer.IsNameChanged);
  _offerFrame->SetClaimInteractable(AreRequirementsMet());
  ShowPlayer();
}

void NameAndAvatarOfferPopup::SetInteractable(bool isInteractable) {
  FramedOfferPopup::SetInteractable(isInteractable);
  _offerFrame->SetClaimInteractable(isInteractable && AreRequirementsMet());
}

void NameAndAvatarOfferPopup::ShowPlayer() {
  const data::PlayerProfileData& player = _profile->PlayerProfile();
  _shownNameAndAvatar = {player.Name, player.Avatar};
  _avatar->SetOwner(player.Id);
  _avatar->SetAvatar(player.Avatar);
  _name->SetText(player.Name);
}

/// Updates the popup if the player's name or avatar has changed.
void NameAndAvatarOfferPopup::OnProfileUpdated() {
  const data::PlayerProfileData& player = _profile->PlayerProfile();
  bool hasChanged = _shownNameAndAvatar != std::pair(player.Name, player.Avatar);
  if (!hasChanged || !GetNode().IsShown() || IsCompleted()) {
    return;
  }
  ShowPlayer();
  if (!AreRequirementsMet()) {
    Start(Refresh());
  }
}

/// Asks the server which requirements the player has met. Until it responds, they are shown as loading.
Task<> NameAndAvatarOfferPopup::Refresh() {
  ShowRequirementsLoading(true);
  auto latestOffer = co_await RetryUntilSuccess(
      *this, [this] { return _offers->GetLobbyOffer<data::NameAndAvatarOfferResponse>(Handler().OfferName()); });
  ShowRequirementsLoading(false);
  if (IsClaiming() || IsCompleted()) {
    co_return;
  }
  bool isStillOffered = Handler().Offer();  // an update of all offers may have removed it during the request
  if (isStillOffered) {
    Handler().RefreshState(*std::move(latestOffer));
  }
  TryUpdateState();  // closes the popup if the offer was withdrawn
}

void NameAndAvatarOfferPopup::ShowRequirementsLoading(bool isLoading) {
  for (Requirement* requirement : {&_avatarRequirement, &_nameRequirement}) {
    requirement->animator->Set("Loading", isLoading);
  }
}

Task<> NameAndAvatarOfferPopup::ChangeAvatar() {
  BusyGuard busy({&*_avatarRequirement.button});
  _avatarRequirement.animator->Set("Loading", true);
  OperationResult result = co_await ChooseAvatar();
  _avatarRequirement.animator->Set("Loading", false);
  if (!result.Success && result.Key != ResultKeys::LoadTextureCancelled) {
    _uiController->EnqueueResultPopup(result);
  }
}

/// Lets the player choose an avatar. It is also added to their photos, so this first checks whether there is room for
/// another photo.
Task<OperationResult> NameAndAvatarOfferPopup::ChooseAvatar() {
  auto profile = co_await _socialServer->GetSelfProfile(Lifetime());
  if (profile && profile->PhotosProfileLimit) {
    const data::PhotosProfileLimit& limit = *profile->PhotosProfileLimit;
    int maxPhotos = profile->IsVip ? limit.VipLimit : limit.DefaultLimit;
    if (std::ssize(profile->Photos) >= maxPhotos) {
      co_return {.Key = ResultKeys::AvatarUnableToUpload};
    }
  }
  co_return co_await _avatars->ChangeAvatarAsync();
}

}  // namespace client
