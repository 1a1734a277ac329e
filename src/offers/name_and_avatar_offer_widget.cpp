#include "name_and_avatar_offer_widget.h"

namespace client {

void NameAndAvatarOfferWidget::ShowOffer() {
  const auto& offer = Offer<data::NameAndAvatarOfferResponse>();
  _tile->ShowOffer(offer);
  _tile->ShowReward(offer.Reward);
  if (!offer.IsAvatarSet || !offer.IsNameChanged) {
    _tile->HideBadge();  // there is nothing to claim yet
  }
}

}  // namespace client
