#pragma once

#include "shop_catalogue.h"

namespace client {

/// Provides the special offers that are also listed in the shop.
class IShopOffers {
 public:
  Event<> OffersUpdated;

  virtual ~IShopOffers() = default;

  virtual std::vector<ResourceShopOfferItem> GetActiveOffersForShop() const = 0;

  /// Reloads the offers if they are so old that the server may reject claims.
  virtual Task<> UpdateOffersIfStale() = 0;
};

}  // namespace client
