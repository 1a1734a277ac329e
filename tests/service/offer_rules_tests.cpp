/*
 * Checks the rules that decide which offers a player sees, what they pay and when they come back.
 * A test builds OfferRules from a map of histories, a player and a time in seconds, then calls
 * Find, List, Claim or HidePopup. The histories map carries claims and dismissals from one rules
 * object to the next, so a test can build a new one for each step. Time passes by handing over
 * another number, without waiting. Offers arrive as JSON text, which Read turns into typed
 * responses.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <set>

#include "service/offer_rules.h"

namespace service {

namespace {

using History = OfferRules::History;
// Adding whole days keeps the hour at 08:00, and dividing by SecondsPerDay drops the hours and
// gives day 20004.
constexpr std::int64_t Morning = 20'004 * OfferRules::SecondsPerDay + 8 * 60 * 60;  // a day without sales

template <class T>
T Read(const std::optional<json::Raw>& offer) {
  // A missing offer makes value() throw, so the test fails here instead of reading an empty
  // optional.
  return *json::FromText<T>(offer.value().text, json::Plain);
}

TEST(OfferRulesTest, PaysOnceADay) {
  std::map<std::string, History> histories;
  OfferRules::Player player{.id = 7, .firstVisit = Morning, .visitStart = Morning, .chips = 5000};
  std::vector<std::int64_t> chips;
  // Leaves a gap in the streak, to see where the rewards continue afterwards.
  const std::set<int> daysAway{9, 10};
  for (int day = 0; day < 12; ++day) {
    if (daysAway.contains(day)) {
      continue;
    }
    // The rules are built anew for each day, so the progress of the streak can come from nothing
    // but histories.
    OfferRules rules(histories, player, Morning + day * OfferRules::SecondsPerDay);
    auto before = Read<data::DailyBonusOfferResponse>(rules.Find("dailyBonus"));
    // The first day marked as claimable is today's. Its preview must match what Claim then pays.
    auto today = std::ranges::find(before.Days, true, &data::DailyBonusDayResponse::CanClaim);
    ASSERT_NE(today, before.Days.end());
    auto reward = rules.Claim("dailyBonus");
    ASSERT_TRUE(reward);
    EXPECT_EQ(reward->resources[0].Amount, today->Rewards[0].Amount);
    EXPECT_FALSE(rules.Claim("dailyBonus"));
    EXPECT_FALSE(Read<data::DailyBonusOfferResponse>(rules.Find("dailyBonus")).CanClaim);
    chips.push_back(reward->resources[0].Amount);
  }
  // Nine claims in a row run through the seven rewards and start again with 100 and 200. Day 11
  // follows a gap of two days, so it pays 100 instead of the 300 that would be next.
  EXPECT_EQ(chips, std::vector<std::int64_t>({100, 200, 300, 5, 500, 1000, 2500, 100, 200, 100}));
}

TEST(OfferRulesTest, SettingTheClockBackDoesNotExtendCooldowns) {
  // A day number, 20011, which lies in the future in both passes below.
  constexpr std::int64_t NextWeek = Morning / OfferRules::SecondsPerDay + 7;
  std::map<std::string, History> histories{{"dailyBonus", {.count = 6, .claimTime = Morning}},
                                           {"tournaments", {.dismissedOnDay = NextWeek}}};
  // The later time comes first, so the second pass finds claims and dismissals dated a day ahead
  // of its own clock. It must treat these offers as available again. Within a pass, a second claim
  // still has to fail.
  for (std::int64_t time : {Morning + OfferRules::SecondsPerDay, Morning}) {
    OfferRules rules(histories, {.id = 7, .games = 50, .hasJustPlayed = true}, time);
    for (const char* name : {"rewarded", "bankrupt", "dailyBonus", "tournaments"}) {
      EXPECT_TRUE(rules.Claim(name)) << name;
      EXPECT_FALSE(rules.Claim(name)) << name;
    }
    for (const char* name : {"vip", "rateUs"}) {
      EXPECT_TRUE(rules.Find(name)) << name;
      rules.HidePopup(name);
      EXPECT_FALSE(rules.Find(name)) << name;
    }
  }
}

TEST(OfferRulesTest, WheelGivesWhatItShows) {
  std::map<std::string, History> histories;
  OfferRules::Player player{.id = 7};
  std::int64_t won = 0;
  for (int day = 0; day < 3000; ++day) {
    int spins = 0;
    OfferRules rules(histories, player, Morning + day * OfferRules::SecondsPerDay);
    // Three claims succeed and the fourth fails, so SpinsLeft should read 3, 2, 1 and then 0.
    for (;; ++spins) {
      auto offer = Read<data::WheelOfFortuneOfferResponse>(rules.Find("wheelOfFortune"));
      EXPECT_EQ(offer.SpinsLeft(), offer.CanClaim ? 3 - spins : 0);
      auto reward = rules.Claim("wheelOfFortune");
      if (!reward) {
        EXPECT_GT(offer.ChargesResetTime, Morning + day * OfferRules::SecondsPerDay);
        break;
      }
      // The offer was read before the claim, so this compares the prize on display with the one
      // won.
      EXPECT_EQ(reward->resources[0].Amount, offer.Reward.Amount);
      // Prizes in another currency add no chips, but their spins still count in the average below.
      won += reward->resources[0].Currency == data::Currency::Chips ? reward->resources[0].Amount : 0;
    }
    EXPECT_EQ(spins, 3);
  }
  // 3000 days with three spins each make 9000 spins. The average may lie between 192.5 and 222.5
  // chips, which leaves room for chance.
  EXPECT_NEAR(static_cast<double>(won) / 9000, 207.5, 15);
}

TEST(OfferRulesTest, PromotesTournamentsDailyDuringASeries) {
  auto daysWith = [](OfferRules::Player player) {
    // Each call starts with an empty history, so the three players below do not affect each other.
    std::map<std::string, History> histories;
    std::vector<int> days;
    for (int day = 0; day < 7; ++day) {
      OfferRules rules(histories, player, Morning + day * OfferRules::SecondsPerDay);
      if (rules.Find("tournaments")) {
        days.push_back(day);
        // Claims on even days and hides on odd ones, because either has to end the promotion for
        // the day. The cast to void gives both branches the same type.
        day % 2 ? rules.HidePopup("tournaments") : void(rules.Claim("tournaments"));
        EXPECT_FALSE(rules.Find("tournaments"));
      }
    }
    return days;
  };
  EXPECT_EQ(daysWith({.games = 2}), std::vector<int>());
  // Three games are enough where two were not, and the promotion then returns every third day.
  EXPECT_EQ(daysWith({.games = 3}), std::vector({0, 3, 6}));
  EXPECT_EQ(daysWith({.activeSeries = data::City()}), std::vector({0, 1, 2, 3, 4, 5, 6}));
}

TEST(OfferRulesTest, SelectsOffersByPlayer) {
  std::map<std::string, History> histories;
  // Joins the names in the order of List, so one comparison covers both the selection and the
  // order.
  auto names = [&](const OfferRules::Player& player, std::int64_t now = Morning) {
    std::string all;
    for (const auto& [name, offer] : OfferRules(histories, player, now).List()) {
      all += name + " ";
    }
    return all;
  };
  const std::string always = "dailyBonus nameAndAvatar rewarded ticketsAd wheelOfFortune ";
  EXPECT_EQ(names({.chips = 5000}), always);
  EXPECT_EQ(names({.chips = 499}), "bankrupt " + always);
  EXPECT_EQ(names({.firstVisit = Morning - 60, .chips = 5000}),
            "dailyBonus lifetimeOffer nameAndAvatar rewarded ticketsAd wheelOfFortune ");
  OfferRules::Player returningPlayer{
      .visitStart = Morning - 60, .absenceSeconds = 4 * OfferRules::SecondsPerDay, .chips = 5000};
  EXPECT_EQ(names(returningPlayer), "dailyBonus nameAndAvatar rewarded ticketsAd welcomeBackBonus wheelOfFortune ");
  // The claim is stored in histories, so the offer is gone now and a day later, although
  // absenceSeconds still says four days.
  EXPECT_EQ(OfferRules(histories, returningPlayer, Morning).Claim("welcomeBackBonus")->resources[0].Amount, 1000);
  EXPECT_EQ(names(returningPlayer), always);
  EXPECT_EQ(names(returningPlayer, Morning + OfferRules::SecondsPerDay), always);
  // An offer can be listed without being claimable, and an unknown name gives no reward.
  EXPECT_FALSE(OfferRules(histories, returningPlayer, Morning).Claim("nameAndAvatar"));
  EXPECT_FALSE(OfferRules(histories, returningPlayer, Morning).Claim("nothing"));

  OfferRules poor(histories, {.chips = 0}, Morning);
  EXPECT_TRUE(poor.Claim("bankrupt"));
  EXPECT_FALSE(poor.Claim("bankrupt"));
  // The first claim was at Morning. 4000 seconds later the offer is back, but the player has to
  // watch an ad for it.
  EXPECT_EQ(
      Read<data::BankruptOfferResponse>(OfferRules(histories, {.chips = 0}, Morning + 4000).Find("bankrupt")).ClaimType,
      data::ClaimType::WatchAd);
}

TEST(OfferRulesTest, OffersLeaguePointsAndBoosters) {
  std::map<std::string, History> histories;
  OfferRules::Player player{.chips = 5000, .hasJustPlayed = true, .league = "silver", .isCompeting = true};
  auto makeRules = [&](std::int64_t now = Morning) { return OfferRules(histories, player, now); };
  EXPECT_EQ(makeRules().Claim("rewarded")->resources[0].Amount, 1000);
  EXPECT_EQ(makeRules().Claim("leagueRatingOffer")->resources[0].Amount, 40);
  EXPECT_FALSE(makeRules().Find("leagueRatingOffer"));
  for (int i = 0; i < 3; ++i) {
    std::int64_t boost = makeRules().Claim("leagueRatingMultiplier")->boostSeconds;
    // A boost starts at the end of the running one, or now if none is running. Three of them must
    // add up to 90 minutes.
    player.boostEnd = std::max(player.boostEnd, Morning) + boost;
  }
  EXPECT_EQ(player.boostEnd, Morning + 90 * 60);
  EXPECT_FALSE(makeRules().Claim("leagueRatingMultiplier"));
  EXPECT_TRUE(makeRules().Find("leagueRatingMultiplier"));  // the booster is still active
  EXPECT_FALSE(makeRules(Morning + 91 * 60).Find("leagueRatingMultiplier"));
  // The booster now ends at minute 150, so it is active at minute 121 and doubles the 40 points to
  // 80.
  player.boostEnd += 60 * 60;
  EXPECT_EQ(makeRules(Morning + 121 * 60).Claim("leagueRatingOffer")->resources[0].Amount, 80);
}

TEST(OfferRulesTest, ShowsOnePromotionAtATime) {
  std::map<std::string, History> histories;
  OfferRules::Player player{.firstVisit = Morning, .chips = 5000, .games = 50, .hasJustPlayed = true};
  std::string shownOffers;
  // Hiding a promotion makes way for the next one. One that came back after that would appear
  // twice in the string.
  for (int i = 0; i < 6; ++i) {
    for (const auto& [name, offer] : OfferRules(histories, player, Morning).List()) {
      bool showsPopup = json::FromText<data::ClaimableOfferWithPopupResponse>(offer.text, json::Plain)->ShowPopup;
      if (showsPopup && name != "dailyBonus" && name != "wheelOfFortune" && name != "rewarded") {
        shownOffers += name + " ";
        OfferRules(histories, player, Morning).HidePopup(name);
      }
    }
  }
  // The lists in the other tests are alphabetical and this is not, so it shows which promotion
  // takes precedence.
  EXPECT_EQ(shownOffers, "lifetimeOffer tournaments vip rateUs interstitial ");
}

TEST(OfferRulesTest, ShowsOnePopupInTheLobby) {
  std::map<std::string, History> histories;
  auto findPopups = [&](OfferRules::Player player) {
    std::string all;
    for (const auto& [name, offer] : OfferRules(histories, std::move(player), Morning).ListForLobby()) {
      all += Read<data::ClaimableOfferWithPopupResponse>(offer).ShowPopup ? name + " " : "";
    }
    return all;
  };
  EXPECT_EQ(findPopups({.firstVisit = Morning, .chips = 50}), "") << "new players must play before they see an offer";
  EXPECT_EQ(findPopups({.firstVisit = Morning, .chips = 50, .games = 1}), "dailyBonus ");
  EXPECT_EQ(findPopups({.firstVisit = Morning - OfferRules::SecondsPerDay, .chips = 50}), "dailyBonus ");
  EXPECT_EQ(findPopups({.visitStart = Morning, .absenceSeconds = 4 * OfferRules::SecondsPerDay, .games = 1}),
            "dailyBonus welcomeBackBonus ");
  // Without the daily bonus, a poor player gets the bankrupt popup after two games, but nothing
  // after one.
  OfferRules(histories, {}, Morning).Claim("dailyBonus");
  EXPECT_EQ(findPopups({.chips = 50, .games = 1}), "");
  EXPECT_EQ(findPopups({.chips = 50, .games = 2}), "bankrupt ");
}

}  // namespace

}  // namespace service
