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
  if (!TryReuseWidgets(tiles)) {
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
    auto templateEntry =
        std::ranges::find(Templates, handler->OfferName(), [](const auto& entry) { return entry.first; });
    if (templateEntry != std::end(Templates)) {
      tiles.push_back({handler, templateEntry->second});
    }
  }
  return tiles;
}

std::vector<OfferWidgetComponent*> OffersWidgetsComponent::ShownWidgets() const {
  std::vector<OfferWidgetComponent*> widgets;
  _tiles->ForEachDescendant<OfferWidgetComponent>([&](OfferWidgetComponent& widget) { widgets.push_back(&widget); });
  return widgets;
}

bool OffersWidgetsComponent::TryReuseWidgets(const std::vector<Tile>& tiles) const {
  std::vector<OfferWidgetComponent*> widgets = ShownWidgets();
  auto getHandler = [](const OfferWidgetComponent* widget) { return &widget->Handler(); };
  bool areSameOffers = std::ranges::equal(widgets, tiles, {}, getHandler, &Tile::handler);
  if (!areSameOffers) {
    return false;
  }
  for (std::size_t i = 0; i < tiles.size(); ++i) {
    widgets[i]->Initialize(*tiles[i].handler);
  }
  return true;
}

void OffersWidgetsComponent::MakeTiles(const std::vector<Tile>& tiles) const {
  for (OfferWidgetComponent* widget : ShownWidgets()) {
    widget->Destroy();
  }
  for (const Tile& tile : tiles) {
    MakeNode(*GetScope(), tile.templateName, *_tiles).Find<OfferWidgetComponent>()->Initialize(*tile.handler);
  }
}

}  // namespace client
