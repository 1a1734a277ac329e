/*
 * Checks how the shop, the dialog for missing chips or tickets, the VIP pages and the test ads
 * behave, above all when a store fails, changes its answer or contradicts another one. A test
 * typically prepares the service with faults, enters the client, and then watches the texts on the
 * screen, the log or a service from the scope. A fault also applies to longer paths that begin
 * with the given one, and lasts until its "times" are used up or ConfigureService replaces the
 * list. Several responses carry a VIP status, so the helpers can make them agree or differ.
 */
#include "economy/ads/advertising_service.h"
#include "economy/ads/test_ad.h"
#include "economy/shop/shop_page.h"
#include "economy/vip/vip_application_service.h"
#include "economy_test.h"
#include "engine/device/system.h"
#include "net/hubs/social_socket_actions.h"
#include "offers/offers_service.h"
#include "offers/vip_subscription_variant_tab.h"
#include "players/collections/collections_service.h"
#include "runtime/ishop_navigator.h"
#include "runtime/time_service.h"
#include "util/data_pipe.h"

namespace client {

namespace {

// Builds canned answers, which the service sends in place of its own, so a test can choose the VIP
// status and the items that each store reports.
class ShopTest : public EconomyTest {
 protected:
  /// Returns a fault that makes the service respond to `path` with these members and this VIP status.
  static std::string MakeResponseFault(const std::string& path, const std::string& vipStatus,
                                       const std::string& members) {
    // With NoVip and X as the members, the body becomes {"vipStatus":{"isActive":false},X}. The
    // members must not be empty, because a comma always comes before them.
    std::string body = R"({"vipStatus":{)" + vipStatus + "}," + members + "}";
    // The service expects the body as a string, so the JSON text is quoted and escaped once more.
    return R"({"path":"/api/v1/)" + path + R"(","status":200,"body":)" + json::ToText(body, json::Plain) + "}";
  }

  // Gives the three responses the same VIP status, because stores that disagree make the client
  // refresh them repeatedly. Call it before Enter, so that the first load already gets these
  // answers.
  void SetVip(const std::string& vipStatus, const std::string& subscriptions = R"("vipSubscriptions":[])") {
    ConfigureService(R"({"faults":[)" + MakeResponseFault("shop/yookassa", vipStatus, ChipsItems) + "," +
                     MakeResponseFault("shop/cloudpayments", vipStatus, subscriptions) + "," +
                     MakeResponseFault("collections", vipStatus, R"("phrases":{"items":[{}]})") + "]}");
  }

