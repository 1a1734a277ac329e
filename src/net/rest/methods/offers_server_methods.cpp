#include "offers_server_methods.h"

#include "data/offers.h"
#include "engine/core/text.h"
#include "net/rest/authorized_rest_service.h"
#include "net/rest/url.h"
#include "runtime/app_runtime_config.h"

namespace client {

namespace {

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

Task<RequestResultOf<data::ClaimOfferResponse>> OffersServerMethods::ClaimOffer(std::string offerName,
                                                                                OfferCircumstances circumstances,
                                                                                CancellationToken token) {
  Path path = MakePath("/offers/lobby/claim/" + PercentEncoded(offerName), *_config, circumstances);
  return _rest->Post<data::ClaimOfferResponse>(path, "null", token);
}

Task<RequestResult> OffersServerMethods::RejectOffer(std::string offerName, OfferCircumstances circumstances,
                                                     CancellationToken token) {
  return _rest->Post(MakePath("/offers/lobby/reject/" + PercentEncoded(offerName), *_config, circumstances), {}, token);
}

Task<RequestResult> OffersServerMethods::MarkOfferAsSeen(std::string offerName, OfferCircumstances circumstances,
                                                         CancellationToken token) {
  return _rest->Post(MakePath("/offers/lobby/markAsSeen/" + PercentEncoded(offerName), *_config, circumstances), {},
                     token);
}

}  // namespace client
