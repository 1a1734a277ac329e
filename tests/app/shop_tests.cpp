#include "economy/ads/advertising_service.h"
#include "economy/ads/test_ad.h"
#include "economy/shop/shop_page.h"
#include "economy/vip/vip_application_service.h"
#include "economy_test.h"
#include "engine/device/system.h"
#include "net/hubs/social_socket_actions.h"
#include "offers/offers_service.h"
#include "offers/vip_subscription_variant_tab.h"
#include "runtime/ishop_doors.h"
#include "runtime/time_service.h"
#include "util/data_pipe.h"

namespace client {

namespace {

class ShopTest : public EconomyTest {
 protected:
  /// What is asked for there is answered with this, and with what the player is as a VIP.
  static std::string Answer(const std::string& path, const std::string& vip, const std::string& members) {
    std::string body = R"({"vipStatus":{)" + vip + "}," + members + "}";
    return R"({"path":"/api/v1/)" + path + R"(","status":200,"body":)" + json::ToText(body, json::Plain) + "}";
  }

  void SetVip(const std::string& vip, const std::string& subscriptions = R"("vipSubscriptions":[])") {
    Change(R"({"faults":[)" + Answer("shop/yookassa", vip, Chips) + "," +
           Answer("shop/cloudpayments", vip, subscriptions) + "," +
           Answer("collections", vip, R"("phrases":{"items":[{}]})") + "]}");
  }

