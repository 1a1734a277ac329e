#include "data/shop.h"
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
  EXPECT_EQ(propose("Chips", chips + 1'000'000).ShopItems.size(), 1u);
  EXPECT_EQ(propose("Chips", 1).AmountNeeded, 0);
  EXPECT_TRUE(propose("LeaguePoints", 5).ShopItems.empty());

  EXPECT_EQ(Ask("GET /api/v1/shop/nowhere/shop-items").status, 404);
  auto shop = [&] { return Get<data::ShopResponse>("GET /api/v1/shop/yookassa/shop-items"); };
  EXPECT_FALSE(shop().VipStatusResponse.IsActive);
  EXPECT_EQ(Ask("GET " + shop().ResourcesItems[0].PhotoUrl.substr(address.size())).status, 200);
  Say("POST /control/vip", R"({"playerId":)" + std::to_string(id) + R"(,"seconds":60})");
  EXPECT_TRUE(shop().VipStatusResponse.IsActive);
  Say("POST /control/situation", R"({"clockShift":61})");
  EXPECT_FALSE(shop().VipStatusResponse.IsActive);
}

}  // namespace

}  // namespace service
