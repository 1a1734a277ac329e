/*
 * Builds the row of offer tiles in the lobby and fills each according to its kind of offer.
 * Rebuild makes a widget for each available handler that has a template and hands it over through
 * Initialize. Redraw then calls the Present of that kind, which fills the shared OfferTile or
 * returns false to have the widget destroyed. Timers on the tiles lead back to Redraw, hide the
 * badge or remove the widget.
 */
#include "offer_widgets.h"

#include <numeric>

#include "economy/shop/shop_catalogue.h"
#include "offers_service.h"
#include "runtime/time_service.h"

namespace client {

// Resets the badge to its label and hides the timer, so a Present that wants a countdown has to
// call ShowTimer after this.
void OfferTile::ShowOffer(const data::ClaimableOfferWithPopupResponse& offer) const {
  bool isForAd = offer.ClaimType == data::ClaimType::WatchAd;
  _vip->SetActive(offer.StyleType == data::StyleType::Vip);
  _badge->SetActive(true);
  _ad->SetActive(isForAd);
  _label->SetActive(true);
  _label->SetText(isForAd ? "ui.offer_tile.text.watch" : "ui.modal.button.collect");
  _timer->SetActive(false);
}

void OfferTile::ShowTimer(std::int64_t until, std::function<void()> then) const {
  _badge->SetActive(true);
  _ad->SetActive(false);
  _label->SetActive(false);
  _timer->SetActive(true);
  _timer->RunUntilTimestampSeconds(until, std::move(then));
}

OfferWidgetComponent::OfferWidgetComponent() {
  // The handler is read at the tap, not here, where it is still null.
  _tile->Clicked.Add(this, [this] { Start(_offers->ManualShowOfferPopup(_handler->OfferName())); });
}

void OfferWidgetComponent::Initialize(OfferHandler& handler) {
  _handler = &handler;
  Redraw();
}

void OfferWidgetComponent::Redraw() {
  // The offer is checked first because Present dereferences it.
  if (!_handler->Offer() || !Present()) {
    Destroy();
  }
}

bool BankruptOfferWidget::Present() {
  const auto& offer = Offer<data::BankruptOfferResponse>();
  _tile->ShowOffer(offer);
  _tile->ShowReward({data::Currency::Chips, offer.ChipsReward});
  return true;
}

bool NameAndAvatarOfferWidget::Present() {
  const auto& offer = Offer<data::NameAndAvatarOfferResponse>();
  _tile->ShowOffer(offer);
  _tile->ShowReward(offer.Reward);
  return true;
}

bool RewardedOfferWidget::Present() {
  const auto& offer = Offer<data::RewardedOfferResponse>();
  auto rewards = offer.AvailableRewards.find(offer.RewardsLeague);
  // A league without an entry and one with an empty list are treated alike, which keeps front()
  // below valid.
  if (rewards == offer.AvailableRewards.end() || rewards->second.empty()) {
    LogError("No rewards in rewarded offer");
    return false;
  }
  _tile->ShowOffer(offer);
  _tile->ShowReward(rewards->second.front());
  if (!Handler().CanClaim() && offer.NextChargeTimestamp) {
    _tile->ShowTimer(*offer.NextChargeTimestamp, [this] { Redraw(); });
  }
  return true;
}

bool TicketsAdOfferWidget::Present() {
  const auto& offer = Offer<data::TicketsAdOfferResponse>();
  // Adds up the tiers still to be had: with tiers of 10, 20 and 30 and index 1, the tile shows 50.
  // A missing or negative index counts from the first tier, and one past the end is clamped and
  // gives 0.
  std::size_t first = static_cast<std::size_t>(std::max(offer.AvailableTierIndex.value_or(0), 0));
  auto tiers = std::span(offer.Tiers).subspan(std::min(first, offer.Tiers.size()));
  _tile->ShowOffer(offer);
  _tile->ShowReward({data::Currency::Tickets, std::reduce(tiers.begin(), tiers.end(), std::int64_t{0})});
  if (!offer.CanClaim && offer.TiersResetTime && _time->ServerTimestampSeconds() < *offer.TiersResetTime) {
    _tile->ShowTimer(*offer.TiersResetTime, [this] { Redraw(); });
  }
  return true;
}

bool LeagueRatingMultiplierOfferWidget::Present() {
  const auto& offer = Offer<data::LeagueRatingMultiplierOfferResponse>();
  _tile->ShowOffer(offer);
  _tile->ShowNote("");
  // A missing timestamp counts as 0 and so as past, which makes the dereference below valid.
  if (_time->ServerTimestampSeconds() < offer.ActiveMultiplierExpiredTimestamp.value_or(0)) {
    _tile->ShowTimer(*offer.ActiveMultiplierExpiredTimestamp, [this] { Redraw(); });
    return true;
  }
  // With no boost running, the tile stays only if there is one to claim. This also decides what
  // happens when the timer above calls Redraw.
  return offer.CanClaim;
}

bool WheelOfFortuneOfferWidget::Present() {
  const auto& offer = Offer<data::WheelOfFortuneOfferResponse>();
  _tile->ShowOffer(offer);
  _tile->ShowNote("");
  if (!offer.CanClaim && _time->ServerTimestampSeconds() < offer.ChargesResetTime.value_or(0)) {
    // Only the badge goes when the time is up. A Redraw with the same offer would bring the label
    // back although CanClaim is still false.
    _tile->ShowTimer(*offer.ChargesResetTime, [this] { _tile->HideBadge(); });
  }
  return true;
}

bool PaymentOfferWidget::Present() {
  const auto& offer = Offer<data::PaymentOfferResponse>();
  // The item can be absent until the shop has loaded. The widget then removes itself, and the
  // rebuild on ShopLoaded makes a new one.
  const ResourceShopItem* item = _shop->GetOfferItem(offer.ShopItemKey);
  if (!item) {
    LogWarning("Payment offer not found in shop, delete widget");
    return false;
  }
  if (_time->ServerTimestampSeconds() >= offer.ExpirationDate) {
    LogWarning("Payment offer expired, delete widget");
    return false;
  }
  _tile->ShowOffer(offer);
  _tile->ShowTitle(std::to_string(item->Discount) + "%<br>Off!");
  _tile->ShowNote(item->IsVip ? "+" + std::to_string(item->PurchaseBonusPercent) + "%" : "");
  _tile->ShowTimer(offer.ExpirationDate, [this] { Destroy(); });
  return true;
}

OffersWidgetsComponent::OffersWidgetsComponent() {
  auto rebuild = [this] {
    // A hidden row can skip this, since OnEnable rebuilds it anyway.
    if (GetNode().IsShown()) {
      Rebuild();
    }
  };
  _offers->OffersUpdated.Add(this, rebuild);
  _shop->ShopLoaded.Add(this, rebuild);
}

void OffersWidgetsComponent::Rebuild() {
  // Maps offer names to the templates of their widgets. A handler whose name is not listed here
  // gets no tile.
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