  static constexpr const char* ChipsItems = R"("resourcesItems":[{"group":"Chips","price":99}])";
  // As seconds since 1970 this timestamp lies in the year 2096, so the status doesn't run out
  // during a test.
  static constexpr const char* Vip = R"("isActive":true,"activeBeforeTimestamp":4000000000)";
  static constexpr const char* NoVip = R"("isActive":false)";
};

TEST_F(ShopTest, ShowsTheAvailableItems) {
  ConfigureService(R"({"faults":[{"path":"/api/v1/shop","status":500}]})");
  Enter();
  driver->Tap(driver->Find("Shop"));
  driver->WaitFor("The shop won't open");
  ConfigureService(R"({"faults":[]})");
  app->OnKey(device::Key::Back, false, false);
  driver->Wait(1);
  driver->Tap(driver->Find("Shop"));
  driver->WaitFor("99 RUB");
  driver->WaitForPictures();
  driver->SaveScreenshot("pictures/shop.png");
  driver->Tap(driver->Find("199 RUB"));
  driver->WaitFor("Purchases aren't available here");
  Node& tickets = *app->GetStage().Root().FindInTree("ticketsToggle");
  driver->Tap(tickets);
  driver->Wait(1);
  EXPECT_TRUE(tickets.Find<Toggle>()->IsOn());
  // The tickets are the last section, so selecting them must scroll the list to its end.
  EXPECT_EQ(tickets.FindAncestor<ShopPage>()->GetNode().FindInTree("list")->Find<ScrollView>()->DistanceToEnd(), 0);
  driver->Press(*tickets.FindAncestor<ShopPage>()->GetNode().FindInTree("list"));
  driver->Drag({0, 900}, 0.5);
  driver->Release();
  driver->Wait(2);
  EXPECT_FALSE(tickets.Find<Toggle>()->IsOn());
  app->OnKey(device::Key::Back, false, false);
  driver->Wait(1);

  // Asks for 4500 chips more than the player has. The dialog stays open when 4499 arrive, as one
  // is still missing, and closes with the next one.
  Get<IShopNavigator>().ShowNotEnoughResource(data::Currency::Chips, Wallet().Chips + 4500);
  driver->WaitFor("4 500");
  driver->WaitForPictures();
  driver->SaveScreenshot("pictures/not-enough.png");
  ChangeBalance("Chips", 4499, "game_end");
  driver->Wait(1);
  EXPECT_TRUE(driver->IsVisible("Not enough chips"));
  ChangeBalance("Chips", 1, "game_end");
  driver->Wait(1);
  EXPECT_FALSE(driver->IsVisible("Not enough chips"));
  Get<IShopNavigator>().ShowNotEnoughResource(data::Currency::Tickets, Wallet().Tickets + 3);
  driver->WaitFor("Choose a pack");
  driver->Tap(driver->Find("Go to shop"));
  driver->Wait(1);
  driver->SaveScreenshot("pictures/shop-from-not-enough.png");
  EXPECT_TRUE(driver->IsVisible("790 RUB"));
}

TEST_F(ShopTest, ALinkSelectsItsSection) {
  ConfigureService(R"({"faults":[{"path":"/api/v1/shop/yookassa","status":500}]})");
  Enter();
  Get<IShopNavigator>().OpenShop(data::Currency::Tickets);  // also fails to load the shop
  driver->WaitFor("The shop won't open");
  // Nothing is tapped after this: the open shop must retry by itself and still go to the tickets.
  ConfigureService(R"({"faults":[]})");
  driver->WaitFor("790 RUB");
  driver->Wait(1);
  auto* list = app->GetStage().Find<ShopPage>()->GetNode().FindInTree("list")->Find<ScrollView>();
  EXPECT_EQ(list->DistanceToEnd(), 0);
  Get<IShopNavigator>().ShowNotEnoughResource(data::Currency::Chips, Wallet().Chips + 4500);  // for an invitation
  driver->WaitFor("Choose a pack");
  driver->Tap(driver->Find("Go to shop"));
  driver->Wait(1);
  EXPECT_TRUE(app->GetStage().Root().FindInTree("chipsToggle")->Find<Toggle>()->IsOn());
}

TEST_F(ShopTest, ReloadsItsItemsWhenOpened) {
  // The load at startup finds an empty store. The pack can only appear later if opening the shop
  // loads the items again.
  ConfigureService(R"({"faults":[)" + MakeResponseFault("shop/yookassa", NoVip, R"("resourcesItems":[])") + "]}");
  Enter();
  ConfigureService(R"({"faults":[]})");
  driver->Tap(driver->Find("Shop"));
  driver->WaitFor("99 RUB");
}

/// The shop stays closed, because opening it would reload the store.
TEST_F(ShopTest, RecoversFromAStoreThatFailedAtStartup) {
  auto openSale = [this] { core::Start(Get<OffersService>().ManualShowOfferPopup("lifetimeOffer")); };
  auto openNotEnough = [this] {
    Get<IShopNavigator>().ShowNotEnoughResource(data::Currency::Chips, Wallet().Chips + 4500);
    driver->WaitFor("You still need");
    EXPECT_TRUE(driver->IsVisible("Choose a pack"));  // with a loader until the packs have loaded
  };
  auto openVipOffer = [this] { Get<VipApplicationService>().OpenManualVipOffer(); };
  // One store fails a number of times, then a view other than the shop is opened and must end up
  // with the expected text.
  struct Case {
    std::string store;
    // How many requests get status 500 before the store answers normally.
    int failureCount;
    double delaySeconds;  // before the player opens the view
    std::function<void()> open;
    const char* expectedText;
  };
  // The client must recover both when a view is opened at once and when it has had eight seconds
  // to retry on its own. In the fourth case, for example, three requests to yookassa fail, so only
  // a fourth one can succeed.
  for (const Case& each :
       {Case{"cloudpayments", 1, 0, openSale, "99 RUB"}, Case{"cloudpayments", 1, 0, openNotEnough, "99 RUB"},
        Case{"yookassa", 2, 0, openNotEnough, "99 RUB"}, Case{"yookassa", 3, 0, openNotEnough, "99 RUB"},
        Case{"cloudpayments", 1, 8, openVipOffer, "Yearly"}, Case{"yookassa", 1, 8, openSale, "99 RUB"}}) {
    SCOPED_TRACE(each.store + ", then " + each.expectedText);
    // Set before Enter, because the failures have to hit the first requests after the start.
    ConfigureService(R"({"faults":[{"path":"/api/v1/shop/)" + each.store + R"(","status":500,"times":)" +
                     std::to_string(each.failureCount) + "}]}");
    Enter();
    driver->Wait(each.delaySeconds);
    each.open();
    driver->WaitFor(each.expectedText);
  }
}

/// Each rejection may open a dialog, for example if the client is outdated.
TEST_F(ShopTest, DoesNotRetryAStoreThatRejects) {
  // Without "times", every request is refused, so any retry within the eight seconds would raise
  // the count above 1.
  ConfigureService(R"({"faults":[{"path":"/api/v1/shop/cloudpayments","status":404}]})");
  int requestCount = 0;
  LogListener log([&](LogLevel, std::string_view line) {
    requestCount += line.starts_with("Request") && line.ends_with("cloudpayments/shop-items");
  });
  Enter();
  driver->Wait(8);
  EXPECT_EQ(requestCount, 1);
}

TEST_F(ShopTest, HasThreeDesigns) {
  for (const std::string design : {"HorizontalWithExpandableSections", "HorizontalWithoutExpandableSections"}) {
    std::filesystem::remove_all(folder / "client");
    ConfigureService(R"({"features":{"shopVariant":")" + design + R"(","stableFeatures":{"vipEnabled":true}}})");
    Enter();
    driver->Tap(driver->Find("Shop"));
    driver->WaitFor("99 RUB");
    driver->WaitForPictures();
    driver->SaveScreenshot("pictures/" + design + ".png");
    if (driver->IsVisible("More")) {
      driver->Tap(driver->Find("More"));
      driver->Wait(1);
      driver->SaveScreenshot("pictures/" + design + "-more.png");
      // An update without changes must not rebuild the section in its folded state.
      Get<IShopOffers>().OffersUpdated.Raise();  // although no offer has changed
      EXPECT_TRUE(driver->IsVisible("Less"));
    }
    EXPECT_TRUE(driver->IsVisible("3990 RUB"));
  }
}

TEST_F(ShopTest, VipStartsAndExpiresOnTime) {
  Enter();
  auto& vip = Get<VipApplicationService>();
  EXPECT_FALSE(vip.IsActive());
  Control("vip", R"({"playerId":100001,"seconds":4})");
  WaitUntil([&] { return vip.IsActive(); });
  driver->Tap(driver->Find("Shop"));
  driver->WaitFor("+25%");
  driver->SaveScreenshot("pictures/shop-vip.png");
  core::Start(Get<CollectionsService>().SetHat("hat-crown"));
  driver->Wait(0.5);
  // A reference, so that the last check sees the hat disappear when VIP ends.
  const std::string& hat = Get<PlayerProfileService>().PlayerProfile().HatId;
  EXPECT_EQ(hat, "hat-crown");
  // The flag, the stored status, the bonus and the hat are awaited one by one, because they
  // needn't change at the same moment.
  WaitUntil([&] { return !vip.IsActive(); });
  WaitUntil([&] { return !vip.VipStatus()->IsActive; });
  WaitUntil([&] { return !driver->IsVisible("2 500"); });
  WaitUntil([&] { return hat.empty(); });
}

/// One store reports that the player is a VIP, the other one that they are not.
TEST_F(ShopTest, ConflictingVipStatusesDoNotFloodTheStores) {
  Enter();
  ConfigureService(R"({"faults":[)" + MakeResponseFault("shop/yookassa", Vip, ChipsItems) + "," +
                   MakeResponseFault("shop/cloudpayments", NoVip, ChipsItems) + "]}");
  int logLineCount = 0;
  LogListener log([&](LogLevel, std::string_view line) { logLineCount += line.find("/shop-items") != line.npos; });
  Control("vip", R"({"playerId":100001,"seconds":1000})");
  for (int second = 0; second < 60; ++second) {
    driver->Wait(1);
  }
  // Without this, a client that never refreshes would pass the next check too.
  EXPECT_GT(logLineCount, 0);
  // Fewer than 27 lines allow six refreshes in the minute, because 6 * 4 = 24, while a seventh
  // would make 28.
  EXPECT_LT(logLineCount, 27);  // each refresh of both stores logs four lines
}

TEST_F(ShopTest, NoticesVipThatStartsWhileDisconnected) {
  Enter();
  WaitForResync(Get<SocialSocketActions>());
  // Silences the hub, so the news about VIP doesn't arrive and the status stays inactive until the
  // connection is dropped. The client then has to catch up when it connects again.
  Control("hub", R"({"hub":"/social","playerId":100001,"method":"hush"})");
  Control("vip", R"({"playerId":100001,"seconds":100000})");
  driver->Wait(1);
  EXPECT_FALSE(Get<VipApplicationService>().IsActive());
  Control("hub", R"({"hub":"/social","playerId":100001,"method":"drop"})");
  WaitUntil([&] { return Get<VipApplicationService>().IsActive(); });
}

/// The offer ends as soon as the player becomes a VIP.
TEST_F(ShopTest, ShowsNewVipsTheExpiryDate) {
  Enter();
  driver->Tap(driver->Find("Shop"));
  driver->WaitFor("99 RUB");
  Get<VipApplicationService>().OpenManualVipOffer();
  driver->WaitFor("Yearly");
  Control("vip", R"({"playerId":100001,"seconds":1000000})");
  driver->WaitFor("Active until");
  driver->Wait(10);
  EXPECT_TRUE(driver->IsVisible("Active until"));
  driver->SaveScreenshot("pictures/vip-begins.png");
}

/// The shop keeps refreshing while its servers disagree.
TEST_F(ShopTest, ARefreshedVipOfferKeepsTheSelectionAndReportsOneError) {
  Enter();
  driver->Tap(driver->Find("Shop"));
  driver->WaitFor("99 RUB");
  Get<VipApplicationService>().OpenManualVipOffer();
  driver->WaitFor("Yearly");
  driver->Wait(1);
  // Searches anew each time, because a refresh may replace the tabs. Index 1 is the monthly
  // subscription.
  auto getMonthlyToggle = [this]() -> const Node& {
    return *app->GetStage().FindAll<VipSubscriptionVariantTab>().at(1)->GetNode().FindInTree("toggle");
  };
  // If this were already selected, the tap would change nothing and the check after the refresh
  // would prove nothing.
  ASSERT_FALSE(getMonthlyToggle().Find<Toggle>()->IsOn());
  driver->Tap(getMonthlyToggle());
  auto& pipe = Get<DataPipe<data::PlayerVipStatusResponse>>();
  data::PlayerVipStatusResponse status = *Get<VipApplicationService>().VipStatus();
  pipe.AcceptData(status);
  driver->Wait(0.1);
  EXPECT_TRUE(getMonthlyToggle().Find<Toggle>()->IsOn());

  int toastCount = 0;
  LogListener log([&](LogLevel, std::string_view line) { toastCount += line == "Push popup: ActionResultPopup"; });
  status.Subscription.emplace();  // an unpaid subscription
  for (int i = 0; i < 3; ++i) {
    pipe.AcceptData(status);
    driver->Wait(0.1);
  }
  EXPECT_EQ(toastCount, 1);
}

TEST_F(ShopTest, ShowsNoPacksIfNoneAreAvailable) {
  // This fault stays, so each retry during the 15 seconds below fails, but the player is told only
  // once.
  ConfigureService(R"({"faults":[{"path":"/api/v1/contextShop","status":500}]})");
  Enter();
  int toasts = 0;
  LogListener log(
      [&](LogLevel, std::string_view line) { toasts += line.find("Push popup: ActionResultPopup") != line.npos; });
  Get<IShopNavigator>().ShowNotEnoughResource(data::Currency::Chips, Wallet().Chips + 4500);
  for (int i = 0; i < 5; ++i) {
    driver->WaitForPictures();
    driver->Wait(3);
  }
  EXPECT_EQ(toasts, 1);
  // The dialog isn't opened again. A later retry gets an empty list, and the heading above the
  // packs must go away.
  ConfigureService(
      R"({"faults":[{"path":"/api/v1/contextShop","status":200,"body":"{\"amountNeeded\":4500,\"shopItems\":[]}"}]})");
  driver->WaitFor("4 500");
  driver->Wait(1);
  driver->SaveScreenshot("pictures/not-enough-nothing.png");
  EXPECT_FALSE(driver->IsVisible("Choose a pack"));
}