  static constexpr const char* Chips = R"("resourcesItems":[{"group":"Chips","price":99}])";
  static constexpr const char* Vip = R"("isActive":true,"activeBeforeTimestamp":4000000000)";
  static constexpr const char* NoVip = R"("isActive":false)";
};

TEST_F(ShopTest, ShowsWhatThereIs) {
  Change(R"({"faults":[{"path":"/api/v1/shop","status":500,"times":4}]})");
  Enter();
  visitor->Tap(visitor->Find("Shop"));
  visitor->WaitFor("The shop does not open");
  app->OnKey(device::Key::Back, false, false);
  visitor->Wait(1);
  visitor->Tap(visitor->Find("Shop"));
  visitor->WaitFor("99 RUB");
  visitor->WaitForPictures();
  visitor->SavePicture("pictures/shop.png");
  Node& tickets = *app->GetStage().Root().FindBelow("ticketsToggle");
  visitor->Tap(tickets);
  visitor->Wait(1);
  EXPECT_TRUE(tickets.Find<Toggle>()->IsOn());
  EXPECT_EQ(tickets.FindAbove<ShopPage>()->GetNode().FindBelow("list")->Find<Scroll>()->After(), 0);
  visitor->Press(*tickets.FindAbove<ShopPage>()->GetNode().FindBelow("list"));
  visitor->Drag({0, 900}, 0.5);
  visitor->Release();
  visitor->Wait(2);
  EXPECT_FALSE(tickets.Find<Toggle>()->IsOn());
  app->OnKey(device::Key::Back, false, false);
  visitor->Wait(1);

  Get<IShopDoors>().ShowNotEnough(data::Currency::Chips, Wallet().Chips + 4500);
  visitor->WaitFor("4 500");
  visitor->WaitForPictures();
  visitor->SavePicture("pictures/not-enough.png");
  Pay("Chips", 4499, "game_end");
  visitor->Wait(1);
  EXPECT_TRUE(visitor->Sees("Not enough chips"));
  Pay("Chips", 1, "game_end");
  visitor->Wait(1);
  EXPECT_FALSE(visitor->Sees("Not enough chips"));
  Get<IShopDoors>().ShowNotEnough(data::Currency::Tickets, Wallet().Tickets + 3);
  visitor->WaitFor("Choose a pack");
  visitor->Tap(visitor->Find("To the shop"));
  visitor->Wait(1);
  visitor->SavePicture("pictures/shop-from-not-enough.png");
  EXPECT_TRUE(visitor->Sees("790 RUB"));
}

TEST_F(ShopTest, HasWhatIsSoldByNowWhenItOpens) {
  Change(R"({"faults":[)" + Answer("shop/yookassa", NoVip, R"("resourcesItems":[])") + "]}");
  Enter();
  Change(R"({"faults":[]})");
  visitor->Tap(visitor->Find("Shop"));
  visitor->WaitFor("99 RUB");
}

/// Nobody opens the shop, which would ask it again.
TEST_F(ShopTest, AStoreThatDidNotAnswerAtTheStartSellsAllTheSame) {
  auto sale = [this] { core::Start(Get<OffersService>().ManualShowOfferPopup("lifetimeOffer")); };
  auto lack = [this] {
    Get<IShopDoors>().ShowNotEnough(data::Currency::Chips, Wallet().Chips + 4500);
    visitor->WaitFor("You are short of");
    EXPECT_TRUE(visitor->Sees("Choose a pack"));  // with a loader until they are there
  };
  auto vip = [this] { Get<VipApplicationService>().OpenManualVipOffer(); };
  struct Case {
    std::string store;
    int failures;
    double pause;  // before the player asks
    std::function<void()> ask;
    const char* words;
  };
  for (const Case& each : {Case{"cloudpayments", 1, 0, sale, "99 RUB"}, Case{"cloudpayments", 1, 0, lack, "99 RUB"},
                           Case{"yookassa", 2, 0, lack, "99 RUB"}, Case{"yookassa", 3, 0, lack, "99 RUB"},
                           Case{"cloudpayments", 1, 8, vip, "A year"}, Case{"yookassa", 1, 8, sale, "99 RUB"}}) {
    SCOPED_TRACE(each.store + ", then " + each.words);
    Change(R"({"faults":[{"path":"/api/v1/shop/)" + each.store + R"(","status":500,"times":)" +
           std::to_string(each.failures) + "}]}");
    Enter();
    visitor->Wait(each.pause);
    each.ask();
    visitor->WaitFor(each.words);
  }
}

/// Its refusal may bring a dialog each time, as that of a client that is too old.
TEST_F(ShopTest, AStoreThatRefusesIsNotAskedAgainAndAgain) {
  Change(R"({"faults":[{"path":"/api/v1/shop/cloudpayments","status":404}]})");
  int asked = 0;
  LogListener log([&](LogLevel, std::string_view line) {
    asked += line.starts_with("Request") && line.ends_with("cloudpayments/shop-items");
  });
  Enter();
  visitor->Wait(8);
  EXPECT_EQ(asked, 1);
}

TEST_F(ShopTest, HasThreeDesigns) {
  for (const std::string design : {"HorizontalWithExpandableSections", "HorizontalWithoutExpandableSections"}) {
    std::filesystem::remove_all(folder / "client");
    Change(R"({"features":{"shopVariant":")" + design + R"(","stableFeatures":{"vipEnabled":true}}})");
    Enter();
    visitor->Tap(visitor->Find("Shop"));
    visitor->WaitFor("99 RUB");
    visitor->WaitForPictures();
    visitor->SavePicture("pictures/" + design + ".png");
    if (visitor->Sees("More")) {
      visitor->Tap(visitor->Find("More"));
      visitor->Wait(1);
      visitor->SavePicture("pictures/" + design + "-more.png");
      Get<IShopOffers>().OffersUpdated.Raise();  // though none has changed
      EXPECT_TRUE(visitor->Sees("Less"));
    }
    EXPECT_TRUE(visitor->Sees("3990 RUB"));
  }
}

TEST_F(ShopTest, VipBeginsAndEndsToTheSecond) {
  Enter();
  auto& vip = Get<VipApplicationService>();
  EXPECT_FALSE(vip.IsActive());
  Control("vip", R"({"playerId":100001,"seconds":4})");
  WaitUntil([&] { return vip.IsActive(); });
  visitor->Tap(visitor->Find("Shop"));
  visitor->WaitFor("+25%");
  visitor->SavePicture("pictures/shop-vip.png");
  WaitUntil([&] { return !vip.IsActive(); });
  WaitUntil([&] { return !vip.VipStatus()->IsActive; });
  WaitUntil([&] { return !visitor->Sees("2 500"); });
}

/// One of the two stores says that the player is a VIP, and the other one that he is not.
TEST_F(ShopTest, ServersThatDisagreeAboutVipAreNotFloodedWithQuestions) {
  Enter();
  Change(R"({"faults":[)" + Answer("shop/yookassa", Vip, Chips) + "," + Answer("shop/cloudpayments", NoVip, Chips) +
         "]}");
  int asked = 0;
  LogListener log([&](LogLevel, std::string_view line) { asked += line.find("/shop-items") != line.npos; });
  Control("vip", R"({"playerId":100001,"seconds":1000})");
  for (int second = 0; second < 60; ++second) {
    visitor->Wait(1);
    std::this_thread::sleep_for(std::chrono::milliseconds(20));  // for the service
  }
  EXPECT_GT(asked, 0);
  EXPECT_LT(asked, 27);  // lines, of which each question of two stores makes four
}

TEST_F(ShopTest, VipThatBeginsWhileTheHubIsAwayIsNoticed) {
  Enter();
  WaitForNews(Get<SocialSocketActions>());
  Control("hub", R"({"hub":"/social","playerId":100001,"method":"hush"})");
  Control("vip", R"({"playerId":100001,"seconds":100000})");
  visitor->Wait(1);
  EXPECT_FALSE(Get<VipApplicationService>().IsActive());
  Control("hub", R"({"hub":"/social","playerId":100001,"method":"drop"})");
  WaitUntil([&] { return Get<VipApplicationService>().IsActive(); });
}

/// The offer ends with that.
TEST_F(ShopTest, WhoBecomesAVipSeesUntilWhen) {
  Enter();
  visitor->Tap(visitor->Find("Shop"));
  visitor->WaitFor("99 RUB");
  Get<VipApplicationService>().OpenManualVipOffer();
  visitor->WaitFor("A year");
  Control("vip", R"({"playerId":100001,"seconds":1000000})");
  visitor->WaitFor("Active until");
  visitor->Wait(10);
  EXPECT_TRUE(visitor->Sees("Active until"));
  visitor->SavePicture("pictures/vip-begins.png");
}

/// The shop asks again and again while its servers disagree.
TEST_F(ShopTest, AVipOfferThatIsDrawnAnewKeepsTheChoiceAndComplainsOnce) {
  Enter();
  visitor->Tap(visitor->Find("Shop"));
  visitor->WaitFor("99 RUB");
  Get<VipApplicationService>().OpenManualVipOffer();
  visitor->WaitFor("A year");
  visitor->Wait(1);
  auto monthly = [this]() -> const Node& {
    return *app->GetStage().FindAll<VipSubscriptionVariantTab>().at(1)->GetNode().FindBelow("toggle");
  };
  ASSERT_FALSE(monthly().Find<Toggle>()->IsOn());
  visitor->Tap(monthly());
  auto& pipe = Get<DataPipe<data::PlayerVipStatusResponse>>();
  data::PlayerVipStatusResponse status = *Get<VipApplicationService>().VipStatus();
  pipe.AcceptData(status);
  visitor->Wait(0.1);
  EXPECT_TRUE(monthly().Find<Toggle>()->IsOn());

  int complaints = 0;
  LogListener log([&](LogLevel, std::string_view line) { complaints += line == "Push popup: ActionResultPopup"; });
  status.Subscription.emplace();  // which was not paid
  for (int i = 0; i < 3; ++i) {
    pipe.AcceptData(status);
    visitor->Wait(0.1);
  }
  EXPECT_EQ(complaints, 1);
}

TEST_F(ShopTest, PromisesNothingThatIsNotThere) {
  Change(R"({"faults":[{"path":"/api/v1/contextShop","status":500}]})");
  Enter();
  int toasts = 0;
  LogListener log(
      [&](LogLevel, std::string_view line) { toasts += line.find("Push popup: ActionResultPopup") != line.npos; });
  Get<IShopDoors>().ShowNotEnough(data::Currency::Chips, Wallet().Chips + 4500);
  for (int i = 0; i < 5; ++i) {
    visitor->WaitForPictures();
    visitor->Wait(3);
  }
  EXPECT_EQ(toasts, 1);
  Change(
      R"({"faults":[{"path":"/api/v1/contextShop","status":200,"body":"{\"amountNeeded\":4500,\"shopItems\":[]}"}]})");
  visitor->WaitFor("4 500");
  visitor->Wait(1);
  visitor->SavePicture("pictures/not-enough-nothing.png");
  EXPECT_FALSE(visitor->Sees("Choose a pack"));
}

