#include "name_and_avatar_offer_widget.h"

#include "services/player/player_profile_service.h"

namespace client {

/// Reloads the offer when the player has changed their name or avatar, because there may be something to claim now.
NameAndAvatarOfferWidget::NameAndAvatarOfferWidget() {
  _profile->ProfileUpdated.Add(this, [this] {
    auto previous = std::exchange(_nameAndAvatar, GetNameAndAvatar());
    if (previous != _nameAndAvatar) {
      UpdateOffersSoon();
    }
  });
}

std::pair<std::string, std::string> NameAndAvatarOfferWidget::GetNameAndAvatar() const {
  return {_profile->PlayerProfile().Name, _profile->PlayerProfile().Avatar};
}

void NameAndAvatarOfferWidget::ShowOffer() {
  const auto& offer = Offer<data::NameAndAvatarOfferResponse>();
  _tile->ShowOffer(offer);
  _tile->ShowReward(offer.Reward);
  if (!offer.IsAvatarSet || !offer.IsNameChanged) {
    _tile->HideBadge();  // there is nothing to claim yet
  }
}

}  // namespace client
