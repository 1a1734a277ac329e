#include "service.h"

namespace service {

namespace {

struct Ban {
  std::int64_t PlayerId = 0;
  std::int64_t Until = 0;  // in seconds
  std::string ReasonKey;

  JSON(PlayerId, Until, ReasonKey)
};

struct Payment {
  std::int64_t PlayerId = 0;
  data::Currency Currency = data::Currency::Chips;
  std::int64_t Amount = 0;
  std::string Reason = data::ResourcesUpdateReason::ChangeFromDashboard;

  JSON(PlayerId, Currency, Amount, Reason)
};

}  // namespace

void AddControl(Service& service) {
  constexpr Limits ForAnybody{.isForAnybody = true, .size = 1 << 20};
  Api& api = service.api;

  api.AddBeside("GET /control/situation", [&](const Call&) { return service.situation; }, ForAnybody);
  api.AddBeside(
      "POST /control/situation",
      [&](const Call& call) {
        Situation changed = service.situation;  // what is not named stays as it is
        std::string error = json::ReadText(call.Content().bytes, json::HubPayloads, json::TypeOf<Situation>, &changed);
        if (!error.empty()) {
          throw Refusal({.status = 400, .body = error});
        }
        service.situation = std::move(changed);
      },
      ForAnybody);
  api.AddBeside(
      "POST /control/ban",
      [&](const Call&, const Ban& ban) {
        service.database.Run("update players set banned_until = ?, ban_reason = ? where id = ?", ban.Until,
                             ban.ReasonKey, ban.PlayerId);
      },
      ForAnybody);
  api.AddBeside(
      "POST /control/pay",
      [&](const Call&, const Payment& payment) {
        service.accounts.Pay(payment.PlayerId, payment.Currency, payment.Amount, payment.Reason);
      },
      ForAnybody);
}

}  // namespace service
