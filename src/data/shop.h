#pragma once

#include <chrono>

#include "resources.h"
#include "vip.h"

namespace data {

/// The store through which the client is sold.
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

/// Chips or tickets to buy.
struct ShopResourceItemResponse : ShopItemResponse {
  bool IsOfferItem = false;
  std::string Group;  // Chips or Tickets, or what is not shown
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

  /// The end of a period that begins then, by the calendar: a month from the 31st ends with the next month.
  json::Date GetPeriodEndTimeStartFrom(json::Date start) const { return Add(start, UnitsCount); }
  json::Date GetPeriodStartTimeEndingAt(json::Date end) const { return Add(end, -UnitsCount); }
  json::Date::duration GetPeriodDurationStartFrom(json::Date start) const {
    return GetPeriodEndTimeStartFrom(start) - start;
  }

  /// Which of the two it is nearer to: Month or Year.
  SubscriptionPeriodUnit DecideMontlyOrYearly(json::Date now) const;

 private:
  json::Date Add(json::Date time, int count) const;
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

/// What would cover an amount that the player lacks.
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
