#pragma once

#include "engine/ui/controls.h"
#include "offer_handler.h"
#include "ui/widgets/countdown_timer.h"
#include "ui/widgets/currency_widgets.h"
#include "ui/widgets/localized_text.h"

namespace client {

class OffersService;
class ShopCatalogue;

/// What all tiles look like: what one gets, and below it what to do for it or how long to wait.
class OfferTile : public Button {
 public:
  void ShowTitle(const std::string& text) const { _title->SetTextRaw(text); }
  void ShowReward(const data::ResourceData& reward) const { _reward->SetCurrency(reward, true); }
  void ShowNote(const std::string& text) const { _reward->SetText(text); }

  /// In the look of the offer, and with what the player does for it.
  void ShowOffer(const data::ClaimableOfferWithPopupResponse& offer) const;

  void ShowTimer(std::int64_t until, std::function<void()> then) const;

  /// Neither of both.
  void HideBadge() const { _badge->SetActive(false); }

 private:
  Child<Node> _vip{"vip"};
  Child<LocalizedText> _title{"title"};
  Child<CurrencyContainer> _reward{"reward"};
  Child<Node> _badge{"badge"};
  Child<Node> _ad{"ad"};
  Child<LocalizedText> _label{"label"};
  Child<CountdownTimer> _timer{"timer"};
};

/// An offer in the lobby. A tap opens its popup.
class OfferWidgetComponent : public Component {
 public:
  OfferWidgetComponent();

  /// Removes itself if there is nothing to show.
  void Initialize(OfferHandler& handler);

  const OfferHandler& Handler() const { return *_handler; }

 protected:
  virtual bool Present() = 0;
  void Redraw();

  /// The same as in the popup.
  template <class Response>
  const Response& Offer() const {
    return *dynamic_cast<const OfferHandlerOf<Response>&>(*_handler).Offer();
  }

  Inject<TimeService> _time;
  Child<OfferTile> _tile{"tile"};

 private:
  Inject<OffersService> _offers;
  OfferHandler* _handler = nullptr;
};

class BankruptOfferWidget : public OfferWidgetComponent {
  bool Present() override;
};

class NameAndAvatarOfferWidget : public OfferWidgetComponent {
  bool Present() override;
};

class RewardedOfferWidget : public OfferWidgetComponent {
  bool Present() override;
};

class TicketsAdOfferWidget : public OfferWidgetComponent {
  bool Present() override;
};

class LeagueRatingMultiplierOfferWidget : public OfferWidgetComponent {
  bool Present() override;
};

class WheelOfFortuneOfferWidget : public OfferWidgetComponent {
  bool Present() override;
};

/// A pack for less than usual.
class PaymentOfferWidget : public OfferWidgetComponent {
  bool Present() override;

  Inject<ShopCatalogue> _shop;
};

class EMAOfferWidget : public PaymentOfferWidget {};
class LifetimeOfferWidget : public PaymentOfferWidget {};
class TournamentTicketsOfferWidget : public PaymentOfferWidget {};

/// The tiles of all offers that have one, in a row.
class OffersWidgetsComponent : public Component {
 public:
  OffersWidgetsComponent();

  Event<int> WidgetsCountChanged;

  int WidgetsCount() const { return _count; }

  void OnEnable() override { Rebuild(); }

 private:
  void Rebuild();

  Inject<OffersService> _offers;
  Inject<ShopCatalogue> _shop;
  Child<Node> _tiles{"tiles"};
  int _count = 0;
};

}  // namespace client
