#pragma once

#include <cstdint>

#include "client.h"
#include "data/resources.h"

namespace client {

/// Offers players more of a currency when they cannot afford something.
class IResourceOffer {
 public:
  virtual ~IResourceOffer() = default;

  /// `amount` is the total balance that the player needs, not the shortfall.
  virtual void OfferTopUp(data::Currency currency, std::int64_t amount) = 0;
};

}  // namespace client
