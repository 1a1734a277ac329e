#include "offers_widgets_component.h"

#include "economy/shop/shop_catalogue.h"
#include "offer_handler.h"
#include "offer_widget_component.h"
#include "offers_service.h"

namespace client {

OffersWidgetsComponent::OffersWidgetsComponent() {
  auto rebuild = [this] {
    if (GetNode().IsShown()) {
      Rebuild();
    }
  };
  _offers->OffersUpdated.Add(this, rebuild);
  _shop->ShopLoaded.Add(this, rebuild);
}

void OffersWidgetsComponent::Rebuild() {
  constexpr std::pair<std::string_view, const char*> Templates[] = {
      {"bankrupt", "BankruptOfferWidget"},
      {"nameAndAvatar", "NameAndAvatarOfferWidget"},
      {"rewarded", "RewardedOfferWidget"},
      {"ticketsAd", "TicketsAdOfferWidget"},
      {"leagueRatingMultiplier", "LeagueRatingMultiplierOfferWidget"},
      {"wheelOfFortune", "WheelOfFortuneOfferWidget"},
      {"emaOffer", "EmaOfferWidget"},
      {"lifetimeOffer", "LifetimeOfferWidget"},
      {"tournamentTicketsOffer", "TournamentTicketsOfferWidget"},
  };
  _tiles->ForEachBelow<OfferWidgetComponent>([](OfferWidgetComponent& tile) { tile.Destroy(); });
  _count = 0;
  for (OfferHandler* handler : _offers->GetAvailableOffersHandlers()) {
    auto found = std::ranges::find(Templates, handler->OfferName(), [](const auto& each) { return each.first; });
    if (found != std::end(Templates)) {
      MakeNode(*Home(), found->second, *_tiles).Find<OfferWidgetComponent>()->Initialize(*handler);
      ++_count;
    }
  }
  WidgetsCountChanged.Raise(_count);
}

}  // namespace client
