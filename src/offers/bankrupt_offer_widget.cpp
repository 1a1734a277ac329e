/*
 * Fills the offer tile and shows the chips as its reward.
 */
#include "bankrupt_offer_widget.h"

namespace client {

void BankruptOfferWidget::ShowOffer() {
  const auto& offer = Offer<data::BankruptOfferResponse>();
  _tile->ShowOffer(offer);
  _tile->ShowReward({data::Currency::Chips, offer.ChipsReward});
}

}  // namespace client
