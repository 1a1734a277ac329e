#pragma once

#include "net/rest/rest_caller.h"

namespace data {
enum class ShopPlatform;
struct ClaimOfferResponse;
struct LobbyOfferResponse;
}  // namespace data

namespace client {

class AppRuntimeConfig;
class AuthorizedRestService;

/// The player's situation, which the server considers when it chooses offers.
struct OfferContext {
  bool IsLastBetUnavailable = false;
  bool IsGameEnded = false;
  bool IsPredictedAsSpend = false;
  bool IsPredictedAsChurn = false;

  bool operator==(const OfferContext&) const = default;
};

/// Loads, claims and rejects special offers that the player sees in the lobby.
class OffersServerMethods : public Service {
 public:
  /// Returns std::nullopt if the request fails.
  Task<std::optional<data::LobbyOfferResponse>> GetLobbyOffers(OfferContext context, data::ShopPlatform shopPlatform,
                                                               CancellationToken token = {});

  /// `T` must be an instance of the template data::GetLobbyOfferResponse.
  template <class T>
  Task<std::optional<T>> GetLobbyOffer(std::string offerName, OfferContext context, data::ShopPlatform shopPlatform,
                                       CancellationToken token = {}) {
    auto result =
        co_await Rest().template Get<std::optional<T>>(OfferPath(std::move(offerName), context, shopPlatform), token);
    co_return std::move(result.Item);
  }

  /// `offer` is the offer as the player saw it. Also succeeds if the server has since withdrawn the offer.
  Task<RequestResultOf<data::ClaimOfferResponse>> ClaimOffer(std::string offerName, json::Raw offer,
                                                             OfferContext context, data::ShopPlatform shopPlatform);
  Task<RequestResult> RejectOffer(std::string offerName, OfferContext context);
  Task<RequestResult> MarkOfferAsSeen(std::string offerName, OfferContext context);

 private:
  /// Also succeeds if the offer no longer exists.
  Task<RequestResult> DismissOffer(std::string path, OfferContext context);
  Task<RequestResultOf<data::ClaimOfferResponse>> FindClaimOutcome(std::string offerName, json::Raw previousOffer,
                                                                   OfferContext context,
                                                                   data::ShopPlatform shopPlatform);
  RestCaller& Rest() const;  // for GetLobbyOffer, because AuthorizedRestService is incomplete in this header
  std::string OfferPath(std::string offerName, OfferContext context, data::ShopPlatform shopPlatform) const;

  Inject<AuthorizedRestService> _rest;
  Inject<AppRuntimeConfig> _config;
};

}  // namespace client