TEST_F(ShopTest, APackGoesWithItsOffer) {
  Enter();
  visitor->Tap(visitor->Find("Shop"));
  visitor->WaitFor("-70% OFF!");
  std::int64_t end = Get<TimeService>().ServerTimestampSeconds() + 3;
  Change(R"({"offers":{"lifetimeOffer":{"shopItemKey":"offer_chips_10000","expirationDate":)" + std::to_string(end) +
         "}}}");
  Task<> load = Get<OffersService>().UpdateOffers();
  WaitUntil([this] { return !visitor->Sees("-70% OFF!"); });
  EXPECT_GE(Get<TimeService>().ServerTimestampSeconds(), end);
  EXPECT_TRUE(visitor->Sees("790 RUB"));
}

TEST_F(ShopTest, WhoHadASubscriptionFindsItsPageAndWhatTheNextOneCosts) {
  setenv("PATH", "", 1);  // so that there is no browser
  SetVip(std::string(Vip) + R"(,"subscription":{"status":"Cancelled"})",
         R"("vipSubscriptions":[{"price":2000,"period":{"unit":3,"unitsCount":1,"type":1}}],
             "subscriptionsManagementUrl":"https://pay.example/subscriptions")");
  Enter();
  Get<VipApplicationService>().OpenManualVipOffer();
  visitor->WaitFor("166.67 RUB");
  visitor->Tap(visitor->Find("Manage the subscription"));
  visitor->WaitFor("No browser found");
  EXPECT_EQ(device::GetClipboard(), "https://pay.example/subscriptions");
}

