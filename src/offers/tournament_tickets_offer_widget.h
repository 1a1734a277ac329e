/*
 * Uses the payment offer widget unchanged, under a type of its own.
 */
#pragma once

#include "payment_offer_widget.h"

namespace client {

class TournamentTicketsOfferWidget : public PaymentOfferWidget {};

}  // namespace client
