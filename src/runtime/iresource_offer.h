#pragma once

#include <cstdint>

#include "client.h"
#include "data/resources.h"

namespace client {

/// Offers players what they lack.
class IResourceOffer {
 public:
  virtual ~IResourceOffer() = default;

  /// `amount` is what the player would need to have.
  virtual void OfferMissing(data::Currency currency, std::int64_t amount) = 0;
};

}  // namespace client
