/*
 * Connects the offer views, handlers and services to a scope. Each handler is a singleton that is
 * also exposed as OfferHandler, and OffersService collects all of them through that type when it
 * is constructed. Handlers must therefore be registered before the service is created. Offers that
 * need only a popup use a generic handler with a name, and the others have a handler class of
 * their own.
 */
#include "register_offers.h"

#include "bankrupt_offer_popup.h"
#include "bankrupt_offer_widget.h"
#include "daily_bonus_day_card.h"
#include "daily_bonus_popup.h"
#include "ema_offer_popup.h"
#include "ema_offer_widget.h"
#include "interstitial_offer_popup.h"
#include "league_rating_multiplier_offer_widget.h"
#include "league_rating_offer_popup.h"
#include "lifetime_offer_popup.h"
#include "lifetime_offer_widget.h"
#include "name_and_avatar_offer_popup.h"
#include "name_and_avatar_offer_widget.h"
#include "offer_handlers.h"
#include "offer_tile.h"
#include "offers_service.h"
#include "offers_widgets_component.h"
#include "payment_offer.h"
#include "rewarded_offer_league_reward_component.h"
#include "rewarded_offer_widget.h"
#include "runtime/app_runtime_config.h"
#include "tickets_ad_offer_popup.h"
#include "tickets_ad_offer_widget.h"
#include "tickets_ad_tier_component.h"
#include "tournament_ticket_offer_popup.h"
#include "tournament_tickets_offer_widget.h"
#include "tournaments_offer_popup.h"
#include "welcome_back_offer_popup.h"
#include "wheel_of_fortune_offer_widget.h"
#include "wheel_of_fortune_popup.h"
#include "wheel_of_fortune_slot.h"

namespace client {

namespace {

// The name is passed to the handler's constructor. Names of offers that have a tile also appear in
// the table of OffersWidgetsComponent, so change both together. The `template` keyword is required
// because the type that Singleton returns depends on Popup.
template <class Popup>
void RegisterPaymentHandler(Scope& scope, const char* name) {
  scope.Singleton<PaymentOfferHandler<Popup>>(std::string(name)).template As<OfferHandler>();
}

// Works like RegisterPaymentHandler, but for offers with their own response type, which the caller
// must pair with the matching popup.
template <class Response, class Popup>
void RegisterHandler(Scope& scope, const char* name) {
  scope.Singleton<OfferHandlerWithPopup<Response, Popup>>(std::string(name)).template As<OfferHandler>();
}

// Registers handler classes that take no name here. The fold over the comma operator runs from
// left to right, so the order of the template arguments is the order of registration.
template <class... Handler>
void RegisterHandlers(Scope& scope) {
  (scope.Singleton<Handler>().template As<OfferHandler>(), ...);
}

}  // namespace

// Registers tile components with Templates, and popups as views. Components that code creates with
// Make are views too, such as RewardedOfferLeagueRewardComponent, which RewardedOfferPopup adds to
// its list.
void RegisterOfferViews(Scope& scope) {
  scope.Get<Templates>()
      .RegisterComponents<BankruptOfferWidget, DailyBonusDayCard, EMAOfferWidget, LeagueRatingMultiplierOfferWidget,
                          LifetimeOfferWidget, NameAndAvatarOfferWidget, OfferFrame, OffersWidgetsComponent, OfferTile,
                          PaymentOffer, RewardedOfferWidget, TicketsAdOfferWidget, TournamentTicketsOfferWidget,
                          WheelOfFortuneOfferWidget, WheelOfFortuneSlot>();
  RegisterViews<BankruptOfferPopup, DailyBonusPopup, InterstitialOfferPopup, LeagueRatingMultiplierOfferPopup,
                LeagueRatingOfferPopup, LifetimeOfferPopup, NameAndAvatarOfferPopup, RewardedOfferLeagueRewardComponent,
                RewardedOfferPopup, TicketsAdOfferPopup, TicketsAdTierComponent, TournamentsOfferPopup,
                TournamentTicketOfferPopup, VipOfferPopup, VipSubscriptionVariantTab, WelcomeBackOfferPopup,
                WheelOfFortunePopup>(scope);
  RegisterView<EMAOfferPopup>(scope, "EmaOfferPopup");  // its file is ema_offer_popup.xml
}

/// Offers with the same weight are shown in the order in which they are registered here.
void RegisterOffersServices(Scope& scope) {
  using namespace data;
  // OffersService injects this provider and sends its context with offer requests.
  scope.Singleton<OfferContextProvider>();
  // If "dailyBonus" and "wheelOfFortune" have equal weights, "dailyBonus" comes first. A higher
  // weight takes precedence over the position here, so moving a line only affects ties.
  RegisterHandler<DailyBonusOfferResponse, DailyBonusPopup>(scope, "dailyBonus");
  RegisterHandlers<RewardedOfferHandler>(scope);
  RegisterPaymentHandler<EMAOfferPopup>(scope, "emaOffer");
  RegisterHandler<TicketsAdOfferResponse, TicketsAdOfferPopup>(scope, "ticketsAd");
  RegisterPaymentHandler<LifetimeOfferPopup>(scope, "lifetimeOffer");
  RegisterHandler<LeagueRatingOfferResponse, LeagueRatingOfferPopup>(scope, "leagueRatingOffer");
  // "RateUs" precedes "Banner" here, which decides their order when their weights are equal.
  RegisterHandlers<RateUsOfferHandler, BannerOfferHandler>(scope);
  RegisterHandler<ClaimableOfferWithPopupResponse, InterstitialOfferPopup>(scope, "interstitial");
  RegisterHandlers<LeagueRatingMultiplierOfferHandler>(scope);
  RegisterHandler<BankruptOfferResponse, BankruptOfferPopup>(scope, "bankrupt");
  RegisterHandler<WelcomeBackBonusOfferResponse, WelcomeBackOfferPopup>(scope, "welcomeBackBonus");
  RegisterPaymentHandler<TournamentTicketOfferPopup>(scope, "tournamentTicketsOffer");
  RegisterHandler<WheelOfFortuneOfferResponse, WheelOfFortunePopup>(scope, "wheelOfFortune");
  RegisterHandlers<VipOfferHandler>(scope);
  RegisterHandler<NameAndAvatarOfferResponse, NameAndAvatarOfferPopup>(scope, "nameAndAvatar");
  // In other games no handler has this name, so looking it up with FindHandler gives null.
  if (scope.Get<AppRuntimeConfig>().Environment().Game == Game::Quarn) {  // Domino has no tournaments tab
    RegisterHandler<TournamentsOfferResponse, TournamentsOfferPopup>(scope, "tournaments");
  }
  // The shop and VIP interfaces lead to the same instance as the class itself, so all their users
  // share one queue and one set of loaded offers.
  scope.Singleton<OffersService>().As<IShopOffers>().As<IVipOffers>();
  // This service and the next one inject OffersService and do their work from OnStart.
  scope.Singleton<OffersPreloadingManager>();
  scope.Singleton<OffersWatcher>();
}

}  // namespace client
