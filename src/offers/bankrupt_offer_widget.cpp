#include "bankrupt_offer_widget.h"

namespace client {

bool BankruptOfferWidget::TryShowOffer() {
  const auto& offer = Offer<data::BankruptOfferResponse>();
  _tile->ShowOffer(offer);
  _tile->ShowReward({data::Currency::Chips, offer.ChipsReward});
  return true;
}

}  // namespace client
