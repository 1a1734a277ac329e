#pragma once

#include <map>

#include "error_response.h"
#include "shop.h"
#include "tournaments.h"

namespace data {

/// How an offer was opened: automatically, as one of several popups in a cycle, or by a tap on its widget.
enum class OfferShownSource { FromCycle = 0, FromWidget = 1 };

/// Offers by name, as unparsed JSON. Use GetOffer to read one.
using Offers = std::map<std::string, json::Raw>;

struct LobbyOfferResponse {
  std::vector<ShopOfferItemResponse> OfferShopItems;
  data::Offers Offers;
  int CycleCooldownSeconds = 0;          // between two cycles of popups
  int CooldownBetweenPopupsSeconds = 0;  // within a cycle
  std::map<std::string, ErrorResponse> Debug;

  JSON(OfferShopItems, Offers, CycleCooldownSeconds, CooldownBetweenPopupsSeconds, Debug)
};

struct ClaimOfferResponse {
  Offers UpdatedOffers;

  JSON(UpdatedOffers)
};

template <class T>
struct GetLobbyOfferResponse {
  T Offer;

  JSON(Offer)
};

/// Returns std::nullopt if there is no such offer.
template <class T>
json::Result<std::optional<T>> GetOffer(const Offers& offers, const std::string& name) {
  auto found = offers.find(name);
  return found == offers.end() ? json::Result<std::optional<T>>()
                               : json::FromText<std::optional<T>>(found->second.text, json::Plain);
}

enum class StyleType { Default = 0, Vip = 1 };

/// The action that is required to claim an offer.
enum class ClaimType { Nothing = 0, Click = 1, WatchAd = 2, Purchase = 3 };

/// Members that nearly all offers have in common. The offers "interstitial" and "rateUs" have only these.
struct ClaimableOfferWithPopupResponse {
  bool CanClaim = false;
  bool ShowPopup = false;
  int PopupWeight = 0;  // higher weights come first
  bool IgnoreCooldownBetweenPopupsAfterShow = false;
  data::StyleType StyleType = data::StyleType::Default;
  data::ClaimType ClaimType = data::ClaimType::Nothing;

  JSON(CanClaim, ShowPopup, PopupWeight, IgnoreCooldownBetweenPopupsAfterShow, As<ByName>(StyleType),
       As<ByName>(ClaimType))
};

/// The "banner" offer: an ad at the bottom of the screen.
struct BannerOfferResponse {
  bool Show = false;

  JSON(Show)
};

/// The "bankrupt" offer: chips for a player who has none left.
struct BankruptOfferResponse : ClaimableOfferWithPopupResponse {
  int ChipsReward = 0;

  JSON(Base<ClaimableOfferWithPopupResponse>(this), ChipsReward)
};

/// "welcomeBackBonus"
struct WelcomeBackBonusOfferResponse : ClaimableOfferWithPopupResponse {
  int ChipsReward = 0;

  JSON(Base<ClaimableOfferWithPopupResponse>(this), ChipsReward)
};

struct DailyBonusDayResponse {
  int DayNum = 0;  // starting with 1
  bool Claimed = false;
  bool CanClaim = false;
  std::vector<MultipliedResource> Rewards;
  std::optional<std::int64_t> Timestamp;  // when the bonus can be claimed, in seconds

  JSON(DayNum, Claimed, CanClaim, Rewards, Named("timer", Timestamp))
};

/// "dailyBonus"
struct DailyBonusOfferResponse : ClaimableOfferWithPopupResponse {
  std::vector<DailyBonusDayResponse> Days;

  JSON(Base<ClaimableOfferWithPopupResponse>(this), Days)
};

/// The "leagueRatingOffer": league points for watching an ad.
struct LeagueRatingOfferResponse : ClaimableOfferWithPopupResponse {
  std::int64_t AvailableRating = 0;
  std::optional<int> Multiplier;

