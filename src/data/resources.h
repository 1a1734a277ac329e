#pragma once

#include "engine/json/json.h"

namespace data {

enum class Currency { Chips = 0, LeaguePoints = 1, Tickets = 2 };

/// An amount of a currency: a reward, a price or a loss.
struct ResourceData {
  data::Currency Currency = data::Currency::Chips;
  std::int64_t Amount = 0;

  JSON(As<ByName>(Currency), Amount)
};

/// A reward that may have been multiplied.
struct MultipliedResource : ResourceData {
  std::optional<std::int64_t> OriginalAmount;
  std::optional<int> Multiplier;

  JSON(Base<ResourceData>(this), OriginalAmount, Multiplier)
};

/// `amount` must already include the multiplier.
MultipliedResource MakeMultipliedResource(std::int64_t amount, Currency currency, std::optional<int> multiplier);

struct ResourceUpdateItem {
  data::Currency Currency = data::Currency::Chips;
  std::int64_t NewValue = 0;
  std::int64_t ChangeValue = 0;

  JSON(Currency, NewValue, ChangeValue)
};

/// Sent when the player's balances change.
struct ResourceUpdateMessage {
  std::vector<ResourceUpdateItem> UpdatedResources;
  std::string Reason;  // usually one of ResourcesUpdateReason

  JSON(UpdatedResources, Reason)
};

/// Reasons for balance changes.
namespace ResourcesUpdateReason {

inline constexpr const char* Unknown = "unknown";
inline constexpr const char* GameEnd = "game_end";
inline constexpr const char* GameBet = "game_bet";
inline constexpr const char* DailyBonus = "daily_bonus";
inline constexpr const char* RewardedAd = "rewarded_ad";
inline constexpr const char* BankruptOfferReward = "bankrupt_offer_reward";
inline constexpr const char* WelcomeBackBonus = "welcome_back_bonus";
inline constexpr const char* WheelOfFortune = "wheel_of_fortune";
inline constexpr const char* ShopPurchase = "shop_purchase";
inline constexpr const char* ShopPurchaseCollections = "shop_purchase_collections";
inline constexpr const char* ShopPurchaseCollectionsReturn = "shop_purchase_collections_return";
inline constexpr const char* LeagueReward = "league_reward";
inline constexpr const char* Tutorial = "tutorial";
inline constexpr const char* CustomMessage = "custom_message";
inline constexpr const char* LeagueRatingOfferReward = "league_rating_offer_reward";
inline constexpr const char* ReplenishMinimumBalance = "replenish_minimum_balance";
inline constexpr const char* ChangeBotStatistic = "change_bot_staticstic";
inline constexpr const char* ChangeFromDashboard = "change_from_dashboard";
inline constexpr const char* LegacyTransfer = "legacy_transfer";
inline constexpr const char* NameAndAvatarOffer = "name_and_avatar_offer";

}  // namespace ResourcesUpdateReason

/// Sent when the player gets a new profile status.
struct ProfileStatusAddedMessage {
  std::string ProfileStatusId;

  JSON(ProfileStatusId)
};

}  // namespace data
