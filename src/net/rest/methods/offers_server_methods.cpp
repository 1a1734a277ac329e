/*
 * Builds the requests for lobby offers, each with the player's situation in the query. Claiming is
 * the delicate part: the caller passes the offer as it was before the claim, and if the outcome
 * has to be found out, the offers are loaded again and the two states are compared. Rejecting an
 * offer and marking it as seen share one idempotent path that needs no such comparison.
 */
#include "offers_server_methods.h"

#include "data/offers.h"
#include "engine/core/text.h"
#include "net/rest/authorized_rest_service.h"
#include "net/rest/url.h"
#include "runtime/app_runtime_config.h"
#include "util/result_keys.h"

namespace client {

namespace {

/// One day in the calendar of daily bonuses.
struct BonusDay {
  bool Claimed = false;

  JSON(Claimed)

  bool operator==(const BonusDay&) const = default;
};

/// The parts of an offer that change when it is claimed. Used to find out whether a claim has succeeded.
struct ClaimState {
  // A missing offer is represented by an empty optional around this struct, not by false here.
  bool CanClaim = false;
  std::optional<int> AvailableChargeIndex;
  std::optional<int> AvailableTierIndex;
  std::optional<std::int64_t> ActiveMultiplierExpiredTimestamp;
  std::vector<BonusDay> Days;  // needed because CanClaim stays true if the next day's bonus is already available

  JSON(CanClaim, AvailableChargeIndex, AvailableTierIndex, ActiveMultiplierExpiredTimestamp, Days)

  /// Returns std::nullopt if there is no offer.
  static std::optional<ClaimState> Of(const json::Raw& offer) {
    // Fields other than those listed in JSON() don't take part in the comparison. A JSON null
    // becomes std::nullopt, which FindClaimOutcome relies on for offers that are gone.
    return json::FromText<std::optional<ClaimState>>(offer.text, json::Plain).value;
  }