TEST_F(ShopTest, WhoWantsVipHearsThatNoneIsSoldUnlessHeHasIt) {
  SetVip(Vip);
  Enter();
  visitor->Tap(visitor->Find("Shop"));
  visitor->WaitFor("VIP status");
  visitor->Tap(visitor->Find("VIP status"));
  visitor->WaitFor("Active until");
  SetVip(NoVip);
  Enter();
  Get<VipApplicationService>().OpenManualVipOffer();
  visitor->WaitFor("VIP is not on sale");
  visitor->SavePicture("pictures/vip-not-sold.png");
}

TEST_F(ShopTest, TestAdsBehaveAsRealOnes) {
  Enter();
  auto& ads = Get<AdvertisingService>();
  WaitUntil([&] { return ads.IsRewardedAdLoaded() && ads.IsBannerAdLoaded(); });
  Task<AdReward> closed = ads.ShowRewardedAd();
  visitor->Wait(2);
  visitor->SavePicture("pictures/test-ad.png");
  auto close = [&] { visitor->Tap(*app->GetStage().Root().FindBelow<TestAd>()->GetNode().FindBelow("close")); };
  close();
  EXPECT_FALSE(closed.Result());
  WaitUntil([&] { return ads.IsRewardedAdLoaded(); });
  Task<AdReward> seen = ads.ShowRewardedAd();
  visitor->WaitFor("The reward is yours");
  app->OnKey(device::Key::Back, false, false);
  WaitUntil([&seen] { return seen.IsDone(); });
  EXPECT_TRUE(seen.Result());
  core::Start(ads.ShowBannerAd());
  visitor->Wait(1);
  visitor->SavePicture("pictures/test-banner.png");
  EXPECT_EQ(ads.BannerRect()->width, width);
  ads.HideBannerAd();
}

}  // namespace

}  // namespace client
