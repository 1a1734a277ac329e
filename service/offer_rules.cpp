#include "offer_rules.h"

#include <algorithm>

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
constexpr int WheelChances[] = {30, 25, 20, 15, 2, 8};  // in a hundred
constexpr int WheelCharges = 3;                         // a day

constexpr int TicketTiers[] = {1, 2, 3, 5};  // a day, one after the other

constexpr std::int64_t RewardedPause = 30 * 60;

constexpr int RatingPoints = 40;  // what a good game brings
constexpr std::int64_t RatingPause = 2 * 60 * 60;
constexpr int BoostCharges = 3;  // a day
constexpr int BoostSeconds = 30 * 60;

constexpr std::int64_t PoorBelow = 500;  // the usual bet
constexpr std::int64_t HelpPause = 60 * 60;
constexpr int HelpChips = 500;

constexpr std::int64_t LongAbsence = 3 * OfferRules::Day;
constexpr int WelcomeChips = 1000;

constexpr ResourceData NameAndAvatarReward{Currency::Chips, 1500};

std::int64_t RewardedChipsIn(const std::string& league) {
  return 500 * (1 + static_cast<std::int64_t>(IndexOf(league)));
}

/// Where the wheel stops depends on the player, the day and how often it was turned, however often one asks.
std::size_t DrawFromWheel(std::int64_t player, std::int64_t day, int turn) {
  core::Random random(static_cast<std::uint64_t>(player * 1'000'003 + day * 101 + turn));
  int left = random.Integer(0, 100);
  std::size_t i = 0;
  while (left >= WheelChances[i]) {
    left -= WheelChances[i++];
  }
  return i;
}

std::vector<data::MultipliedResource> AllAsTheyAre(const auto& resources) {
  std::vector<data::MultipliedResource> plain;
  for (const ResourceData& resource : resources) {
    plain.push_back(data::MakeMultipliedResource(resource.Amount, resource.Currency, {}));
  }
  return plain;
}

/// The text of an offer, with the names of its members as they are in the code: so clients read it.
template <class T>
std::optional<json::Raw> ToRaw(const std::optional<T>& offer) {
  return offer ? std::optional(json::Raw{json::ToText(*offer, json::Plain)}) : std::nullopt;
}

}  // namespace

json::Raw WithoutPopup(const json::Raw& offer) {
  constexpr std::string_view Comes = "\"showPopup\":true";
  json::Raw quiet = offer;
  if (std::size_t place = quiet.text.find(Comes); place != std::string::npos) {
    quiet.text.replace(place, Comes.size(), "\"showPopup\":false");
  }
  return quiet;
}

/// An offer and what it gives.
struct OfferRules::Kind {
  std::string_view name;
  int weight;  // the greatest comes up first
  std::function<std::optional<json::Raw>(const OfferRules&)> make;
  std::function<Reward(const OfferRules&)> reward = {};  // none if it gives nothing
};

