#include "offer_rules.h"

#include <algorithm>
#include <chrono>

#include "engine/core/random.h"
#include "leagues/leagues.h"

namespace service {

using data::ClaimType;
using data::Currency;
using data::ResourceData;

namespace Reasons = data::ResourcesUpdateReason;

namespace {

const std::vector<ResourceData> DailyRewards[] = {
    {{Currency::Chips, 100}},
    {{Currency::Chips, 200}},
    {{Currency::Chips, 300}},
    {{Currency::Tickets, 5}},
    {{Currency::Chips, 500}, {Currency::Tickets, 5}},
    {{Currency::Chips, 1000}},
    {{Currency::Chips, 2500}, {Currency::Tickets, 10}},
};

constexpr ResourceData WheelRewards[] = {{Currency::Chips, 100}, {Currency::Chips, 250},  {Currency::Tickets, 1},
                                         {Currency::Chips, 500}, {Currency::Chips, 2000}, {Currency::Tickets, 3}};
constexpr int WheelChances[] = {30, 25, 20, 15, 2, 8};  // in percent
constexpr int WheelCharges = 3;                         // per day

constexpr int TicketTiers[] = {1, 2, 3, 5};  // rewards for the first ad of the day, the second, and so on

constexpr std::int64_t RewardedCooldownSeconds = 30 * 60;

constexpr int RatingPoints = 40;  // roughly what a good game earns
constexpr std::int64_t RatingCooldownSeconds = 2 * 60 * 60;
constexpr int BoostCharges = 3;  // per day
constexpr int BoostSeconds = 30 * 60;

constexpr std::int64_t BankruptThreshold = 500;  // the default bet
constexpr std::int64_t BankruptCooldownSeconds = 60 * 60;
constexpr int BankruptChips = 500;

constexpr std::int64_t MinAbsenceSeconds = 3 * OfferRules::SecondsPerDay;
constexpr int WelcomeChips = 1000;

constexpr ResourceData NameAndAvatarReward{Currency::Chips, 1500};

std::int64_t GetRewardedChips(const std::string& league) {
  return 500 * (1 + static_cast<std::int64_t>(LeagueIndex(league)));
}

/// Returns the index of the reward. The same player, day and spin always give the same reward, because clients get it
/// with the offer, before the player claims it.
std::size_t SpinWheel(std::int64_t player, std::int64_t day, int spin) {
  auto seed = static_cast<std::uint64_t>(player * 1'000'003 + day * 101 + spin);
  int percentile = core::Random(seed).Integer(0, 100);
  std::size_t rewardIndex = 0;
  int chanceSum = WheelChances[rewardIndex];
  while (percentile >= chanceSum) {
    ++rewardIndex;
    chanceSum += WheelChances[rewardIndex];
  }
  return rewardIndex;
}

std::vector<data::MultipliedResource> ToMultipliedResources(const auto& resources) {
  std::vector<data::MultipliedResource> multipliedResources;
  for (const ResourceData& resource : resources) {
    multipliedResources.push_back(data::MakeMultipliedResource(resource.Amount, resource.Currency, {}));
  }
  return multipliedResources;
}

/// Serializes an offer in the format that the clients expect.
template <class T>
std::optional<json::Raw> ToRaw(const std::optional<T>& offer) {
  return offer ? std::optional(json::Raw{json::ToText(*offer, json::Plain)}) : std::nullopt;
}

template <auto MakeOffer>
std::optional<json::Raw> MakeRaw(const OfferRules& rules) {
  return ToRaw((rules.*MakeOffer)());
}

// All offers have this member, but different types, so it is replaced in their JSON. No nested object has it.
constexpr std::string_view PopupEnabled = "\"showPopup\":true";
constexpr std::string_view PopupDisabled = "\"showPopup\":false";

}  // namespace

bool HasPopup(const json::Raw& offer) { return offer.text.find(PopupEnabled) != std::string::npos; }

json::Raw WithoutPopup(const json::Raw& offer) {
  json::Raw offerWithoutPopup = offer;
  std::size_t position = offer.text.find(PopupEnabled);
  if (position != std::string::npos) {
    offerWithoutPopup.text.replace(position, PopupEnabled.size(), PopupDisabled);
  }
  return offerWithoutPopup;
}

/// A kind of offer, with the functions that create the offer and its reward. Promotions have no reward: to claim one
/// means to accept it.
struct OfferRules::Kind {
  std::string_view name;
  int weight;  // the offer with the highest weight gets the popup
  std::function<std::optional<json::Raw>(const OfferRules&)> makeOffer;
  std::function<Reward(const OfferRules&)> makeReward = {};

