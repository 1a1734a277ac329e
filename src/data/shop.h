#pragma once

#include <chrono>

#include "resources.h"
#include "vip.h"

namespace data {

/// The store or payment service that handles purchases.
enum class ShopPlatform { YooKassa = 0, RuStore = 1, GooglePlay = 2, AppStore = 3, CloudPayments = 4 };

struct ShopItemResponse {
  std::string Id;
  std::string Title;
  std::string PhotoUrl;
  std::string Description;
  int Discount = 0;  // in percent
  std::optional<int> Price;
  bool ForCollapsedSection = false;

  JSON(Id, Title, Named("image", PhotoUrl), Description, Discount, Price, ForCollapsedSection)
};

/// A pack of chips or tickets.
struct ShopResourceItemResponse : ShopItemResponse {
  bool IsOfferItem = false;
  std::string Group;  // "Chips" or "Tickets"; others are not shown
  int PurchaseBonusPercent = 0;
  std::vector<ResourceData> Resources;
  std::vector<ResourceData> VipResources;
  std::string LabelType;
  bool IsVisible = false;

  JSON(Base<ShopItemResponse>(this), IsOfferItem, Group, PurchaseBonusPercent, Resources, VipResources, LabelType,
       IsVisible)
};

struct ShopOfferItemResponse : ShopItemResponse {
  std::string OfferName;

  JSON(Base<ShopItemResponse>(this), OfferName)
};

enum class SubscriptionPeriodUnit { Day = 0, Week = 1, Month = 2, Year = 3 };
enum class PeriodType { Monthly = 0, Yearly = 1 };

struct ShopSubscriptionItemPeriod {
  SubscriptionPeriodUnit Unit = SubscriptionPeriodUnit::Day;
  int UnitsCount = 0;
  PeriodType Type = PeriodType::Monthly;

  JSON(Unit, UnitsCount, Type)

  /// Returns the end of a subscription period that begins at `start`. A month that begins on January 31 ends on the
  /// last day of February.
  json::Date GetPeriodEndTimeStartFrom(json::Date start) const { return Add(start, UnitsCount); }
  json::Date GetPeriodStartTimeEndingAt(json::Date end) const { return Add(end, -UnitsCount); }
  json::Date::duration GetPeriodDurationStartFrom(json::Date start) const {
    return GetPeriodEndTimeStartFrom(start) - start;
  }

  /// Returns Month or Year, whichever is closer to the length of a subscription period that starts now.
  SubscriptionPeriodUnit DecideMontlyOrYearly(json::Date now) const;

 private:
  json::Date Add(json::Date time, int unitCount) const;
};

struct ShopSubscriptionItemResponse : ShopItemResponse {
  ShopSubscriptionItemPeriod Period;
  std::optional<int> FreeTrialDaysDuration;

  JSON(Base<ShopItemResponse>(this), Period, FreeTrialDaysDuration)
};

struct ShopResponse {
  std::optional<PlayerVipStatusResponse> VipStatusResponse;
  std::vector<ShopResourceItemResponse> ResourcesItems;
  std::vector<ShopResourceItemResponse> OfferItems;
  std::vector<ShopSubscriptionItemResponse> VipSubscriptions;
  std::string SubscriptionsManagementUrl;

  JSON(Named("vipStatus", VipStatusResponse), ResourcesItems, OfferItems, VipSubscriptions, SubscriptionsManagementUrl)
};

/// Shop items for a player who cannot afford something. They cover the missing amount.
struct ContextShopResponse {
  data::Currency Currency = data::Currency::Chips;
  int AmountNeeded = 0;
  std::vector<ShopResourceItemResponse> ShopItems;

  JSON(Currency, AmountNeeded, ShopItems)
};

struct GetContextShopRequest {
  data::ShopPlatform ShopPlatform = data::ShopPlatform::RuStore;
  data::Currency Currency = data::Currency::Chips;
  std::int64_t Amount = 0;

  JSON(As<ByName>(ShopPlatform), As<ByName>(Currency), Amount)
};

}  // namespace data