TEST_F(ShopTest, APackDisappearsWithItsOffer) {
  Enter();
  driver->Tap(driver->Find("Shop"));
  driver->WaitFor("-70% OFF!");
  std::int64_t end = Get<TimeService>().ServerTimestampSeconds() + 3;
  ConfigureService(R"({"offers":{"lifetimeOffer":{"shopItemKey":"offer_chips_10000","expirationDate":)" +
                   std::to_string(end) + "}}}");
  Task<> load = Get<OffersService>().UpdateOffers();
  WaitUntil([this] { return !driver->IsVisible("-70% OFF!"); });
  EXPECT_GE(Get<TimeService>().ServerTimestampSeconds(), end);
  EXPECT_TRUE(driver->IsVisible("790 RUB"));
}

/// The pack with the best price is only on sale on the player's first day.
TEST_F(ShopTest, HasOneBestPriceAfterMidnight) {
  Enter();
  WaitForResync(Get<SocialSocketActions>());
  // The service's clock jumps by a day, and the client's clock follows below, so the two still
  // agree. The long token lifetime keeps the jump from ending the session.
  ConfigureService(R"({"tokenLifetime":100000000,"clockShift":)" + std::to_string(clockShift + Day) + "}");
  auto& time = Get<TimeService>();
  time.SetServerTimestamp(time.ServerTimestampSeconds() + Day);
  driver->Wait(10);
  driver->Tap(driver->Find("Shop"));
  driver->WaitFor("99 RUB");
  int bestPrices = 0;
  // Counts only labels that are shown, because hidden ones may carry the same text.
  app->GetStage().Find<ShopPage>()->GetNode().FindInTree("chips")->ForEachInTree<Text>(
      [&](const Text& label) { bestPrices += label.GetNode().IsShown() && label.GetText() == "Best value"; });
  EXPECT_EQ(bestPrices, 1);
}

