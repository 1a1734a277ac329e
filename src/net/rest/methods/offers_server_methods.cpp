#include "offers_server_methods.h"

#include "data/offers.h"
#include "engine/core/text.h"
#include "net/rest/authorized_rest_service.h"
#include "net/rest/url.h"
#include "runtime/app_runtime_config.h"
#include "util/result_keys.h"

namespace client {

namespace {

/// A day of the daily bonus.
struct Day {
  bool Claimed = false;

  JSON(Claimed)

  bool operator==(const Day&) const = default;
};

/// What changes in an offer when it is claimed.
struct Charge {
  bool CanClaim = false;
  std::optional<int> AvailableChargeIndex;
  std::optional<int> AvailableTierIndex;
  std::optional<std::int64_t> ActiveMultiplierExpiredTimestamp;
  std::vector<Day> Days;  // of which the next one can be claimed at once after midnight

  JSON(CanClaim, AvailableChargeIndex, AvailableTierIndex, ActiveMultiplierExpiredTimestamp, Days)

  bool operator==(const Charge&) const = default;

  /// None if there is no offer.
  static std::optional<Charge> Of(const json::Raw& offer) {
    return json::FromText<std::optional<Charge>>(offer.text, json::Plain).value;
  }
};

Path MakePath(std::string start, const AppRuntimeConfig& config, const OfferCircumstances& circumstances) {
  return Path(std::move(start))
      .With("platform", config.GetEnvironmentName())
      .With("isLastBetUnavailable", circumstances.IsLastBetUnavailable)
      .With("isGameEnded", circumstances.IsGameEnded)
      .With("isPredictedAsSpend", circumstances.IsPredictedAsSpend)
      .With("isPredictedAsChurn", circumstances.IsPredictedAsChurn);
}

}  // namespace

RestCaller& OffersServerMethods::Rest() const { return *_rest; }

std::string OffersServerMethods::OfferPath(std::string offerName, OfferCircumstances circumstances,
                                           data::ShopPlatform shopPlatform) const {
  return MakePath("/offers/lobby/getOffer", *_config, circumstances)
      .With("shopPlatform", shopPlatform)
      .With("offerName", offerName);
}

Task<std::optional<data::LobbyOfferResponse>> OffersServerMethods::GetLobbyOffers(OfferCircumstances circumstances,
                                                                                  data::ShopPlatform shopPlatform,
                                                                                  CancellationToken token) {
  Path path = MakePath("/offers/lobby", *_config, circumstances).With("shopPlatform", shopPlatform);
  auto result = co_await _rest->Ask<std::optional<data::LobbyOfferResponse>>(path, "null", token);
  co_return std::move(result.Item);
}

Task<RequestResultOf<data::ClaimOfferResponse>> OffersServerMethods::ClaimOffer(std::string offerName, json::Raw offer,
                                                                                OfferCircumstances circumstances,
                                                                                data::ShopPlatform shopPlatform) {
  return _rest->DoOnce<data::ClaimOfferResponse>(
      {.url = MakePath("/offers/lobby/claim/" + PercentEncoded(offerName), *_config, circumstances),
       .doneKeys = {ResultKeys::OfferNotAssigned},
       .shown = json::ToText(Charge::Of(offer), json::Plain)},
      [=, this] { return FindClaim(offerName, offer, circumstances, shopPlatform); });
}

Task<RequestResultOf<data::ClaimOfferResponse>> OffersServerMethods::FindClaim(std::string offerName, json::Raw before,
                                                                               OfferCircumstances circumstances,
                                                                               data::ShopPlatform shopPlatform) {
  std::optional<data::LobbyOfferResponse> all = co_await GetLobbyOffers(circumstances, shopPlatform);
  if (!all) {
    co_return RequestResult::CreateTimeout();
  }
  json::Raw now = all->Offers[offerName];
  if (std::optional<Charge> left = Charge::Of(now); left && left->CanClaim && left == Charge::Of(before)) {
    co_return NotDone();
  }
  co_return RequestResultOf<data::ClaimOfferResponse>::CreateSuccess({std::move(all->Offers)});
}

Task<RequestResult> OffersServerMethods::RejectOffer(std::string offerName, OfferCircumstances circumstances) {
  return PutAside("reject", offerName, circumstances);
}

Task<RequestResult> OffersServerMethods::MarkOfferAsSeen(std::string offerName, OfferCircumstances circumstances) {
  return PutAside("markAsSeen", offerName, circumstances);
}

Task<RequestResult> OffersServerMethods::PutAside(std::string way, const std::string& offerName,
                                                  OfferCircumstances circumstances) {
  std::string start = "/offers/lobby/" + way + "/" + PercentEncoded(offerName);
  return _rest->Ensure({.url = MakePath(std::move(start), *_config, circumstances),
                        .doneKeys = {ResultKeys::OffersAlreadyRejected, ResultKeys::OfferNotAssigned}});
}

}  // namespace client
