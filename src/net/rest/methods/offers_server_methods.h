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

/// What the server considers when it makes an offer.
struct OfferCircumstances {
  bool IsLastBetUnavailable = false;
  bool IsGameEnded = false;
  bool IsPredictedAsSpend = false;
  bool IsPredictedAsChurn = false;
};

/// What the lobby offers to the player.
class OffersServerMethods : public Service {
 public:
  /// None if the call has failed.
  Task<std::optional<data::LobbyOfferResponse>> GetLobbyOffers(OfferCircumstances circumstances,
                                                               data::ShopPlatform shopPlatform,
                                                               CancellationToken token = {});

  /// T is a data::GetLobbyOfferResponse.
  template <class T>
  Task<std::optional<T>> GetLobbyOffer(std::string offerName, OfferCircumstances circumstances,
                                       data::ShopPlatform shopPlatform, CancellationToken token = {}) {
    auto result = co_await Rest().template Get<std::optional<T>>(
        OfferPath(std::move(offerName), circumstances, shopPlatform), token);
    co_return std::move(result.Item);
  }

  /// `offer` is as the player has seen it. One that the server has taken back counts as claimed.
  Task<RequestResultOf<data::ClaimOfferResponse>> ClaimOffer(std::string offerName, json::Raw offer,
                                                             OfferCircumstances circumstances,
                                                             data::ShopPlatform shopPlatform);
  Task<RequestResult> RejectOffer(std::string offerName, OfferCircumstances circumstances);
  Task<RequestResult> MarkOfferAsSeen(std::string offerName, OfferCircumstances circumstances);

 private:
  /// In a way that the server knows. What is not offered any more is put aside.
  Task<RequestResult> PutAside(std::string way, const std::string& offerName, OfferCircumstances circumstances);
  Task<RequestResultOf<data::ClaimOfferResponse>> FindClaim(std::string offerName, json::Raw before,
                                                            OfferCircumstances circumstances,
                                                            data::ShopPlatform shopPlatform);
  RestCaller& Rest() const;
  std::string OfferPath(std::string offerName, OfferCircumstances circumstances, data::ShopPlatform shopPlatform) const;

  Inject<AuthorizedRestService> _rest;
  Inject<AppRuntimeConfig> _config;
};

}  // namespace client