  /// Ignores what changes without a claim: a cooldown may have ended, or a multiplier expired.
  bool WasClaimedSince(const ClaimState& previous) const {
    // An empty optional is less than any value. From 1000 to 2000, or from none to 2000, is an
    // extension; from 1000 to none is an expiry and gives false.
    bool wasMultiplierExtended = ActiveMultiplierExpiredTimestamp > previous.ActiveMultiplierExpiredTimestamp;
    // One difference is enough. If CanClaim stays true but the charge index goes from 0 to 1, the
    // offer was claimed. CanClaim turning from false to true proves nothing, so only its present
    // value is tested.
    return !CanClaim || wasMultiplierExtended || AvailableChargeIndex != previous.AvailableChargeIndex ||
           AvailableTierIndex != previous.AvailableTierIndex || Days != previous.Days;
  }
};

Path PathWithContext(std::string basePath, const AppRuntimeConfig& config, const OfferContext& context) {
  return Path(std::move(basePath))
      .With("platform", config.GetEnvironmentName())  // such as "unity_android_portal"
      .With("isLastBetUnavailable", context.IsLastBetUnavailable)
      .With("isGameEnded", context.IsGameEnded)
      .With("isPredictedAsSpend", context.IsPredictedAsSpend)
      .With("isPredictedAsChurn", context.IsPredictedAsChurn);
}

}  // namespace

RestCaller& OffersServerMethods::Rest() const { return *_rest; }

std::string OffersServerMethods::OfferPath(std::string offerName, OfferContext context,
                                           data::ShopPlatform shopPlatform) const {
  // The result is a Path that converts to std::string on return. Both extra parameters follow
  // those of the context.
  return PathWithContext("/offers/lobby/getOffer", *_config, context)
      .With("shopPlatform", shopPlatform)
      .With("offerName", offerName);
}

Task<std::optional<data::LobbyOfferResponse>> OffersServerMethods::GetLobbyOffers(OfferContext context,
                                                                                  data::ShopPlatform shopPlatform,
                                                                                  CancellationToken token) {
  Path path = PathWithContext("/offers/lobby", *_config, context).With("shopPlatform", shopPlatform);
  // A failed request and a null response both end up as std::nullopt, so callers can't tell them
  // apart.
  auto result = co_await _rest->Query<std::optional<data::LobbyOfferResponse>>(path, "null", token);
  co_return std::move(result.Item);
}

Task<RequestResultOf<data::ClaimOfferResponse>> OffersServerMethods::ClaimOffer(std::string offerName, json::Raw offer,
                                                                                OfferContext context,
                                                                                data::ShopPlatform shopPlatform) {
  // This function isn't a coroutine, so its parameters are gone once it returns the task. The
  // lambda therefore has to hold copies; captured references would dangle by the time the lookup
  // runs. It also keeps the offer from before the claim, without which there is nothing to compare
  // with.
  return _rest->SendOnceOrFindOutcome<data::ClaimOfferResponse>(
      {.url = PathWithContext("/offers/lobby/claim/" + PercentEncode(offerName), *_config, context),
       .alreadyDoneErrors = {ResultKeys::OfferNotAssigned},
       .stateBeforeCall = json::ToText(ClaimState::Of(offer), json::Plain)},
      [=, this] { return FindClaimOutcome(offerName, offer, context, shopPlatform); });
}

Task<RequestResultOf<data::ClaimOfferResponse>> OffersServerMethods::FindClaimOutcome(std::string offerName,
                                                                                      json::Raw previousOffer,
                                                                                      OfferContext context,
                                                                                      data::ShopPlatform shopPlatform) {
  // The context and shop platform are those of the claim, so that the server is asked for offers
  // under the same conditions.
  std::optional<data::LobbyOfferResponse> currentOffers = co_await GetLobbyOffers(context, shopPlatform);
  // Without a list, a missing offer would look claimed, so this case must be handled before the
  // lookup by name.
  if (!currentOffers) {
    co_return OutcomeUnknownError();
  }
  // If the offer is gone, it counts as claimed. The [] then adds a null, so that the client removes it.
  json::Raw& currentOffer = currentOffers->Offers[offerName];
  // currentOffer refers to an entry of the map, so it must be read before the map is moved into
  // the result below.
  std::optional<ClaimState> currentState = ClaimState::Of(currentOffer);
  // If the caller's offer was null, the default state stands in: nothing claimable, no indexes and
  // no days.
  ClaimState previousState = ClaimState::Of(previousOffer).value_or(ClaimState());
  // With CanClaim true and charge index 0 both before and now, and the rest equal, the claim
  // wasn't made. If the index is now 1, it was.
  bool isUnclaimed = currentState && !currentState->WasClaimedSince(previousState);
  if (isUnclaimed) {
    co_return ChangeNotMadeError();
  }
  // The result carries the whole reloaded map, not just the claimed offer.
  co_return RequestResultOf<data::ClaimOfferResponse>::CreateSuccess({std::move(currentOffers->Offers)});
}

Task<RequestResult> OffersServerMethods::RejectOffer(std::string offerName, OfferContext context) {
  // The name is one segment of the path, so it is encoded: a '/' in it would otherwise split the
  // segment.
  return DismissOffer("/offers/lobby/reject/" + PercentEncode(offerName), context);
}

Task<RequestResult> OffersServerMethods::MarkOfferAsSeen(std::string offerName, OfferContext context) {
  return DismissOffer("/offers/lobby/markAsSeen/" + PercentEncode(offerName), context);
}

Task<RequestResult> OffersServerMethods::DismissOffer(std::string path, OfferContext context) {
  // Either error means that there is nothing left to dismiss, so both callers can share the list.
  return _rest->SendIdempotent(
      {.url = PathWithContext(std::move(path), *_config, context),
       .alreadyDoneErrors = {ResultKeys::OffersAlreadyRejected, ResultKeys::OfferNotAssigned}});
}

}  // namespace client
