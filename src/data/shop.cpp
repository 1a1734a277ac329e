/*
 * Works out by calendar rules when a subscription period ends or begins, and whether its length is
 * nearer to a month or a year. Negative counts go back in time.
 */
#include "shop.h"

namespace data {

namespace {

json::Date AddMonths(json::Date time, int count) {
  using namespace std::chrono;
  // The time of day is split off here and added back unchanged at the end.
  auto day = floor<days>(time);
  year_month_day date(day);
  year_month month = year_month(date.year(), date.month()) + months(count);
  // Clamps the day to the target month: January 31 plus one month gives February 28, or 29 in a
  // leap year.
  auto lastDay = (month / std::chrono::last).day();
  return sys_days(month / std::min(date.day(), lastDay)) + (time - day);
}

}  // namespace

json::Date ShopSubscriptionItemPeriod::Add(json::Date time, int unitCount) const {
  switch (Unit) {
    case SubscriptionPeriodUnit::Day:
      return time + std::chrono::days(unitCount);
    case SubscriptionPeriodUnit::Week:
      return time + std::chrono::weeks(unitCount);
    case SubscriptionPeriodUnit::Month:
      return AddMonths(time, unitCount);
    case SubscriptionPeriodUnit::Year:
      return AddMonths(time, 12 * unitCount);
  }
  throw std::invalid_argument("Unit");
}

SubscriptionPeriodUnit ShopSubscriptionItemPeriod::DecideMontlyOrYearly(json::Date now) const {
  constexpr double DaysPerMonth = 30;
  constexpr double DaysPerYear = 365;
  double days = std::chrono::duration<double, std::ratio<86400>>(GetPeriodDurationStartFrom(now)).count();
  // A 90-day period is 60 days from a month and 275 from a year, so it counts as Month.
  bool isCloserToMonth = std::abs(days - DaysPerMonth) < std::abs(days - DaysPerYear);
  return isCloserToMonth ? SubscriptionPeriodUnit::Month : SubscriptionPeriodUnit::Year;
}

}  // namespace data
