/*
 * Uses the payment offer popup as it is, under a separate type.
 */
#pragma once

#include "payment_offer_popup.h"

namespace client {

class LifetimeOfferPopup : public PaymentOfferPopup {};

}  // namespace client
