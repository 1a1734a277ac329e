#include "name_and_avatar_offer_widget.h"

namespace client {

bool NameAndAvatarOfferWidget::Present() {
  const auto& offer = Offer<data::NameAndAvatarOfferResponse>();
  _tile->ShowOffer(offer);
  _tile->ShowReward(offer.Reward);
  return true;
}

}  // namespace client
