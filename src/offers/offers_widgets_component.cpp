/*
 * Fills the lobby's row of tiles from the offers that are available now. A rebuild pairs available
 * handlers with tile templates, then either initializes the tiles in the row again or destroys
 * them and makes new ones. It runs when the component is enabled, and when the offers are updated
 * or the shop is loaded while the node is shown. Each rebuild ends by storing the number of
 * selected offers and raising the count event.
 */
#include "offers_widgets_component.h"

#include "economy/shop/shop_catalogue.h"
#include "offer_handler.h"
#include "offer_widget_component.h"
#include "offers_service.h"

namespace client {

OffersWidgetsComponent::OffersWidgetsComponent() {
  auto rebuild = [this] {
    // A hidden row can skip the update, because OnEnable rebuilds it.
    if (GetNode().IsShown()) {
      Rebuild();
    }
  };
  _offers->OffersUpdated.Add(this, rebuild);
  _shop->ShopLoaded.Add(this, rebuild);
}

void OffersWidgetsComponent::Rebuild() {
  std::vector<WidgetSource> sources = SelectSources();
  if (!TryReuseWidgets(sources)) {
    ReplaceWidgets(sources);
  }
  _widgetCount = static_cast<int>(sources.size());
  WidgetsCountChanged.Raise(_widgetCount);
}

std::vector<OffersWidgetsComponent::WidgetSource> OffersWidgetsComponent::SelectSources() const {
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
  std::vector<WidgetSource> sources;
  for (OfferHandler* handler : _offers->GetAvailableOffersHandlers()) {
    // Offers without an entry, such as "dailyBonus", get no tile. The tiles keep the order of the
    // handlers, which is by descending weight, so the order of this table has no effect.
    auto templateEntry =
        std::ranges::find(Templates, handler->OfferName(), [](const auto& entry) { return entry.first; });
    if (templateEntry != std::end(Templates)) {
      sources.push_back({handler, templateEntry->second});
    }
  }
  return sources;
}

std::vector<OfferWidgetComponent*> OffersWidgetsComponent::ShownWidgets() const {
  std::vector<OfferWidgetComponent*> widgets;
  _widgetRow->ForEachInTree<OfferWidgetComponent>([&](OfferWidgetComponent& widget) { widgets.push_back(&widget); });
  return widgets;
}

bool OffersWidgetsComponent::TryReuseWidgets(const std::vector<WidgetSource>& sources) const {
  std::vector<OfferWidgetComponent*> widgets = ShownWidgets();
  auto getHandler = [](const OfferWidgetComponent* widget) { return &widget->Handler(); };
  // Compares handler addresses in order. Tiles for A, B match the sources A, B even if the data of
  // A has changed, but not the sources B, A.
  bool areSameOffers = std::ranges::equal(widgets, sources, {}, getHandler, &WidgetSource::handler);
  if (!areSameOffers) {
    return false;
  }
  for (std::size_t i = 0; i < sources.size(); ++i) {
    widgets[i]->Initialize(*sources[i].handler);
  }
  return true;
}

void OffersWidgetsComponent::ReplaceWidgets(const std::vector<WidgetSource>& sources) const {
  // ShownWidgets returns a separate list, so destroying tiles does not disturb a walk through the
  // tree.
  for (OfferWidgetComponent* widget : ShownWidgets()) {
    widget->Destroy();
  }
  for (const auto& [handler, templateName] : sources) {
    MakeNode(*GetScope(), templateName, *_widgetRow).Find<OfferWidgetComponent>()->Initialize(*handler);
  }
}

}  // namespace client
