/*
 * Uses the payment offer popup's behavior unchanged, under its own type.
 */
#pragma once

#include "payment_offer_popup.h"

namespace client {

class EMAOfferPopup : public PaymentOfferPopup {};

}  // namespace client
