/*
 * Sends claims, rejections and seen notices for one offer to the server, each with a context
 * collected at that moment. A successful claim raises OfferClaimed, through which OffersService
 * refreshes the handlers of the offers that changed.
 */
#include "offer_handler.h"

#include "economy/shop/shop_catalogue.h"
#include "net/rest/methods/offers_server_methods.h"
#include "net/rest/server_methods.h"
#include "room/last_game_data_keeper.h"
#include "services/configs/remote_config.h"

namespace client {

OfferContext OfferContextProvider::Get() const {
  return {.IsLastBetUnavailable = _lastGame->LastBetUnavailable(),
          .IsGameEnded = _lastGame->GameEnded(),
          .IsPredictedAsSpend = _remoteConfig->PredictedAsSpend(),
          .IsPredictedAsChurn = _remoteConfig->PredictedAsChurn()};
}

Task<> OfferHandler::ShowOfferPopup(CancellationToken token, bool manualOpen) {
  // Counted for manual and automatic openings alike. OffersService compares it with the count
  // stored in its queue, to skip popups shown since.
  ++TimesShown;
  ManualOpen = manualOpen;
  return ShowPopup(token);
}

Task<bool> OfferHandler::ClaimOffer(AdReward reward) {
  auto result = co_await _serverMethods->Offers->ClaimOffer(_name, OfferToJson(), _offerContext->Get(),
                                                            _shop->ItemsShopPlatform());
  if (!result.Success()) {
    LogError("Failed to claim the offer {0}: {1}", _name, result.Reason());
    co_return false;
  }
  reward.Consume();
  // Listeners may replace or clear this offer, so callers must read Offer() again after a claim.
  OfferClaimed.Raise(result.Item.UpdatedOffers);
  co_return true;
}

void OfferHandler::RejectOffer() { Start(_serverMethods->Offers->RejectOffer(_name, _offerContext->Get())); }

void OfferHandler::MarkOfferAsSeen() { Start(_serverMethods->Offers->MarkOfferAsSeen(_name, _offerContext->Get())); }

}  // namespace client
