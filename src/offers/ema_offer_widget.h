/*
 * Uses the payment offer widget's behavior unchanged, under its own type.
 */
#pragma once

#include "payment_offer_widget.h"

namespace client {

class EMAOfferWidget : public PaymentOfferWidget {};

}  // namespace client