  bool IsPromotion() const { return !makeReward; }
};

/// Returns all kinds, the highest weight first.
const std::vector<OfferRules::Kind>& OfferRules::Kinds() {
  static const std::vector<Kind> All = {
      {"welcomeBackBonus", 110, MakeRaw<&OfferRules::MakeWelcomeBackOffer>,
       [](const OfferRules&) { return Reward{{{Currency::Chips, WelcomeChips}}, Reasons::WelcomeBackBonus}; }},
      {"dailyBonus", 100, MakeRaw<&OfferRules::MakeDailyBonusOffer>,
       [](const OfferRules& rules) { return Reward{DailyRewards[rules.DailyStreak()], Reasons::DailyBonus}; }},
      {"bankrupt", 90, MakeRaw<&OfferRules::MakeBankruptOffer>,
       [](const OfferRules&) { return Reward{{{Currency::Chips, BankruptChips}}, Reasons::BankruptOfferReward}; }},
      {"wheelOfFortune", 80, MakeRaw<&OfferRules::MakeWheelOffer>,
       [](const OfferRules& rules) { return Reward{{rules.MakeWheelOffer()->Reward}, Reasons::WheelOfFortune}; }},
      {"rewarded", 70, MakeRaw<&OfferRules::MakeRewardedOffer>,
       [](const OfferRules& rules) {
         return Reward{{{Currency::Chips, GetRewardedChips(rules._player.league)}}, Reasons::RewardedAd};
       }},
      {"leagueRatingOffer", 65, MakeRaw<&OfferRules::MakeLeagueRatingOffer>,
       [](const OfferRules& rules) {
         return Reward{{{Currency::LeaguePoints, rules.MakeLeagueRatingOffer()->AvailableRating}},
                       Reasons::LeagueRatingOfferReward};
       }},
      {"ticketsAd", 60, MakeRaw<&OfferRules::MakeTicketsAdOffer>,
       [](const OfferRules& rules) {
         return Reward{{{Currency::Tickets, TicketTiers[rules.CountClaimsToday("ticketsAd")]}}, Reasons::RewardedAd};
       }},
      {"leagueRatingMultiplier", 55, MakeRaw<&OfferRules::MakeLeagueRatingMultiplierOffer>,
       [](const OfferRules&) { return Reward{.boostSeconds = BoostSeconds}; }},
      {"nameAndAvatar", 50, MakeRaw<&OfferRules::MakeNameAndAvatarOffer>,
       [](const OfferRules&) { return Reward{{NameAndAvatarReward}, Reasons::NameAndAvatarOffer}; }},
      {"lifetimeOffer", 40, [](const OfferRules& rules) { return ToRaw(rules.MakePaymentOffer("lifetimeOffer")); }},
      {"emaOffer", 35, [](const OfferRules& rules) { return ToRaw(rules.MakePaymentOffer("emaOffer")); }},
      {"tournamentTicketsOffer", 30,
       [](const OfferRules& rules) { return ToRaw(rules.MakePaymentOffer("tournamentTicketsOffer")); }},
      {"tournaments", 25, MakeRaw<&OfferRules::MakeTournamentsOffer>},
      {"vip", 20, MakeRaw<&OfferRules::MakeVipOffer>},
      {"rateUs", 15, MakeRaw<&OfferRules::MakeRateUsOffer>},
      {"interstitial", 10, MakeRaw<&OfferRules::MakeInterstitialOffer>},
  };
  return All;
}

const OfferRules::Kind* OfferRules::FindKind(std::string_view name) {
  auto found = std::ranges::find(Kinds(), name, &Kind::name);
  return found == Kinds().end() ? nullptr : &*found;
}

OfferRules::History OfferRules::HistoryOf(const std::string& name) const {
  auto history = _histories.find(name);
  return history == _histories.end() ? History() : history->second;
}

/// Returns when the offer can be claimed again. If the last claim is in the future, the clock has been set back, so the
/// offer can be claimed now.
std::int64_t OfferRules::NextClaimTime(const std::string& name, std::int64_t cooldown) const {
  std::int64_t lastClaimTime = HistoryOf(name).claimTime;
  return lastClaimTime > _now ? _now : lastClaimTime + cooldown;
}

data::Offers OfferRules::List() const {
  data::Offers offers;
  bool hasPromotionPopup = false;
  for (const Kind& kind : Kinds()) {
    std::optional<json::Raw> offer = kind.makeOffer(*this);
    if (!offer) {
      continue;
    }
    if (kind.IsPromotion() && HasPopup(*offer)) {
      if (hasPromotionPopup) {
        offer = WithoutPopup(*offer);
      }
      hasPromotionPopup = true;
    }
    offers[std::string(kind.name)] = std::move(*offer);
  }
  return offers;
}

/// Returns how many games a player must have played before the offer can open a popup, so that new players learn to
/// play first. The daily bonus can only be claimed in its popup, so it needs just one game on the first day and none
/// later.
int OfferRules::GamesBeforePopup(const Kind& kind) const {
  if (kind.name == "dailyBonus") {
    bool isFirstDay = DayOf(_player.firstVisit) == Today();
    return isFirstDay ? 1 : 0;
  }
  return 2;
}

data::Offers OfferRules::ListForLobby() const {
  constexpr std::string_view AlwaysKeepsPopup = "welcomeBackBonus";
  data::Offers offers = List();
  auto competesForPopup = [&](const Kind& kind) {
    auto offer = offers.find(std::string(kind.name));
    return kind.name != AlwaysKeepsPopup && offer != offers.end() && HasPopup(offer->second) &&
           _player.games >= GamesBeforePopup(kind);
  };
  auto chosenKind = std::ranges::find_if(Kinds(), competesForPopup);  // the first has the highest weight
  for (auto& [name, offer] : offers) {
    bool isChosen = chosenKind != Kinds().end() && name == chosenKind->name;
    if (!isChosen && name != AlwaysKeepsPopup) {
      offer = WithoutPopup(offer);
    }
  }
  return offers;
}

std::optional<json::Raw> OfferRules::Find(const std::string& name) const {
  const Kind* kind = FindKind(name);
  return kind ? kind->makeOffer(*this) : std::nullopt;
}

std::optional<OfferRules::Reward> OfferRules::Claim(const std::string& name) {
  std::optional<json::Raw> offer = Find(name);
  // The type of the offer is not known here, but all types have this member.
  bool canClaim = offer && json::FromText<data::ClaimableOfferWithPopupResponse>(offer->text, json::Plain)->CanClaim;
  if (!canClaim) {
    return std::nullopt;
  }
  const auto& makeReward = FindKind(name)->makeReward;
  Reward reward = makeReward ? makeReward(*this) : Reward();
  int streakOrClaimsToday = name == "dailyBonus" ? DailyStreak() : CountClaimsToday(name);
  History& history = _histories[name];
  history.count = streakOrClaimsToday + 1;
  history.claimTime = _now;
  return reward;
}

int OfferRules::CountClaimsToday(const std::string& name) const {
  History history = HistoryOf(name);
  return DayOf(history.claimTime) == Today() ? history.count : 0;
}

/// Returns true if fewer than `cooldownDays` have passed since `lastDay`. If that is in the future, the clock has been
/// set back, so the player doesn't have to wait.
bool OfferRules::IsWithinCooldown(std::int64_t lastDay, std::int64_t cooldownDays) const {
  return lastDay <= Today() && Today() < lastDay + cooldownDays;
}

/// Fills in what all offers have in common. Enables the popup only if the offer can be claimed, so offers that are
/// bought set ShowPopup themselves.
void OfferRules::FillCommonFields(data::ClaimableOfferWithPopupResponse& offer, const char* name, bool canClaim,
                                  ClaimType type) const {
  offer.CanClaim = canClaim;
  offer.ShowPopup = canClaim && HistoryOf(name).dismissedOnDay != Today();
  offer.PopupWeight = FindKind(name)->weight;
  offer.StyleType = _player.isVip ? data::StyleType::Vip : data::StyleType::Default;
  bool isAdSkipped = _player.isVip && type == ClaimType::WatchAd;
  offer.ClaimType = isAdSkipped ? ClaimType::Click : type;
}

/// Returns how many days of the current streak have been claimed. A new streak starts after a missed day, and on the
/// day after the last reward. If the player has been online since before midnight, yesterday doesn't count as missed,
/// because they may still be looking at yesterday's offer.
int OfferRules::DailyStreak() const {
  History history = HistoryOf("dailyBonus");
  std::int64_t daysSinceClaim = Today() - DayOf(history.claimTime);
  bool wasOnlineAtMidnight = _player.visitStart > 0 && DayOf(_player.visitStart) < Today();
  bool hasMissedDay = daysSinceClaim > (wasOnlineAtMidnight ? 2 : 1);
  bool isComplete = history.count == std::size(DailyRewards);
  bool wasClaimedToday = daysSinceClaim == 0;
  bool isOver = hasMissedDay || (isComplete && !wasClaimedToday);
  return isOver ? 0 : history.count;
}

std::optional<data::DailyBonusOfferResponse> OfferRules::MakeDailyBonusOffer() const {
  data::DailyBonusOfferResponse offer;
  bool canClaim = CountClaimsToday("dailyBonus") == 0;
  FillCommonFields(offer, "dailyBonus", canClaim);
  int streak = DailyStreak();
  int tomorrowIndex = canClaim ? streak + 1 : streak;
  for (int i = 0; i < static_cast<int>(std::size(DailyRewards)); ++i) {
    data::DailyBonusDayResponse& day = offer.Days.emplace_back();
    day.DayNum = i + 1;
    day.Claimed = i < streak;
    day.CanClaim = i == streak && canClaim;
    day.Rewards = ToMultipliedResources(DailyRewards[i]);
    if (i == tomorrowIndex) {
      day.Timestamp = NextMidnight();
    }
  }
  return offer;
}

std::optional<data::WheelOfFortuneOfferResponse> OfferRules::MakeWheelOffer() const {
  data::WheelOfFortuneOfferResponse offer;
  int spinIndex = CountClaimsToday("wheelOfFortune");
  bool isFirstSpin = spinIndex == 0;
  bool canSpin = spinIndex < WheelCharges;
  FillCommonFields(offer, "wheelOfFortune", canSpin, isFirstSpin ? ClaimType::Click : ClaimType::WatchAd);
  offer.ShowPopup = offer.ShowPopup && isFirstSpin;
  offer.WheelRewards = ToMultipliedResources(WheelRewards);
  offer.TotalChargesAvailable = WheelCharges;
  if (canSpin) {
    offer.AvailableChargeIndex = spinIndex;
    offer.Reward = offer.WheelRewards[SpinWheel(_player.id, Today(), spinIndex)];
  } else {
    offer.ChargesResetTime = NextMidnight();
  }
  return offer;
}

std::optional<data::RewardedOfferResponse> OfferRules::MakeRewardedOffer() const {
  data::RewardedOfferResponse offer;
  std::int64_t nextClaimTime = NextClaimTime("rewarded", RewardedCooldownSeconds);
  FillCommonFields(offer, "rewarded", _now >= nextClaimTime, ClaimType::WatchAd);
  offer.ShowPopup = offer.ShowPopup && _player.hasJustPlayed;
  for (const League& league : AllLeagues()) {
    offer.AvailableRewards[league.id] = {{Currency::Chips, GetRewardedChips(league.id)}};
  }
  offer.RewardsLeague = _player.league;
  if (_now < nextClaimTime) {
    offer.NextChargeTimestamp = nextClaimTime;
  }
  return offer;
}

std::optional<data::TicketsAdOfferResponse> OfferRules::MakeTicketsAdOffer() const {
  data::TicketsAdOfferResponse offer;
  int tier = CountClaimsToday("ticketsAd");
  bool isAvailable = tier < static_cast<int>(std::size(TicketTiers));
  FillCommonFields(offer, "ticketsAd", isAvailable, ClaimType::WatchAd);
  offer.ShowPopup = false;  // opens only when the player taps its tile in the lobby
  offer.Tiers.assign(std::begin(TicketTiers), std::end(TicketTiers));
  if (isAvailable) {
    offer.AvailableTierIndex = tier;
  } else {
    offer.TiersResetTime = NextMidnight();
  }
  return offer;
}

/// Offered after a game to players who compete in a league, unless they have claimed it recently.
std::optional<data::LeagueRatingOfferResponse> OfferRules::MakeLeagueRatingOffer() const {
  if (!_player.isCompeting || !_player.hasJustPlayed ||
      _now < NextClaimTime("leagueRatingOffer", RatingCooldownSeconds)) {
    return std::nullopt;
  }
  data::LeagueRatingOfferResponse offer;
  FillCommonFields(offer, "leagueRatingOffer", /*canClaim=*/true, ClaimType::WatchAd);
  // The boost counts if it was active when the player saw the offer, even if it ended during the ad.
  bool wasBoostActiveWhenOffered = _player.lastOfferRequestTime < _player.boostEnd;
  if (wasBoostActiveWhenOffered) {
    offer.Multiplier = BoostMultiplier;
  }
  offer.AvailableRating = RatingPoints * offer.Multiplier.value_or(1);
  return offer;
}

/// Each ad extends the boost, up to BoostCharges times per day.
std::optional<data::LeagueRatingMultiplierOfferResponse> OfferRules::MakeLeagueRatingMultiplierOffer() const {
  bool hasChargesLeft = CountClaimsToday("leagueRatingMultiplier") < BoostCharges;
  bool isBoostActive = _now < _player.boostEnd;
  if (!_player.isCompeting || (!hasChargesLeft && !isBoostActive)) {
    return std::nullopt;
  }
  data::LeagueRatingMultiplierOfferResponse offer;
  FillCommonFields(offer, "leagueRatingMultiplier", hasChargesLeft, ClaimType::WatchAd);
  offer.ShowPopup = false;  // opens only when the player taps its tile in the lobby
  offer.Multiplier = BoostMultiplier;
  offer.MultiplierDurationSeconds = BoostSeconds;
  if (isBoostActive) {
    offer.ActiveMultiplierExpiredTimestamp = _player.boostEnd;
  }
  if (!hasChargesLeft) {
    offer.ResetChargesTimestamp = NextMidnight();
  }
  return offer;
}

/// The first claim of a day is free. Later ones require an ad.
std::optional<data::BankruptOfferResponse> OfferRules::MakeBankruptOffer() const {
  if (_player.chips >= BankruptThreshold || _now < NextClaimTime("bankrupt", BankruptCooldownSeconds)) {
    return std::nullopt;
  }
  data::BankruptOfferResponse offer;
  FillCommonFields(offer, "bankrupt", /*canClaim=*/true,
                   CountClaimsToday("bankrupt") == 0 ? ClaimType::Click : ClaimType::WatchAd);
  offer.ChipsReward = BankruptChips;
  return offer;
}

std::optional<data::WelcomeBackBonusOfferResponse> OfferRules::MakeWelcomeBackOffer() const {
  if (_player.absenceSeconds < MinAbsenceSeconds || HistoryOf("welcomeBackBonus").claimTime >= _player.visitStart) {
    return std::nullopt;  // not away for long enough, or already claimed during this visit
  }
  data::WelcomeBackBonusOfferResponse offer;
  FillCommonFields(offer, "welcomeBackBonus", /*canClaim=*/true);
  offer.ShowPopup = true;  // even if the player has seen it today, because it can only be claimed in its popup
  offer.IgnoreCooldownBetweenPopupsAfterShow = true;  // the daily bonus follows
  offer.ChipsReward = WelcomeChips;
  return offer;
}

std::optional<data::NameAndAvatarOfferResponse> OfferRules::MakeNameAndAvatarOffer() const {
  if (HistoryOf("nameAndAvatar").claimTime > 0) {
    return std::nullopt;
  }
  data::NameAndAvatarOfferResponse offer;
  FillCommonFields(offer, "nameAndAvatar", _player.hasAvatar && _player.hasName);
  offer.IsAvatarSet = _player.hasAvatar;
  offer.IsNameChanged = _player.hasName;
  offer.Reward = NameAndAvatarReward;
  return offer;
}

/// The lifetime offer is available for 24 hours after the start of the player's first visit, and each of the others on
/// one day per week.
std::int64_t OfferRules::GetPaymentOfferEnd(std::string_view name) const {
  if (name == "lifetimeOffer") {
    return _player.firstVisit + SecondsPerDay;
  }
  bool sellsChips = name == "emaOffer";
  std::chrono::weekday saleDay = sellsChips ? std::chrono::Friday : std::chrono::Monday;
  std::chrono::weekday today = std::chrono::sys_days(std::chrono::days(Today()));
  bool isOnSale = today == saleDay;
  return isOnSale ? NextMidnight() : 0;
}

std::optional<data::PaymentOfferResponse> OfferRules::MakePaymentOffer(const char* name) const {
  data::PaymentOfferResponse offer;
  offer.ExpirationDate = GetPaymentOfferEnd(name);
  if (_now >= offer.ExpirationDate) {
    return std::nullopt;
  }
  auto hasName = [name](const auto& item) { return std::string_view(item.first) == name; };
  offer.ShopItemKey = std::ranges::find_if(ShopItems, hasName)->second;
  FillCommonFields(offer, name, /*canClaim=*/false, ClaimType::Purchase);
  offer.ShowPopup = _player.games > 0 && HistoryOf(name).dismissedOnDay != Today();
  return offer;
}

/// Offered daily to players with an unfinished tournament series, and every three days to all others.
std::optional<data::TournamentsOfferResponse> OfferRules::MakeTournamentsOffer() const {
  constexpr int MinGames = 3;
  std::int64_t cooldownDays = _player.activeSeries ? 1 : 3;
  History history = HistoryOf("tournaments");
  bool wasAcceptedRecently = IsWithinCooldown(DayOf(history.claimTime), cooldownDays);
  bool wasDismissedRecently = IsWithinCooldown(history.dismissedOnDay, cooldownDays);
  bool isEligible = _player.hasTournaments && (_player.activeSeries || _player.games >= MinGames);
  if (!isEligible || wasAcceptedRecently || wasDismissedRecently) {
    return std::nullopt;
  }
  data::TournamentsOfferResponse offer;
  FillCommonFields(offer, "tournaments", /*canClaim=*/true);
  offer.GreatestRewardChipsCount = _player.maxSeriesPrize;
  offer.ActiveSeries = _player.activeSeries;
  return offer;
}

/// Offered at most once a week.
std::optional<data::VipOfferResponse> OfferRules::MakeVipOffer() const {
  constexpr std::int64_t CooldownDays = 7;
  constexpr int MinGames = 5;
  if (_player.isVip || _player.games < MinGames || IsWithinCooldown(HistoryOf("vip").dismissedOnDay, CooldownDays)) {
    return std::nullopt;
  }
  data::VipOfferResponse offer;
  FillCommonFields(offer, "vip", /*canClaim=*/false, ClaimType::Purchase);
  offer.ShowPopup = true;
  return offer;
}

std::optional<data::ClaimableOfferWithPopupResponse> OfferRules::MakeRateUsOffer() const {
  constexpr int MinGames = 10;
  constexpr std::int64_t CooldownDays = 30;
  History history = HistoryOf("rateUs");
  bool hasRated = history.claimTime > 0;
  bool wasAskedRecently = IsWithinCooldown(history.dismissedOnDay, CooldownDays);
  if (hasRated || wasAskedRecently || _player.games < MinGames || !_player.hasJustPlayed) {
    return std::nullopt;
  }
  data::ClaimableOfferWithPopupResponse offer;
  FillCommonFields(offer, "rateUs", /*canClaim=*/true);
  return offer;
}

/// A full-screen ad after a game, for experienced players who are not VIPs.
std::optional<data::ClaimableOfferWithPopupResponse> OfferRules::MakeInterstitialOffer() const {
  constexpr int MinGames = 20;
  constexpr std::int64_t CooldownSeconds = 20 * 60;
  if (_player.isVip || _player.games < MinGames || !_player.hasJustPlayed ||
      _now < NextClaimTime("interstitial", CooldownSeconds)) {
    return std::nullopt;
  }
  data::ClaimableOfferWithPopupResponse offer;
  FillCommonFields(offer, "interstitial", /*canClaim=*/true);
  return offer;
}

}  // namespace service
