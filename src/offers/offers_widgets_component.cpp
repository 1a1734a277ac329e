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
  std::vector<Tile> tiles = Choose();
  if (!KeepTiles(tiles)) {
    MakeTiles(tiles);
  }
  _count = static_cast<int>(tiles.size());
  WidgetsCountChanged.Raise(_count);
}

std::vector<OffersWidgetsComponent::Tile> OffersWidgetsComponent::Choose() const {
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
  std::vector<Tile> tiles;
  for (OfferHandler* handler : _offers->GetAvailableOffersHandlers()) {
    auto found = std::ranges::find(Templates, handler->OfferName(), [](const auto& each) { return each.first; });
    if (found != std::end(Templates)) {
      tiles.push_back({handler, found->second});
    }
  }
  return tiles;
}

std::vector<OfferWidgetComponent*> OffersWidgetsComponent::Shown() const {
  std::vector<OfferWidgetComponent*> shown;
  _tiles->ForEachBelow<OfferWidgetComponent>([&](OfferWidgetComponent& tile) { shown.push_back(&tile); });
  return shown;
}

bool OffersWidgetsComponent::KeepTiles(const std::vector<Tile>& tiles) const {
  std::vector<OfferWidgetComponent*> shown = Shown();
  auto handlerOf = [](const OfferWidgetComponent* tile) { return &tile->Handler(); };
  if (!std::ranges::equal(shown, tiles, {}, handlerOf, &Tile::handler)) {
    return false;
  }
  for (std::size_t i = 0; i < tiles.size(); ++i) {
    shown[i]->Initialize(*tiles[i].handler);
  }
  return true;
}

void OffersWidgetsComponent::MakeTiles(const std::vector<Tile>& tiles) const {
  for (OfferWidgetComponent* tile : Shown()) {
    tile->Destroy();
  }
  for (const Tile& tile : tiles) {
    MakeNode(*Home(), tile.view, *_tiles).Find<OfferWidgetComponent>()->Initialize(*tile.handler);
  }
}

}  // namespace client
