/*
 * Offers packs of chips and tickets and VIP subscriptions, from fixed tables of prices. One route
 * returns the whole shop, another suggests packs to a player who lacks the amount for something,
 * and a third serves the pictures that the items link to. Both item routes build their items with
 * MakeShopItem, which also needs the player's current offers, because these decide which pack is
 * labelled as the best price.
 */
#include "data/shop.h"

#include <algorithm>

#include "engine/core/file.h"
#include "service.h"

namespace service {

namespace {

constexpr std::string_view AppStores[] = {"yookassa", "cloudpayments", "rustore", "google_play", "app_store"};

// An entry of the price tables below. `label` is shown only if the pack isn't the best price,
// which has a label of its own.
struct Pack {
  const char* id;
  data::Currency currency;
  std::int64_t amount;
  int price;
  const char* picture;
  const char* label = "";
  int discount = 0;
  bool isForCollapsedSection = false;
};

/// The packs that are always available. Those of each currency are in ascending order.
constexpr Pack Packs[] = {
    {"chips_2000", data::Currency::Chips, 2000, 99, "pack_chips_small"},
    {"chips_5000", data::Currency::Chips, 5000, 199, "pack_chips_medium", "everyoneTakes"},
    {"chips_12000", data::Currency::Chips, 12000, 399, "pack_chips_medium", "", 0, true},
    {"chips_30000", data::Currency::Chips, 30000, 800, "pack_chips_large", "", 20},
    {"chips_75000", data::Currency::Chips, 75000, 1790, "pack_chips_large", "", 0, true},
    {"chips_200000", data::Currency::Chips, 200000, 3990, "pack_chips_large"},
    {"tickets_5", data::Currency::Tickets, 5, 99, "pack_tickets_small"},
    {"tickets_20", data::Currency::Tickets, 20, 349, "pack_tickets_large"},
    {"tickets_50", data::Currency::Tickets, 50, 790, "pack_tickets_large"},
};

/// Packs that are only available in offers.
constexpr Pack OfferPacks[] = {
    {"offer_chips_10000", data::Currency::Chips, 10000, 99, "pack_chips_medium", "", 70},
    {"offer_chips_25000", data::Currency::Chips, 25000, 399, "pack_chips_large", "", 50},
    {"offer_tickets_30", data::Currency::Tickets, 30, 349, "pack_tickets_large", "", 30},
};

/// Returns true if no other pack that the player can buy now offers better value. `offerPackIds` contains the offer
/// packs that are currently available.
bool IsBestPrice(const Pack& pack, const std::vector<std::string>& offerPackIds) {
  auto isBetter = [&](const Pack& other) {
    // Compares amount per price by cross-multiplying, which avoids rounding. For chips_200000
    // against chips_2000, 200000 * 99 = 19800000 is more than 2000 * 3990 = 7980000, so the larger
    // pack is better. The comparison is strict, so a pack never beats itself, and equally good
    // packs can all be the best.
    return other.currency == pack.currency && other.amount * pack.price > pack.amount * other.price;
  };
  auto isAvailableAndBetter = [&](const Pack& offerPack) {
    return isBetter(offerPack) && std::ranges::find(offerPackIds, offerPack.id) != offerPackIds.end();
  };
  // Among the chips in Packs, chips_200000 is the best. While offer_chips_10000 is available, it
  // loses that label, since 10000 * 3990 is more than 200000 * 99.
  return std::ranges::none_of(Packs, isBetter) && std::ranges::none_of(OfferPacks, isAvailableAndBetter);
}

data::ShopResourceItemResponse MakeShopItem(const Pack& pack, const std::string& url,
                                            const std::vector<std::string>& offerPackIds) {
  data::ShopResourceItemResponse item;
  item.Id = pack.id;
  // AddShopRoutes registers ServePicture for this path. The URL is absolute, so `url` must have
  // been set by the start handler before.
  item.PhotoUrl = url + "/shop/" + pack.picture;
  item.Discount = pack.discount;
  item.Price = pack.price;
  item.ForCollapsedSection = pack.isForCollapsedSection;
  item.Group = pack.currency == data::Currency::Chips ? "Chips" : "Tickets";
  item.PurchaseBonusPercent = Vips::PurchaseBonusPercent;
  std::int64_t vipPercent = 100 + Vips::PurchaseBonusPercent;
  // Adding 99 before the integer division rounds up any fraction. With a bonus of 10 percent, for
  // example, 5 tickets would give (550 + 99) / 100 = 6 instead of 5.
  std::int64_t vipAmount = (pack.amount * vipPercent + 99) / 100;  // rounded up
  item.Resources = {{pack.currency, pack.amount}};
  item.VipResources = {{pack.currency, vipAmount}};
  item.LabelType = IsBestPrice(pack, offerPackIds) ? "bestPrice" : pack.label;
  item.IsVisible = true;
  return item;
}

data::ShopSubscriptionItemResponse MakeSubscriptionItem(const char* id, data::PeriodType type, int price) {
  bool isYearly = type == data::PeriodType::Yearly;
  data::ShopSubscriptionItemResponse item;
  item.Id = id;
  item.Price = price;
  // Every type other than Yearly gets a period of one month, and no free trial.
  item.Period = {.Unit = isYearly ? data::SubscriptionPeriodUnit::Year : data::SubscriptionPeriodUnit::Month,
                 .UnitsCount = 1,
                 .Type = type};
  if (isYearly) {
    item.FreeTrialDaysDuration = 7;
  }
  return item;
}

data::ShopResponse MakeShopResponse(const Service& service, const Call& call) {
  // The first path segment names the app store. It is only checked, since the items and prices are
  // the same for all of them.
  if (std::ranges::find(AppStores, call.pathParameters[0]) == std::end(AppStores)) {
    throw ApiError({.status = 404});
  }
  // Fetched once, so that all items are compared against the same offers.
  const std::vector<std::string> offerPackIds = service.getOfferPackIds(call);
  data::ShopResponse shop{.VipStatusResponse = service.vips.GetStatus(call.player)};
  for (const Pack& pack : Packs) {
    shop.ResourcesItems.push_back(MakeShopItem(pack, service.url, offerPackIds));
  }
  for (const Pack& pack : OfferPacks) {  // clients show only those in the player's current offers
    shop.OfferItems.push_back(MakeShopItem(pack, service.url, offerPackIds));
    shop.OfferItems.back().IsOfferItem = true;
  }
  shop.VipSubscriptions = {MakeSubscriptionItem("vip_year", data::PeriodType::Yearly, 2388),
                           MakeSubscriptionItem("vip_month", data::PeriodType::Monthly, 299)};
  return shop;
}

/// Returns the smallest packs that cover the missing amount, if there are any.
data::ContextShopResponse SuggestPacks(Service& service, const Call& call, const data::GetContextShopRequest& request) {
  constexpr std::size_t MaxItems = 3;
  data::CurrentPlayer player = service.accounts.GetPlayer(call.player);
  std::int64_t balance = request.Currency == data::Currency::Chips ? player.Chips : player.Tickets;
  // A balance that already suffices gives 0 instead of a negative amount, and the upper limit
  // makes the cast to int below lossless.
  std::int64_t missingAmount = std::clamp<std::int64_t>(request.Amount - balance, 0, std::numeric_limits<int>::max());
  data::ContextShopResponse shop{.Currency = request.Currency, .AmountNeeded = static_cast<int>(missingAmount)};
  const std::vector<std::string> offerPackIds = service.getOfferPackIds(call);
  // This relies on the ascending order in Packs. If 8000 chips are missing, it picks chips_12000,
  // chips_30000 and chips_75000. If nothing is missing, it picks the three smallest packs of the
  // currency, and if more than 200000 chips are, none.
  for (const Pack& pack : Packs) {  // the smallest ones first
    bool isSuitable = pack.currency == request.Currency && pack.amount >= missingAmount;
    if (isSuitable && shop.ShopItems.size() < MaxItems) {
      shop.ShopItems.push_back(MakeShopItem(pack, service.url, offerPackIds));
    }
  }
  return shop;
}

/// Returns a picture from the client's assets.
net::Reply ServePicture(const Call& call) {
  // The path is relative to the working directory, so the service must be started from the folder
  // that contains `made`.
  auto picture = core::ReadFile("made/pictures/" + std::string(call.pathParameters[0]) + ".png");
  if (!picture) {
    return {.status = 404};
  }
  return {.body = *picture, .headers = {{"Content-Type", "image/png"}}};
}

}  // namespace

void AddShopRoutes(Service& service) {
  // The handlers hold a plain reference to the service. They are stored in its own members, so a
  // shared pointer here would form a cycle and keep the service from ever being destroyed.
  service.vips.OnChanged = [&](std::int64_t player) { service.social.Call(player, "Vip_Updated", Hub::NoData); };
  Api& api = service.api;
  api.AddAtRoot("GET /shop/{}", PublicRoute, ServePicture);
  api.Add("GET /shop/{}/shop-items", [&](const Call& call) { return MakeShopResponse(service, call); });
  api.Add("POST /contextShop/getShopItems", {.isPlayerAction = false},
          [&](const Call& call, const data::GetContextShopRequest& request) {
            return SuggestPacks(service, call, request);
          });
}

}  // namespace service
