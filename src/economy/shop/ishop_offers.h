#pragma once

#include "shop_catalogue.h"

namespace client {

/// The offers whose packs are also sold in the shop.
class IShopOffers {
 public:
  Event<> OffersUpdated;

  virtual ~IShopOffers() = default;

  virtual std::vector<ResourceShopOfferItem> GetActiveOffersForShop() const = 0;
};

}  // namespace client
