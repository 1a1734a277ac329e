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
  std::vector<OfferWidgetComponent*> shown;
  _tiles->ForEachBelow<OfferWidgetComponent>([&](OfferWidgetComponent& tile) { shown.push_back(&tile); });
  std::vector<std::pair<OfferHandler*, const char*>> offers;
  for (OfferHandler* handler : _offers->GetAvailableOffersHandlers()) {
    auto found = std::ranges::find(Templates, handler->OfferName(), [](const auto& each) { return each.first; });
    if (found != std::end(Templates)) {
      offers.emplace_back(handler, found->second);
    }
  }
  auto isOf = [](const OfferWidgetComponent* tile, const auto& offer) { return &tile->Handler() == offer.first; };
  bool staysAll = std::ranges::equal(shown, offers, isOf);  // as a finger may rest on one
  for (std::size_t i = 0; i < shown.size(); ++i) {
    staysAll ? shown[i]->Initialize(*offers[i].first) : shown[i]->Destroy();
  }
  for (const auto& [handler, view] : offers) {
    if (!staysAll) {
      MakeNode(*Home(), view, *_tiles).Find<OfferWidgetComponent>()->Initialize(*handler);
    }
  }
  _count = static_cast<int>(offers.size());
  WidgetsCountChanged.Raise(_count);
}

}  // namespace client
