#pragma once

#include "shop_catalogue.h"

namespace client {

/// What is offered to the player, and sold in the shop.
class IShopOffers {
 public:
  Event<> OffersUpdated;

  virtual ~IShopOffers() = default;

  virtual std::vector<ResourceShopOfferItem> GetActiveOffersForShop() const = 0;
};

}  // namespace client