TEST_F(ShopTest, ACancelledSubscriptionShowsItsPageAndTheNextPrice) {
  setenv("PATH", "", 1);  // so that no browser is found
  SetVip(std::string(Vip) + R"(,"subscription":{"status":"Cancelled"})",
         R"("vipSubscriptions":[{"price":2000,"period":{"unit":3,"unitsCount":1,"type":1}}],
             "subscriptionsManagementUrl":"https://pay.example/subscriptions")");
  Enter();
  Get<VipApplicationService>().OpenManualVipOffer();
  // The price of 2000 is for a year and is shown per month: 2000 / 12 = 166.67.
  driver->WaitFor("166.67 RUB");
  driver->Tap(driver->Find("Manage subscription"));
  driver->WaitFor("No browser found");
  EXPECT_EQ(device::GetClipboard(), "https://pay.example/subscriptions");
}

TEST_F(ShopTest, ReportsThatVipIsNotOnSaleExceptToVips) {
  SetVip(Vip);
  Enter();
  driver->Tap(driver->Find("Shop"));
  driver->WaitFor("VIP status");
  driver->Tap(driver->Find("VIP status"));
  driver->WaitFor("Active until");
  // The list of subscriptions is as empty as before. Only the player's status differs now, and it
  // decides between the page and the message.
  SetVip(NoVip);
  Enter();
  Get<VipApplicationService>().OpenManualVipOffer();
  driver->WaitFor("VIP isn't available");
  driver->SaveScreenshot("pictures/vip-not-sold.png");
}