const std::vector<OfferRules::Kind>& OfferRules::Kinds() {
  static const std::vector<Kind> All = {
      {"dailyBonus", 100, [](const OfferRules& rules) { return ToRaw(rules.DailyBonus()); },
       [](const OfferRules& rules) { return Reward{DailyRewards[rules.DailyRun()], Reasons::DailyBonus}; }},
      {"welcomeBackBonus", 110, [](const OfferRules& rules) { return ToRaw(rules.WelcomeBack()); },
       [](const OfferRules&) { return Reward{{{Currency::Chips, WelcomeChips}}, Reasons::WelcomeBackBonus}; }},
      {"bankrupt", 90, [](const OfferRules& rules) { return ToRaw(rules.Bankrupt()); },
       [](const OfferRules&) { return Reward{{{Currency::Chips, HelpChips}}, Reasons::BankruptOfferReward}; }},
      {"wheelOfFortune", 80, [](const OfferRules& rules) { return ToRaw(rules.Wheel()); },
       [](const OfferRules& rules) { return Reward{{rules.Wheel()->Reward}, Reasons::WheelOfFortune}; }},
      {"rewarded", 70, [](const OfferRules& rules) { return ToRaw(rules.Rewarded()); },
       [](const OfferRules& rules) {
         return Reward{{{Currency::Chips, RewardedChipsIn(rules._player.league)}}, Reasons::RewardedAd};
       }},
      {"leagueRatingOffer", 65, [](const OfferRules& rules) { return ToRaw(rules.LeagueRating()); },
       [](const OfferRules& rules) {
         return Reward{{{Currency::LeaguePoints, rules.LeagueRating()->AvailableRating}},
                       Reasons::LeagueRatingOfferReward};
       }},
      {"leagueRatingMultiplier", 55, [](const OfferRules& rules) { return ToRaw(rules.LeagueRatingMultiplier()); },
       [](const OfferRules&) { return Reward{.boost = BoostSeconds}; }},
      {"ticketsAd", 60, [](const OfferRules& rules) { return ToRaw(rules.TicketsAd()); },
       [](const OfferRules& rules) {
         return Reward{{{Currency::Tickets, TicketTiers[rules.CountToday("ticketsAd")]}}, Reasons::RewardedAd};
       }},
      {"nameAndAvatar", 50, [](const OfferRules& rules) { return ToRaw(rules.NameAndAvatar()); },
       [](const OfferRules&) { return Reward{{NameAndAvatarReward}, Reasons::NameAndAvatarOffer}; }},
      {"lifetimeOffer", 40, [](const OfferRules& rules) { return ToRaw(rules.Payment("lifetimeOffer")); }},
      {"emaOffer", 35, [](const OfferRules& rules) { return ToRaw(rules.Payment("emaOffer")); }},
      {"tournamentTicketsOffer", 30,
       [](const OfferRules& rules) { return ToRaw(rules.Payment("tournamentTicketsOffer")); }},
      {"tournaments", 25, [](const OfferRules& rules) { return ToRaw(rules.Tournaments()); }},
      {"vip", 20, [](const OfferRules& rules) { return ToRaw(rules.Vip()); }},
      {"rateUs", 15, [](const OfferRules& rules) { return ToRaw(rules.RateUs()); }},
      {"interstitial", 10, [](const OfferRules& rules) { return ToRaw(rules.Interstitial()); }},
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

/// When it can be taken again. What was taken while the clock was ahead holds nothing up.
std::int64_t OfferRules::NextTime(const std::string& name, std::int64_t pause) const {
  std::int64_t claimed = HistoryOf(name).claimed;
  return claimed > _now ? _now : claimed + pause;
}

data::Offers OfferRules::List() const {
  data::Offers offers;
  bool isOneEnough = false;
  for (const Kind& kind : Kinds()) {
    if (std::optional<json::Raw> offer = kind.make(*this)) {
      json::Raw quiet = WithoutPopup(*offer);
      offers[std::string(kind.name)] = isOneEnough ? quiet : *offer;
      isOneEnough = isOneEnough || (!kind.reward && quiet.text != offer->text);
    }
  }
  return offers;
}

/// Newcomers first learn to play. The daily bonus has no tile, so it waits for nothing but the first game, and for the
/// next day no longer.
int OfferRules::GamesBeforePopup(const Kind& kind) const {
  bool isFirstDay = DayOf(_player.firstVisit) == Today();
  return kind.name == "welcomeBackBonus" ? 0 : kind.name == "dailyBonus" ? isFirstDay : 2;
}

data::Offers OfferRules::ListForLobby() const {
  data::Offers offers = List();
  const Kind* chosen = nullptr;
  for (const Kind& kind : Kinds()) {
    auto offer = offers.find(std::string(kind.name));
    bool comesUp = offer != offers.end() && WithoutPopup(offer->second).text != offer->second.text;
    if (comesUp && _player.games >= GamesBeforePopup(kind) && (!chosen || kind.weight > chosen->weight)) {
      chosen = &kind;
    }
  }
  for (auto& [name, offer] : offers) {
    if (!chosen || name != chosen->name) {
      offer = WithoutPopup(offer);
    }
  }
  return offers;
}

std::optional<json::Raw> OfferRules::Find(const std::string& name) const {
  const Kind* kind = FindKind(name);
  return kind ? kind->make(*this) : std::nullopt;
}

std::optional<OfferRules::Reward> OfferRules::Claim(const std::string& name) {
  std::optional<json::Raw> offer = Find(name);
  if (!offer || !json::FromText<data::ClaimableOfferWithPopupResponse>(offer->text, json::Plain)->CanClaim) {
    return std::nullopt;
  }
  const auto& make = FindKind(name)->reward;
  Reward reward = make ? make(*this) : Reward();
  int before = name == "dailyBonus" ? DailyRun() : CountToday(name);
  History& history = _histories[name];
  history.count = before + 1;
  history.claimed = _now;
  return reward;
}

int OfferRules::CountToday(const std::string& name) const {
  History history = HistoryOf(name);
  return DayOf(history.claimed) == Today() ? history.count : 0;
}

void OfferRules::Begin(data::ClaimableOfferWithPopupResponse& offer, const char* name, bool canClaim,
                       ClaimType type) const {
  offer.CanClaim = canClaim;
  offer.ShowPopup = canClaim && HistoryOf(name).seenOnDay != Today();
  offer.PopupWeight = FindKind(name)->weight;
  offer.StyleType = _player.isVip ? data::StyleType::Vip : data::StyleType::Default;
  offer.ClaimType = _player.isVip && type == ClaimType::WatchAd ? ClaimType::Click : type;  // VIPs see no ads
}

/// How many days of the run are behind the player. It begins anew when a day was left out, and after the last. Who is
/// there since before midnight has not left out yesterday, as he still looks at what there was.
int OfferRules::DailyRun() const {
  History history = HistoryOf("dailyBonus");
  bool wasThereAtMidnight = _player.visit > 0 && DayOf(_player.visit) < Today();
  bool isOver = history.count == std::size(DailyRewards) && DayOf(history.claimed) != Today();
  return isOver || DayOf(history.claimed) < Today() - 1 - wasThereAtMidnight ? 0 : history.count;
}

std::optional<data::DailyBonusOfferResponse> OfferRules::DailyBonus() const {
  data::DailyBonusOfferResponse offer;
  bool canClaim = CountToday("dailyBonus") == 0;
  Begin(offer, "dailyBonus", canClaim);
  int run = DailyRun();
  for (int i = 0; i < static_cast<int>(std::size(DailyRewards)); ++i) {
    data::DailyBonusDayResponse& day = offer.Days.emplace_back();
    day.DayNum = i + 1;
    day.Claimed = i < run;
    day.CanClaim = i == run && canClaim;
    day.Rewards = AllAsTheyAre(DailyRewards[i]);
    if (i == run + canClaim) {
      day.Timestamp = Tomorrow();
    }
  }
  return offer;
}

std::optional<data::WheelOfFortuneOfferResponse> OfferRules::Wheel() const {
  data::WheelOfFortuneOfferResponse offer;
  int turn = CountToday("wheelOfFortune");
  Begin(offer, "wheelOfFortune", turn < WheelCharges, turn == 0 ? ClaimType::Click : ClaimType::WatchAd);
  offer.ShowPopup = offer.ShowPopup && turn == 0;
  offer.WheelRewards = AllAsTheyAre(WheelRewards);
  offer.TotalChargesAvailable = WheelCharges;
  if (turn < WheelCharges) {
    offer.AvailableChargeIndex = turn;
    offer.Reward = offer.WheelRewards[DrawFromWheel(_player.id, Today(), turn)];
  } else {
    offer.ChargesResetTime = Tomorrow();
  }
  return offer;
}

std::optional<data::RewardedOfferResponse> OfferRules::Rewarded() const {
  data::RewardedOfferResponse offer;
  std::int64_t next = NextTime("rewarded", RewardedPause);
  Begin(offer, "rewarded", _now >= next, ClaimType::WatchAd);
  offer.ShowPopup = offer.ShowPopup && _player.hasJustPlayed;
  for (const League& league : AllLeagues()) {
    offer.AvailableRewards[league.id] = {{Currency::Chips, RewardedChipsIn(league.id)}};
  }
  offer.RewardsLeague = AllLeagues()[IndexOf(_player.league)].id;
  if (_now < next) {
    offer.NextChargeTimestamp = next;
  }
  return offer;
}

std::optional<data::TicketsAdOfferResponse> OfferRules::TicketsAd() const {
  data::TicketsAdOfferResponse offer;
  int tier = CountToday("ticketsAd");
  bool isLeft = tier < static_cast<int>(std::size(TicketTiers));
  Begin(offer, "ticketsAd", isLeft, ClaimType::WatchAd);
  offer.ShowPopup = false;
  offer.Tiers.assign(std::begin(TicketTiers), std::end(TicketTiers));
  if (isLeft) {
    offer.AvailableTierIndex = tier;
  } else {
    offer.TiersResetTime = Tomorrow();
  }
  return offer;
}

/// After a game now and then, for those who compete.
std::optional<data::LeagueRatingOfferResponse> OfferRules::LeagueRating() const {
  if (_player.league.empty() || !_player.hasJustPlayed || _now < NextTime("leagueRatingOffer", RatingPause)) {
    return std::nullopt;
  }
  data::LeagueRatingOfferResponse offer;
  Begin(offer, "leagueRatingOffer", true, ClaimType::WatchAd);
  if (_player.lastOffers < _player.boostedUntil) {  // also if that has ended during the ad
    offer.Multiplier = PointsBoost;
  }
  offer.AvailableRating = RatingPoints * offer.Multiplier.value_or(1);
  return offer;
}

/// Each ad adds to the time, some times a day.
std::optional<data::LeagueRatingMultiplierOfferResponse> OfferRules::LeagueRatingMultiplier() const {
  bool isLeft = CountToday("leagueRatingMultiplier") < BoostCharges;
  bool isRunning = _now < _player.boostedUntil;
  if (_player.league.empty() || (!isLeft && !isRunning)) {
    return std::nullopt;
  }
  data::LeagueRatingMultiplierOfferResponse offer;
  Begin(offer, "leagueRatingMultiplier", isLeft, ClaimType::WatchAd);
  offer.ShowPopup = false;
  offer.Multiplier = PointsBoost;
  offer.MultiplierDurationSeconds = BoostSeconds;
  if (isRunning) {
    offer.ActiveMultiplierExpiredTimestamp = _player.boostedUntil;
  }
  if (!isLeft) {
    offer.ResetChargesTimestamp = Tomorrow();
  }
  return offer;
}

/// The first help of a day comes at once, the next ones for an ad.
std::optional<data::BankruptOfferResponse> OfferRules::Bankrupt() const {
  if (_player.chips >= PoorBelow || _now < NextTime("bankrupt", HelpPause)) {
    return std::nullopt;
  }
  data::BankruptOfferResponse offer;
  Begin(offer, "bankrupt", true, CountToday("bankrupt") == 0 ? ClaimType::Click : ClaimType::WatchAd);
  offer.ChipsReward = HelpChips;
  return offer;
}

std::optional<data::WelcomeBackBonusOfferResponse> OfferRules::WelcomeBack() const {
  if (_player.absence < LongAbsence || HistoryOf("welcomeBackBonus").claimed >= _player.visit) {
    return std::nullopt;
  }
  data::WelcomeBackBonusOfferResponse offer;
  Begin(offer, "welcomeBackBonus", true);
  offer.ShowPopup = true;
  offer.ChipsReward = WelcomeChips;
  return offer;
}

std::optional<data::NameAndAvatarOfferResponse> OfferRules::NameAndAvatar() const {
  if (HistoryOf("nameAndAvatar").claimed > 0) {
    return std::nullopt;
  }
  data::NameAndAvatarOfferResponse offer;
  Begin(offer, "nameAndAvatar", _player.hasAvatar && _player.hasName);
  offer.IsAvatarSet = _player.hasAvatar;
  offer.IsNameChanged = _player.hasName;
  offer.Reward = NameAndAvatarReward;
  return offer;
}

/// One for the first day, and on two days of each week one for chips and one for tickets.
std::optional<data::PaymentOfferResponse> OfferRules::Payment(const char* name) const {
  constexpr std::int64_t Week = 7;
  data::PaymentOfferResponse offer;
  auto isOf = [name](const auto& item) { return std::string_view(item.first) == name; };
  offer.ShopItemKey = std::ranges::find_if(ShopItems, isOf)->second;
  if (std::string_view(name) == "lifetimeOffer") {
    offer.ExpirationDate = _player.firstVisit + Day;
  } else {
    std::int64_t day = std::string_view(name) == "emaOffer" ? 1 : 4;
    offer.ExpirationDate = Today() % Week == day ? Tomorrow() : 0;
  }
  if (_now >= offer.ExpirationDate) {
    return std::nullopt;
  }
  Begin(offer, name, false, ClaimType::Purchase);
  offer.ShowPopup = _player.games > 0 && HistoryOf(name).seenOnDay != Today();
  return offer;
}

/// Reminds of a series each day. Who plays none hears now and then that there are such.
std::optional<data::TournamentsOfferResponse> OfferRules::Tournaments() const {
  constexpr int GamesBefore = 3;
  std::int64_t pause = _player.series ? 1 : 3;
  History history = HistoryOf("tournaments");
  bool isKnown = _player.series || _player.games >= GamesBefore;
  if (!isKnown || Today() < std::max(DayOf(history.claimed), history.seenOnDay) + pause) {
    return std::nullopt;
  }
  data::TournamentsOfferResponse offer;
  Begin(offer, "tournaments", true);
  offer.GreatestRewardChipsCount = _player.greatestSeriesPrize;
  offer.ActiveSeries = _player.series;
  return offer;
}

/// Once a week at the most.
std::optional<data::VipOfferResponse> OfferRules::Vip() const {
  constexpr std::int64_t Pause = 7;
  constexpr int GamesBefore = 5;
  if (_player.isVip || _player.games < GamesBefore || Today() < HistoryOf("vip").seenOnDay + Pause) {
    return std::nullopt;
  }
  data::VipOfferResponse offer;
  Begin(offer, "vip", false, ClaimType::Purchase);
  offer.ShowPopup = true;
  return offer;
}

std::optional<data::ClaimableOfferWithPopupResponse> OfferRules::RateUs() const {
  constexpr int GamesBefore = 10;
  constexpr std::int64_t Pause = 30;
  History history = HistoryOf("rateUs");
  bool wasAsked = history.claimed > 0 || Today() < history.seenOnDay + Pause;
  if (wasAsked || _player.games < GamesBefore || !_player.hasJustPlayed) {
    return std::nullopt;
  }
  data::ClaimableOfferWithPopupResponse offer;
  Begin(offer, "rateUs", true);
  return offer;
}

/// After a game now and then, for those who play often.
std::optional<data::ClaimableOfferWithPopupResponse> OfferRules::Interstitial() const {
  constexpr int GamesBefore = 20;
  constexpr std::int64_t Pause = 20 * 60;
  if (_player.isVip || _player.games < GamesBefore || !_player.hasJustPlayed ||
      _now < NextTime("interstitial", Pause)) {
    return std::nullopt;
  }
  data::ClaimableOfferWithPopupResponse offer;
  Begin(offer, "interstitial", true);
  return offer;
}

}  // namespace service
