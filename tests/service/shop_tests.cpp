#include <regex>

#include "data/offers.h"
#include "data/shop.h"
#include "engine/core/file.h"
#include "service_test.h"

namespace service {

namespace {

using ShopTest = ServiceTest;

TEST_F(ShopTest, ProposesWhatCoversALack) {
  std::int64_t id = SignIn().PlayerId;
  auto propose = [&](const std::string& currency, std::int64_t amount) {
    return Get<data::ContextShopResponse>(
        "POST /api/v1/contextShop/getShopItems",
        R"({"shopPlatform":"YooKassa","currency":")" + currency + R"(","amount":)" + std::to_string(amount) + "}");
  };
  std::int64_t chips = Get<data::CurrentPlayer>("GET /api/v1/auth/player").Chips;
  data::ContextShopResponse some = propose("Chips", chips + 4500);
  EXPECT_EQ(some.AmountNeeded, 4500);
  ASSERT_EQ(some.ShopItems.size(), 3u);
  EXPECT_EQ(some.ShopItems[0].Resources[0].Amount, 5000);
  EXPECT_TRUE(propose("Chips", chips + 1'000'000).ShopItems.empty());
  EXPECT_EQ(propose("Chips", 1).AmountNeeded, 0);
  EXPECT_TRUE(propose("LeaguePoints", 5).ShopItems.empty());

  EXPECT_EQ(Ask("GET /api/v1/shop/nowhere/shop-items").status, 404);
  auto shop = [&] { return Get<data::ShopResponse>("GET /api/v1/shop/yookassa/shop-items"); };
  EXPECT_FALSE(shop().VipStatusResponse->IsActive);
  EXPECT_EQ(Ask("GET " + shop().ResourcesItems[0].PhotoUrl.substr(address.size())).status, 200);
  EXPECT_EQ(Ask("GET /shop/gift_rose").status, 200) << "as any pack may have its own picture";
  EXPECT_EQ(Ask("GET /shop//").status, 404) << "as that names none";
  Say("POST /control/vip", R"({"playerId":)" + std::to_string(id) + R"(,"seconds":60})");
  EXPECT_TRUE(shop().VipStatusResponse->IsActive);
  Say("POST /control/situation", R"({"clockShift":61})");
  EXPECT_FALSE(shop().VipStatusResponse->IsActive);
}

TEST_F(ShopTest, CallsTheBestPriceWhatIsOne) {
  Change(R"({"tokenLifetime":100000000})");
  SignIn();
  auto best = [&] {
    std::string packs;
    auto shop = Get<data::ShopResponse>("GET /api/v1/shop/yookassa/shop-items");
    auto offers = Get<data::LobbyOfferResponse>("POST /api/v1/offers/lobby").OfferShopItems;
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
  EXPECT_TRUE(best().starts_with("offer_chips_10000 "));  // which is there on the first day alone
  std::set<std::string> later;
  for (int day = 2; day < 9; ++day) {
    Change(R"({"tokenLifetime":100000000,"clockShift":)" + std::to_string(day * 24 * 60 * 60) + "}");
    later.insert(best());
  }
  EXPECT_EQ(later, (std::set<std::string>{"chips_200000 tickets_50 ", "offer_chips_25000 tickets_50 ",
                                          "offer_tickets_30 chips_200000 "}));
}

/// As clients show nothing without one.
TEST_F(ShopTest, AllThatPlayersWearAndSayHasAName) {
  const std::string terms = core::ReadFile("assets/terms/terms.csv").value();
  SignIn();
  const std::string all = Ask("GET /api/v1/collections/getCollections").body;
  const std::regex key(R"rx("(collection\.[^"]+)")rx");
  int count = 0;
  for (std::sregex_iterator found(all.begin(), all.end(), key), end; found != end; ++found, ++count) {
    EXPECT_NE(terms.find("\n" + found->str(1) + ","), terms.npos) << found->str(1);
  }
  EXPECT_GT(count, 50);
}

/// Who looks at an offer at midnight gets what it shows.
TEST_F(ShopTest, PaysWhatWasOfferedBeforeMidnight) {
  constexpr std::int64_t Day = 24 * 60 * 60;
  using namespace std::chrono;
  std::int64_t now = duration_cast<seconds>(system_clock::now().time_since_epoch()).count();
  auto goTo = [&](std::int64_t day, std::int64_t second) {
    std::int64_t shift =
        (now / Day + day) * Day + second - duration_cast<seconds>(system_clock::now().time_since_epoch()).count();
    Change(R"({"tokenLifetime":100000000,"clockShift":)" + std::to_string(shift) + "}");
  };
  goTo(1, Day - 200);
  SignIn();
  auto list = [&] { return Get<data::LobbyOfferResponse>("POST /api/v1/offers/lobby").Offers; };
  auto claim = [&](const std::string& name) {
    std::int64_t before = Get<data::CurrentPlayer>("GET /api/v1/auth/player").Chips;
    EXPECT_EQ(Ask("POST /api/v1/offers/lobby/claim/" + name).status, 200);
    return Get<data::CurrentPlayer>("GET /api/v1/auth/player").Chips - before;
  };
  list();
  EXPECT_EQ(claim("dailyBonus"), 100);
  goTo(2, Day - 200);
  list();
  goTo(3, 60);
  EXPECT_EQ(claim("dailyBonus"), 200);  // that of yesterday
  EXPECT_EQ(claim("dailyBonus"), 300);
  EXPECT_EQ(Ask("POST /api/v1/offers/lobby/claim/dailyBonus").status, 400);

  goTo(4, Day - 200);
  EXPECT_EQ(claim("dailyBonus"), 0);  // but tickets
  goTo(5, Day - 200);
  list();
  goTo(6, 60);
  list();  // as after a break
  EXPECT_EQ(claim("dailyBonus"), 500);

  auto wheel = [&] {
    return data::GetOffer<data::WheelOfFortuneOfferResponse>(list(), "wheelOfFortune").value.value().Reward;
  };
  int differing = 0;
  for (int day = 7; day < 15; ++day) {
    goTo(day, Day - 200);
    data::MultipliedResource shown = wheel();
    goTo(day + 1, 60);
    EXPECT_EQ(claim("wheelOfFortune"), shown.Currency == data::Currency::Chips ? shown.Amount : 0);
    data::MultipliedResource next = wheel();
    differing += next.Amount != shown.Amount;
    EXPECT_EQ(claim("wheelOfFortune"), next.Currency == data::Currency::Chips ? next.Amount : 0);
  }
  EXPECT_GT(differing, 0);
  goTo(16, Day - 200);
  list();
  goTo(17, 60 * 60);  // much later
  EXPECT_EQ(claim("dailyBonus"), 100);
}

}  // namespace

}  // namespace service
