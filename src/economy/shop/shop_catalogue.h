#pragma once

#include "data/shop.h"
#include "runtime/iitems_shop.h"
#include "util/text_helper.h"

namespace client {

/// A pack of chips or tickets.
struct ResourceShopItem : data::ShopResourceItemResponse {
  static constexpr const char* Currency = "RUB";  // of all prices

  bool IsVip = false;  // the player is a VIP and gets VipResources

  // The minor unit is a hundredth of a rouble. GetPriceString expects prices in this unit.
  std::optional<std::int64_t> PriceInMinorUnits() const {
    return Price ? std::optional<std::int64_t>(*Price * 100LL) : std::nullopt;
  }
  std::optional<std::int64_t> OldPriceInMinorUnits() const {
    return Price ? GetOldPrice(*Price * 100LL, Discount) : std::nullopt;
  }
  bool IsDiscounted() const { return Discount > 0 && Discount < 100; }

  bool InChipsGroup() const { return Group == "Chips"; }
  bool InTicketsGroup() const { return Group == "Tickets"; }
};

/// A pack that belongs to a special offer.
struct ResourceShopOfferItem : ResourceShopItem {
  std::string OfferName;
  std::optional<std::int64_t> EndTime{};  // Unix time in seconds; empty if it doesn't expire
};

struct SubscriptionShopItem : data::ShopSubscriptionItemResponse {
  static constexpr const char* Currency = ResourceShopItem::Currency;
};

/// The packs to offer to a player who does not have enough chips or tickets.
struct ContextShop {
  data::Currency Currency = data::Currency::Chips;
  std::int64_t AmountNeeded = 0;
  std::vector<ResourceShopItem> ShopItems;
};

/// The items that are for sale in this build's store. Empty until they have been loaded. During a reload, the old items
/// remain available.
class ShopCatalogue : public IItemsShop {
 public:
  Event<> ShopLoaded;   // raised after each load once the catalogue is complete
  Event<> ShopUpdated;  // raised after each load, when pointers to items become invalid

  virtual std::string ShopName() const = 0;
  virtual data::ShopPlatform ItemsShopPlatform() const = 0;

  /// True if the catalogue has been loaded and the store accepts purchases.
  virtual bool IsAvailable() const = 0;

  /// True if the player has to sign in to the store before buying. While the catalogue is still loading, both this and
  /// IsAvailable can be false.
  virtual bool IsSignInRequired() const = 0;

  virtual const std::string& SubscriptionsManagementUrl() const = 0;
  virtual const std::vector<ResourceShopItem>& ResourcesItems() const = 0;
  virtual const std::vector<SubscriptionShopItem>& VipSubscriptionItems() const = 0;

  // These methods return null if there is no pack with this id.
  virtual const ResourceShopItem* GetResourceItem(std::string_view id) const = 0;
  virtual const ResourceShopItem* GetOfferItem(std::string_view id) const = 0;

  /// `amount` is the balance that the player needs. Returns nullopt if the request fails.
  virtual Task<std::optional<ContextShop>> GetContextShopItems(data::Currency currency, std::int64_t amount) = 0;
};

}  // namespace client
