#pragma once

#include "data/shop.h"
#include "runtime/iitems_shop.h"
#include "util/text_helper.h"

namespace client {

/// A pack of chips or tickets.
struct ResourceShopItem : data::ShopResourceItemResponse {
  static constexpr const char* Currency = "RUB";  // of all prices

  bool IsVip = false;  // whoever looks at it gets VipResources

  // As GetPriceString wants them.
  std::optional<std::int64_t> PriceInHundredths() const {
    return Price ? std::optional<std::int64_t>(*Price * 100LL) : std::nullopt;
  }
  std::optional<std::int64_t> OldPriceInHundredths() const {
    return Price ? GetOldPrice(*Price * 100LL, Discount) : std::nullopt;
  }
  bool IsDiscounted() const { return Discount > 0 && Discount < 100; }

  bool InChipsGroup() const { return Group == "Chips"; }
  bool InTicketsGroup() const { return Group == "Tickets"; }
};

/// A pack that belongs to an offer.
struct ResourceShopOfferItem : ResourceShopItem {
  std::string OfferName;
  std::optional<std::int64_t> EndTime{};  // in seconds, if it ends by itself
};

struct SubscriptionShopItem : data::ShopSubscriptionItemResponse {
  static constexpr const char* Currency = ResourceShopItem::Currency;
};

/// Packs that would cover what the player lacks.
struct ContextShop {
  data::Currency Currency = data::Currency::Chips;
  std::int64_t AmountNeeded = 0;
  std::vector<ResourceShopItem> ShopItems;
};

/// What the store of this build sells. All is empty until it has been loaded, and stays while it is loaded anew.
class ShopCatalogue : public IItemsShop {
 public:
  Event<> ShopLoaded;
  Event<> ShopUpdated;  // after that, whenever everything may be another object

  virtual std::string ShopName() const = 0;
  virtual data::ShopPlatform ItemsShopPlatform() const = 0;

  /// Whether it is loaded, and the store sells.
  virtual bool IsAvailable() const = 0;

  /// Whether the store would sell if the player signed in there.
  virtual bool IsBillingUnavailable() const = 0;

  virtual const std::string& SubscriptionsManagementUrl() const = 0;
  virtual const std::vector<ResourceShopItem>& ResourcesItems() const = 0;
  virtual const std::vector<SubscriptionShopItem>& VipSubscriptionItems() const = 0;

  // None if there is no such pack.
  virtual const ResourceShopItem* GetResourceItem(std::string_view id) const = 0;
  virtual const ResourceShopItem* GetOfferItem(std::string_view id) const = 0;

  /// `amount` is what the player would need to have. None if the server does not answer.
  virtual Task<std::optional<ContextShop>> GetContextShopItems(data::Currency currency, std::int64_t amount) = 0;
};

}  // namespace client
