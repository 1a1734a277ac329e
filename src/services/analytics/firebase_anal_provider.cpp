/*
 * Hands events to StoreAnalytics under their Firebase names. Both SetUserId and Send check that
 * the service exists, so the other methods can build their parameters without checking.
 */
#include "firebase_anal_provider.h"

#include "data/resources.h"
#include "engine/json/enumerator.h"

namespace client {

void FirebaseAnalProvider::SetUserId(Text userId) {
  if (_analytics) {
    _analytics->SetUserId(userId);
  }
}

void FirebaseAnalProvider::LogAdImpression(Text platform, Text source, Text adUnitId, Text adFormat, double revenue,
                                           Text currency) {
  Send("ad_impression", {{"ad_platform", platform},
                         {"ad_source", source},
                         {"ad_unit_name", adUnitId},
                         {"ad_format", adFormat},
                         {"value", revenue},
                         {"currency", currency}});
}

void FirebaseAnalProvider::LogDailyBonusClaimed(int dayNum) {
  // Day 3 sends only the shared event with day_num 3. Day 5 sends it with day_num 5, followed by
  // "daily_bonus_claimed_5" without parameters.
  Send("daily_bonus_claimed", {{"day_num", std::int64_t{dayNum}}});
  if (dayNum > 3) {  // from day 4, each day also has its own event
    Send("daily_bonus_claimed_" + std::to_string(dayNum));
  }
}

void FirebaseAnalProvider::Send(const std::string& event,
                                const std::vector<device::StoreAnalytics::Parameter>& parameters) {
  if (_analytics) {
    _analytics->LogEvent(event, parameters);
  }
}

/// Sends one event for this currency, and one that all currencies share.
void FirebaseAnalProvider::SendCurrency(const std::string& event, const data::ResourceData& resource) {
  // The enumerator's name becomes part of the event name, so renaming an enumerator also renames
  // the event. The shared event carries the name as a parameter instead.
  std::string currency(json::NameOf(resource.Currency));
  Send(event + "_" + currency, {{"amount", resource.Amount}});
  Send(event, {{"currency", currency}, {"amount", resource.Amount}});
}

}  // namespace client