  JSON(Base<ClaimableOfferWithPopupResponse>(this), AvailableRating, Multiplier)
};

/// The "leagueRatingMultiplier" offer: for a limited time, the player earns more league points.
struct LeagueRatingMultiplierOfferResponse : ClaimableOfferWithPopupResponse {
  std::optional<int> Multiplier;
  std::optional<int> MultiplierDurationSeconds;
  std::optional<std::int64_t> ResetChargesTimestamp;
  std::optional<std::int64_t> ActiveMultiplierExpiredTimestamp;  // in seconds

  JSON(Base<ClaimableOfferWithPopupResponse>(this), Multiplier, MultiplierDurationSeconds, ResetChargesTimestamp,
       ActiveMultiplierExpiredTimestamp)
};

/// The "emaOffer", "lifetimeOffer" and "tournamentTicketsOffer": a shop item that is available for a limited time.
struct PaymentOfferResponse : ClaimableOfferWithPopupResponse {
  std::string ShopItemKey;
  std::int64_t ExpirationDate = 0;  // in seconds

  JSON(Base<ClaimableOfferWithPopupResponse>(this), ShopItemKey, ExpirationDate)
};

/// "nameAndAvatar"
struct NameAndAvatarOfferResponse : ClaimableOfferWithPopupResponse {
  bool IsAvatarSet = false;
  bool IsNameChanged = false;
  ResourceData Reward;

  JSON(Base<ClaimableOfferWithPopupResponse>(this), IsAvatarSet, IsNameChanged, Reward)
};

/// The "rewarded" offer: chips for watching an ad. The amount depends on the player's league.
struct RewardedOfferResponse : ClaimableOfferWithPopupResponse {
  std::map<std::string, std::vector<ResourceData>> AvailableRewards;
  std::string RewardsLeague;
  std::optional<std::int64_t> NextChargeTimestamp;  // in seconds

  JSON(Base<ClaimableOfferWithPopupResponse>(this), AvailableRewards, RewardsLeague, NextChargeTimestamp)

  /// Returns null if there is no reward for the player's league.
  const ResourceData* FindReward() const {
    auto rewards = AvailableRewards.find(RewardsLeague);
    return rewards == AvailableRewards.end() || rewards->second.empty() ? nullptr : &rewards->second.front();
  }
};

/// The "ticketsAd" offer: tickets for watching ads. The reward changes with each ad.
struct TicketsAdOfferResponse : ClaimableOfferWithPopupResponse {
  std::vector<int> Tiers;
  std::optional<int> AvailableTierIndex;
  std::optional<std::int64_t> TiersResetTime;  // in seconds

  JSON(Base<ClaimableOfferWithPopupResponse>(this), Tiers, AvailableTierIndex, TiersResetTime)
};

/// "tournaments"
struct TournamentsOfferResponse : ClaimableOfferWithPopupResponse {
  int GreatestRewardChipsCount = 0;
  std::optional<City> ActiveSeries;

  JSON(Base<ClaimableOfferWithPopupResponse>(this), GreatestRewardChipsCount, ActiveSeries)
};

/// "vip"
struct VipOfferResponse : ClaimableOfferWithPopupResponse {
  PlayerVipStatusResponse VipStatus;

  JSON(Base<ClaimableOfferWithPopupResponse>(this), VipStatus)
};

/// "wheelOfFortune"
struct WheelOfFortuneOfferResponse : ClaimableOfferWithPopupResponse {
  std::optional<std::int64_t> ChargesResetTime;  // in seconds
  MultipliedResource Reward;                     // where the wheel will stop
  int TotalChargesAvailable = 0;
  std::optional<int> AvailableChargeIndex;
  std::vector<MultipliedResource> WheelRewards;

  JSON(Base<ClaimableOfferWithPopupResponse>(this), ChargesResetTime, Reward, TotalChargesAvailable,
       AvailableChargeIndex, WheelRewards)

  int SpinsLeft() const { return AvailableChargeIndex ? TotalChargesAvailable - *AvailableChargeIndex : 0; }
};

}  // namespace data
