/*
 * Checks what the shop and the lobby offer to a player and what a claim pays, using the HTTP
 * interface of the service. Tests move the service's clock with clockShift, which counts from the
 * real time and not from the previous shift. Listing the offers is more than a query: a claim
 * after midnight pays what was listed before it, so the order of listing, moving the clock and
 * claiming matters.
 */
#include <regex>

#include "data/offers.h"
#include "data/shop.h"
#include "engine/core/file.h"
#include "service_test.h"

namespace service {

namespace {

using ShopServiceTest = ServiceTest;

TEST_F(ShopServiceTest, ProposesPacksThatCoverTheShortfall) {
  std::int64_t id = SignIn().PlayerId;
  // The amount is the total that the player wants to have, not the shortfall. Asking for 4500 more
  // than the current chips gives an AmountNeeded of 4500, which the first pack covers with 5000.
  auto suggestPacks = [&](const std::string& currency, std::int64_t amount) {
    return Get<data::ContextShopResponse>(
        "POST /api/v1/contextShop/getShopItems",
        R"({"shopPlatform":"YooKassa","currency":")" + currency + R"(","amount":)" + std::to_string(amount) + "}");
  };
  std::int64_t chips = Get<data::CurrentPlayer>("GET /api/v1/auth/player").Chips;
  data::ContextShopResponse suggestion = suggestPacks("Chips", chips + 4500);
  EXPECT_EQ(suggestion.AmountNeeded, 4500);
  ASSERT_EQ(suggestion.ShopItems.size(), 3u);
  EXPECT_EQ(suggestion.ShopItems[0].Resources[0].Amount, 5000);
  EXPECT_TRUE(suggestPacks("Chips", chips + 1'000'000).ShopItems.empty());
  EXPECT_EQ(suggestPacks("Chips", 1).AmountNeeded, 0);
  EXPECT_TRUE(suggestPacks("LeaguePoints", 5).ShopItems.empty());

  EXPECT_EQ(Fetch("GET /api/v1/shop/nowhere/shop-items").status, 404);
  auto shop = [&] { return Get<data::ShopResponse>("GET /api/v1/shop/yookassa/shop-items"); };
  EXPECT_FALSE(shop().VipStatusResponse->IsActive);
  // PhotoUrl is absolute, so the address is cut off here because Send puts it in front again.
  EXPECT_EQ(Fetch("GET " + shop().ResourcesItems[0].PhotoUrl.substr(address.size())).status, 200);
  EXPECT_EQ(Fetch("GET /shop/gift_rose").status, 200) << "each pack can have its own picture";
  EXPECT_EQ(Fetch("GET /shop//").status, 404) << "the path names no picture";
  FetchText("POST /control/vip", R"({"playerId":)" + std::to_string(id) + R"(,"seconds":60})");
  EXPECT_TRUE(shop().VipStatusResponse->IsActive);
  // One second after the 60 seconds of VIP status have passed.
  FetchText("POST /control/situation", R"({"clockShift":61})");
  EXPECT_FALSE(shop().VipStatusResponse->IsActive);
}

TEST_F(ShopServiceTest, LabelsThePacksWithTheBestPrice) {
  // The test signs in once and then moves the clock by up to eight days, so the token has to last
  // that long.
  ConfigureService(R"({"tokenLifetime":100000000})");
  SignIn();
  // Returns the ids of the labelled packs, each followed by a space, with offers before regular
  // packs.
  auto findBestPrices = [&] {
    std::string packs;
    auto shop = Get<data::ShopResponse>("GET /api/v1/shop/yookassa/shop-items");
    auto offers = Get<data::LobbyOfferResponse>("POST /api/v1/offers/lobby").OfferShopItems;
    // The shop also lists offers that the player can't get at the moment. Only those that the
    // lobby shows are compared.
    std::erase_if(shop.OfferItems, [&](const data::ShopResourceItemResponse& item) {
      return std::ranges::find(offers, item.Id, &data::ShopOfferItemResponse::Id) == offers.end();
    });
    for (const auto* items : {&shop.OfferItems, &shop.ResourcesItems}) {
      for (const data::ShopResourceItemResponse& item : *items) {
        packs += item.LabelType == "bestPrice" ? item.Id + " " : "";
      }
    }
    return packs;
  };
  std::string firstPacks = findBestPrices();
  EXPECT_TRUE(firstPacks.starts_with("offer_chips_10000 ")) << firstPacks;  // available only on the first day
  // The leading space finds only regular packs: "offer_chips_10000" has an underscore before
  // "chips_". While the chips offer has the label, no regular chips pack may have it too.
  EXPECT_EQ(firstPacks.find(" chips_"), std::string::npos) << firstPacks;
  std::set<std::string> laterPacks;
  // The seven days give only three different results, and each has to occur at least once. In
  // each, one chips pack and one tickets pack have the label, and an offer takes it from the
  // regular pack of its currency.
  for (int day = 2; day < 9; ++day) {
    ConfigureService(R"({"tokenLifetime":100000000,"clockShift":)" + std::to_string(day * 24 * 60 * 60) + "}");
    laterPacks.insert(findBestPrices());
  }
  EXPECT_EQ(laterPacks, (std::set<std::string>{"chips_200000 tickets_50 ", "offer_chips_25000 tickets_50 ",
                                               "offer_tickets_30 chips_200000 "}));
}

/// Domino has none, so its client couldn't show the offer, which would keep others from popping up.
TEST_F(ShopServiceTest, OffersTournamentsOnlyInTheCardGame) {
  FetchText("POST /control/games", R"({"playerId":)" + std::to_string(SignIn().PlayerId) + R"(,"won":5})");
  for (const char* each : {"Quarn", "Domino"}) {
    // Send passes this on in a header, so the same player now asks as a client of the other game.
    game = each;
    auto offers = Get<data::LobbyOfferResponse>("POST /api/v1/offers/lobby").Offers;
    EXPECT_EQ(offers.contains("tournaments"), game == "Quarn") << game;
  }
}

TEST_F(ShopServiceTest, WelcomesAPlayerBackOnlyOnceIfTheClockWasAhead) {
  ConfigureService(R"({"tokenLifetime":100000000})");
  SignIn();
  // The clock goes four days ahead and back again. The answers don't matter here, only that the
  // service sees a visit at each time.
  for (int day : {0, 4, 0}) {
    ConfigureService(R"({"clockShift":)" + std::to_string(day * 24 * 60 * 60) + "}");
    Get<data::LobbyOfferResponse>("POST /api/v1/offers/lobby");
  }
  const std::string claim = "POST /api/v1/offers/lobby/claim/welcomeBackBonus";
  EXPECT_EQ(Fetch(claim).status, 200);
  EXPECT_EQ(Fetch(claim).status, 400);
}

/// Clients hide items without a name.
TEST_F(ShopServiceTest, EveryCollectionItemHasAName) {
  const std::string terms = core::ReadFile("assets/terms/terms.csv").value();
  SignIn();
  const std::string collections = Fetch("GET /api/v1/collections/getCollections").body;
  // The delimiter rx is needed because the pattern itself contains a parenthesis followed by a
  // quote, which would end a plain raw string.
  const std::regex key(R"rx("(collection\.[^"]+)")rx");
  int count = 0;
  for (std::sregex_iterator found(collections.begin(), collections.end(), key), end; found != end; ++found, ++count) {
    // The line break and the comma make sure that the whole key matches, not just a part of a
    // longer one.
    EXPECT_NE(terms.find("\n" + found->str(1) + ","), terms.npos) << found->str(1);
  }
  // Without this, the test would pass if the pattern found nothing.
  EXPECT_GT(count, 50);
}

/// It is offered only in a popup, which closes if the player accepts an invitation to a table.
TEST_F(ShopServiceTest, TheWelcomeBackBonusWaitsUntilItIsCollected) {
  auto isOffered = [&](int hour) {
    ConfigureService(R"({"tokenLifetime":100000000,"clockShift":)" + std::to_string(hour * 60 * 60) + "}");
    SignIn();
    return Get<data::LobbyOfferResponse>("POST /api/v1/offers/lobby").Offers.contains("welcomeBackBonus");
  };
  constexpr int Week = 7 * 24;
  EXPECT_FALSE(isOffered(0));
  EXPECT_TRUE(isOffered(Week));
  // The visit two hours earlier must not use up the bonus. Only the claim does, so it is gone at
  // the next visit.
  EXPECT_TRUE(isOffered(Week + 2));
  EXPECT_EQ(Fetch("POST /api/v1/offers/lobby/claim/welcomeBackBonus").status, 200);
  EXPECT_FALSE(isOffered(Week + 4));
}

/// If an offer is open at midnight, the player gets what it shows.
TEST_F(ShopServiceTest, PaysWhatWasOfferedBeforeMidnight) {
  constexpr std::int64_t Day = 24 * 60 * 60;
  auto getUnixSeconds = [] { return core::System::Get().UnixTime() / std::chrono::seconds(1); };
  const std::int64_t today = getUnixSeconds() / Day;
  auto setTime = [&](std::int64_t day, std::int64_t second) {
    // Computed from the current time on each call, so the test's own running time doesn't add up.
    // For example, setTime(3, 60) means 00:01 UTC three days from today, and a second of Day - 200
    // means 23:56:40.
    std::int64_t shift = (today + day) * Day + second - getUnixSeconds();
    ConfigureService(R"({"tokenLifetime":100000000,"clockShift":)" + std::to_string(shift) + "}");
  };
  setTime(1, Day - 200);
  SignIn();
  auto list = [&] { return Get<data::LobbyOfferResponse>("POST /api/v1/offers/lobby").Offers; };
  // Returns only the gain in chips, so a reward in another currency counts as 0.
  auto claim = [&](const std::string& name) {
    std::int64_t before = Get<data::CurrentPlayer>("GET /api/v1/auth/player").Chips;
    EXPECT_EQ(Fetch("POST /api/v1/offers/lobby/claim/" + name).status, 200);
    return Get<data::CurrentPlayer>("GET /api/v1/auth/player").Chips - before;
  };
  list();
  EXPECT_EQ(claim("dailyBonus"), 100);
  setTime(2, Day - 200);
  list();
  // The first claim pays the 200 listed before midnight, the second pays the new day's 300, and a
  // third is refused.
  setTime(3, 60);
  Fetch("GET /api/v1/shop/yookassa/shop-items");  // doesn't update the offers that the client shows
  EXPECT_EQ(claim("dailyBonus"), 200);            // yesterday's bonus
  EXPECT_EQ(claim("dailyBonus"), 300);
  EXPECT_EQ(Fetch("POST /api/v1/offers/lobby/claim/dailyBonus").status, 400);

  setTime(4, Day - 200);
  EXPECT_EQ(claim("dailyBonus"), 0);  // tickets instead of chips
  setTime(5, Day - 200);
  list();
  // Listing again after midnight must not replace the bonus of day 5, which is still paid.
  setTime(6, 60);
  list();  // simulates a reconnect
  EXPECT_EQ(claim("dailyBonus"), 500);

  auto getPrize = [&] {
    return data::GetOffer<data::WheelOfFortuneOfferResponse>(list(), "wheelOfFortune").value.value().Reward;
  };
  // Prizes of neighbouring days can be equal, and then a claim doesn't show which day it paid. At
  // least one pair has to differ for the loop to prove anything.
  int differenceCount = 0;
  for (int day = 7; day < 15; ++day) {
    setTime(day, Day - 200);
    data::MultipliedResource shownPrize = getPrize();
    setTime(day + 1, 60);
    EXPECT_EQ(claim("wheelOfFortune"), shownPrize.Currency == data::Currency::Chips ? shownPrize.Amount : 0);
    data::MultipliedResource nextPrize = getPrize();
    differenceCount += nextPrize.Amount != shownPrize.Amount;
    EXPECT_EQ(claim("wheelOfFortune"), nextPrize.Currency == data::Currency::Chips ? nextPrize.Amount : 0);
  }
  EXPECT_GT(differenceCount, 0);
  setTime(16, Day - 200);
  list();
  // The list is now 3800 seconds old instead of 260. The claim still has to succeed, and it pays
  // the same 100 as the very first one.
  setTime(17, 60 * 60);  // much later
  EXPECT_EQ(claim("dailyBonus"), 100);
}

}  // namespace

}  // namespace service
