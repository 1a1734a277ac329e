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
  std::vector<Tile> tiles = SelectTiles();
  if (!TryReuseTiles(tiles)) {
    MakeTiles(tiles);
  }
  _widgetCount = static_cast<int>(tiles.size());
  WidgetsCountChanged.Raise(_widgetCount);
}

std::vector<OffersWidgetsComponent::Tile> OffersWidgetsComponent::SelectTiles() const {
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

std::vector<OfferWidgetComponent*> OffersWidgetsComponent::ShownWidgets() const {
  std::vector<OfferWidgetComponent*> widgets;
  _tiles->ForEachDescendant<OfferWidgetComponent>([&](OfferWidgetComponent& tile) { widgets.push_back(&tile); });
  return widgets;
}

bool OffersWidgetsComponent::TryReuseTiles(const std::vector<Tile>& tiles) const {
  std::vector<OfferWidgetComponent*> widgets = ShownWidgets();
  auto handlerOf = [](const OfferWidgetComponent* tile) { return &tile->Handler(); };
  if (!std::ranges::equal(widgets, tiles, {}, handlerOf, &Tile::handler)) {
    return false;
  }
  for (std::size_t i = 0; i < tiles.size(); ++i) {
    widgets[i]->Initialize(*tiles[i].handler);
  }
  return true;
}

void OffersWidgetsComponent::MakeTiles(const std::vector<Tile>& tiles) const {
  for (OfferWidgetComponent* tile : ShownWidgets()) {
    tile->Destroy();
  }
  for (const Tile& tile : tiles) {
    MakeNode(*GetScope(), tile.templateName, *_tiles).Find<OfferWidgetComponent>()->Initialize(*tile.handler);
  }
}

}  // namespace client
