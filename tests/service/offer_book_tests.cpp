/*
 * Tests OfferBook directly, without a server. A book is built from a map of pages, a player and
 * the current time, and is then asked to find, list, claim or hide offers by name. Claimed and
 * hidden offers are remembered in the pages, so a test keeps one map and creates a new book
 * whenever time passes or the player changes. Steps that share a map therefore depend on their
 * order.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <set>

#include "service/offer_book.h"

namespace service {

namespace {

using Page = OfferBook::Page;
// Eight hours into a day, so adding whole days keeps the hour, and the offsets of up to about two
// hours used below stay within the same day.
constexpr std::int64_t Morning = 20'004 * OfferBook::Day + 8 * 60 * 60;  // on which nothing is on sale

// For offers that must be present: value() throws if the offer is missing, which fails the test at
// that point.
template <class T>
T Read(const std::optional<json::Raw>& offer) {
  return *json::FromText<T>(offer.value().text, json::Plain);
}

TEST(OfferBookTest, PaysEachDayOnce) {
  std::map<std::string, Page> pages;
  OfferBook::Player player{.id = 7, .firstVisit = Morning, .visit = Morning, .chips = 5000};
  std::vector<std::int64_t> chips;
  // Two missed days break the streak, so the reward of day 11 starts again at the beginning.
  const std::set<int> daysAway{9, 10};
  for (int day = 0; day < 12; ++day) {
    if (daysAway.contains(day)) {
      continue;
    }
    OfferBook book(pages, player, Morning + day * OfferBook::Day);
    auto before = Read<data::DailyBonusOfferResponse>(book.Find("dailyBonus"));
    // The day marked as claimable tells the reward in advance, and the claim below must pay that
    // amount.
    auto today = std::ranges::find(before.Days, true, &data::DailyBonusDayResponse::CanClaim);
    ASSERT_NE(today, before.Days.end());
    auto reward = book.Claim("dailyBonus");
    ASSERT_TRUE(reward);
    EXPECT_EQ(reward->resources[0].Amount, today->Rewards[0].Amount);
    // After the claim the offer can still be found on that day, but it can no longer be claimed.
    EXPECT_FALSE(book.Claim("dailyBonus"));
    EXPECT_FALSE(Read<data::DailyBonusOfferResponse>(book.Find("dailyBonus")).CanClaim);
    chips.push_back(reward->resources[0].Amount);
  }
  // Days 0 to 6 go through the seven rewards, days 7 and 8 begin the next round with 100 and 200,
  // and day 11 pays 100 after the gap.
  EXPECT_EQ(chips, std::vector<std::int64_t>({100, 200, 300, 5, 500, 1000, 2500, 100, 200, 100}));
}

TEST(OfferBookTest, WheelGivesWhatItShows) {
  std::map<std::string, Page> pages;
  OfferBook::Player player{.id = 7};
  std::int64_t won = 0;
  for (int day = 0; day < 3000; ++day) {
    int turns = 0;
    OfferBook book(pages, player, Morning + day * OfferBook::Day);
    // Ends with the first refused claim. The spins left are 3, 2 and 1 before the successful turns
    // and 0 before the refused one, so turns is 3 at the end.
    for (;; ++turns) {
      auto offer = Read<data::WheelOfFortuneOfferResponse>(book.Find("wheelOfFortune"));
      EXPECT_EQ(offer.SpinsLeft(), offer.CanClaim ? 3 - turns : 0);
      auto reward = book.Claim("wheelOfFortune");
      if (!reward) {
        EXPECT_GT(offer.ChargesResetTime, Morning + day * OfferBook::Day);
        break;
      }
      EXPECT_EQ(reward->resources[0].Amount, offer.Reward.Amount);
      // Other currencies add 0 but still count as spins in the average below.
      won += reward->resources[0].Currency == data::Currency::Chips ? reward->resources[0].Amount : 0;
    }
    EXPECT_EQ(turns, 3);
  }
  // 3000 days with 3 spins each make 9000 spins, which must give 207.5 chips on average, within
  // 15.
  EXPECT_NEAR(static_cast<double>(won) / 9000, 207.5, 15);
}

TEST(OfferBookTest, RemindsOfASeriesEachDayAndElseOfTheTournamentsNowAndThen) {
  auto daysWith = [](OfferBook::Player player) {
    std::map<std::string, Page> pages;
    std::vector<int> days;
    for (int day = 0; day < 7; ++day) {
      OfferBook book(pages, player, Morning + day * OfferBook::Day);
      if (book.Find("tournaments")) {
        days.push_back(day);
        // Hides on odd days and claims on even ones, as both must remove the offer for the day.
        // The cast to void gives both branches the same type.
        day % 2 ? book.Hide("tournaments") : void(book.Claim("tournaments"));
        EXPECT_FALSE(book.Find("tournaments"));
      }
    }
    return days;
  };
  EXPECT_EQ(daysWith({.games = 2}), std::vector<int>());
  // With three games the reminder comes back every third day, while two games are too few for it
  // and a running series brings it daily.
  EXPECT_EQ(daysWith({.games = 3}), std::vector({0, 3, 6}));
  EXPECT_EQ(daysWith({.series = data::City()}), std::vector({0, 1, 2, 3, 4, 5, 6}));
}

TEST(OfferBookTest, OffersWhatMakesSense) {
  std::map<std::string, Page> pages;
  // The names come in alphabetical order, each followed by a space. The calls share the pages, so
  // a claim made between them changes the later lists.
  auto names = [&](const OfferBook::Player& player, std::int64_t now = Morning) {
    std::string all;
    for (const auto& [name, offer] : OfferBook(pages, player, now).List()) {
      all += name + " ";
    }
    return all;
  };
  const std::string always = "dailyBonus nameAndAvatar rewarded ticketsAd wheelOfFortune ";
  EXPECT_EQ(names({.chips = 5000}), always);
  EXPECT_EQ(names({.chips = 499}), "bankrupt " + always);
  EXPECT_EQ(names({.firstVisit = Morning - 60, .chips = 5000}),
            "dailyBonus lifetimeOffer nameAndAvatar rewarded ticketsAd wheelOfFortune ");
  OfferBook::Player back{.visit = Morning - 60, .absence = 4 * OfferBook::Day, .chips = 5000};
  EXPECT_EQ(names(back), "dailyBonus nameAndAvatar rewarded ticketsAd welcomeBackBonus wheelOfFortune ");
  EXPECT_EQ(OfferBook(pages, back, Morning).Claim("welcomeBackBonus")->resources[0].Amount, 1000);
  EXPECT_EQ(names(back), always);
  // The welcome bonus stays away after its claim, even on the next day with the same absence.
  EXPECT_EQ(names(back, Morning + OfferBook::Day), always);
  // An offer that is listed but has nothing to claim and a name that does not exist both give no
  // reward.
  EXPECT_FALSE(OfferBook(pages, back, Morning).Claim("nameAndAvatar"));
  EXPECT_FALSE(OfferBook(pages, back, Morning).Claim("nothing"));

  OfferBook poor(pages, {.chips = 0}, Morning);
  EXPECT_TRUE(poor.Claim("bankrupt"));
  EXPECT_FALSE(poor.Claim("bankrupt"));
  // After 4000 seconds the help for a bankrupt player is back, but now for watching an ad.
  EXPECT_EQ(
      Read<data::BankruptOfferResponse>(OfferBook(pages, {.chips = 0}, Morning + 4000).Find("bankrupt")).ClaimType,
      data::ClaimType::WatchAd);
}

TEST(OfferBookTest, BringsWhoCompetesForward) {
  std::map<std::string, Page> pages;
  OfferBook::Player player{.chips = 5000, .hasJustPlayed = true, .league = "silver"};
  // Refers to the player outside, so each new book sees the current boostedUntil.
  auto open = [&](std::int64_t now = Morning) { return OfferBook(pages, player, now); };
  EXPECT_EQ(open().Claim("rewarded")->resources[0].Amount, 1000);
  EXPECT_EQ(open().Claim("leagueRatingOffer")->resources[0].Amount, 40);
  EXPECT_FALSE(open().Find("leagueRatingOffer"));
  for (int i = 0; i < 3; ++i) {
    std::int64_t boost = open().Claim("leagueRatingMultiplier")->boost;
    // Extends a running boost from its end and starts a finished one from now; the three together
    // last 90 minutes.
    player.boostedUntil = std::max(player.boostedUntil, Morning) + boost;
  }
  EXPECT_EQ(player.boostedUntil, Morning + 90 * 60);
  EXPECT_FALSE(open().Claim("leagueRatingMultiplier"));
  EXPECT_TRUE(open().Find("leagueRatingMultiplier"));  // as it still runs
  EXPECT_FALSE(open(Morning + 91 * 60).Find("leagueRatingMultiplier"));
  player.boostedUntil += 60 * 60;
  // The boost now lasts until minute 150, so at minute 121 the offer pays 80, twice the earlier
  // 40.
  EXPECT_EQ(open(Morning + 121 * 60).Claim("leagueRatingOffer")->resources[0].Amount, 80);
}

TEST(OfferBookTest, AsksForOneThingAtATime) {
  std::map<std::string, Page> pages;
  OfferBook::Player player{.firstVisit = Morning, .chips = 5000, .games = 50, .hasJustPlayed = true};
  std::string asked;
  for (int i = 0; i < 6; ++i) {
    for (const auto& [name, offer] : OfferBook(pages, player, Morning).List()) {
      bool comesUp = json::FromText<data::ClaimableOfferWithPopupResponse>(offer.text, json::Plain)->ShowPopup;
      // These three may come up next to others, so they are left out of the sequence.
      if (comesUp && name != "dailyBonus" && name != "wheelOfFortune" && name != "rewarded") {
        asked += name + " ";
        // Hiding the offer makes way for the next one; if it came up again, its name would be in
        // the text twice.
        OfferBook(pages, player, Morning).Hide(name);
      }
    }
  }
  EXPECT_EQ(asked, "lifetimeOffer tournaments vip rateUs interstitial ");
}

TEST(OfferBookTest, OneAloneComesUpInTheLobby) {
  std::map<std::string, Page> pages;
  // Collects the names of the offers that come up, so a second one at the same time would make the
  // comparison fail.
  auto findFirst = [&](OfferBook::Player player) {
    std::string all;
    for (const auto& [name, offer] : OfferBook(pages, std::move(player), Morning).ListForLobby()) {
      all += Read<data::ClaimableOfferWithPopupResponse>(offer).ShowPopup ? name + " " : "";
    }
    return all;
  };
  EXPECT_EQ(findFirst({.firstVisit = Morning, .chips = 50}), "") << "a newcomer plays first";
  EXPECT_EQ(findFirst({.firstVisit = Morning, .chips = 50, .games = 1}), "dailyBonus ");
  EXPECT_EQ(findFirst({.firstVisit = Morning - OfferBook::Day, .chips = 50}), "dailyBonus ");
  EXPECT_EQ(findFirst({.visit = Morning, .absence = 4 * OfferBook::Day, .games = 1}), "welcomeBackBonus ");
  // With the daily bonus out of the way, the next offer in line can show: 50 chips bring
  // "bankrupt" after two games, but not after one.
  OfferBook(pages, {}, Morning).Claim("dailyBonus");
  EXPECT_EQ(findFirst({.chips = 50, .games = 1}), "");
  EXPECT_EQ(findFirst({.chips = 50, .games = 2}), "bankrupt ");
}

}  // namespace

}  // namespace service
