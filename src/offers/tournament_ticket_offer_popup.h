/*
 * Uses the payment offer popup unchanged, under a type of its own.
 */
#pragma once

#include "payment_offer_popup.h"

namespace client {

class TournamentTicketOfferPopup : public PaymentOfferPopup {};

}  // namespace client
