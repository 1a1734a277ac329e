/*
 * Uses the payment offer widget as it is, under a separate type.
 */
#pragma once

#include "payment_offer_widget.h"

namespace client {

class LifetimeOfferWidget : public PaymentOfferWidget {};

}  // namespace client