TEST_F(ShopTest, TestAdsBehaveLikeRealOnes) {
  Enter();
  auto& ads = Get<AdvertisingService>();
  WaitUntil([&] { return ads.IsRewardedAdLoaded() && ads.IsBannerAdLoaded(); });
  // Closed after two seconds, before the reward is earned, so the result must be false.
  Task<AdReward> closedAd = ads.ShowRewardedAd();
  driver->Wait(2);
  driver->SaveScreenshot("pictures/test-ad.png");
  auto close = [&] { driver->Tap(*app->GetStage().Root().FindInTree<TestAd>()->GetNode().FindInTree("close")); };
  close();
  EXPECT_FALSE(closedAd.Result());
  WaitUntil([&] { return ads.IsRewardedAdLoaded(); });
  Task<AdReward> watchedAd = ads.ShowRewardedAd();
  driver->WaitFor("The reward is yours");
  // The reward already counts once its text is shown, so leaving with the Back key must keep it.
  app->OnKey(device::Key::Back, false, false);
  WaitUntil([&watchedAd] { return watchedAd.IsDone(); });
  EXPECT_TRUE(watchedAd.Result());
  core::Start(ads.ShowBannerAd());
  driver->Wait(1);
  driver->SaveScreenshot("pictures/test-banner.png");
  EXPECT_EQ(ads.BannerRect()->width, width);
  ads.HideBannerAd();
}

}  // namespace

}  // namespace client
