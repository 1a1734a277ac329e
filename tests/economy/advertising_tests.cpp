/*
 * Checks when the advertising service grants rewards, retries loading and shows banners. A fake
 * network records what the service asks for, and the tests raise the network's events by hand in
 * any order they need. Time passes only when a test advances the loop, so minutes of waiting cost
 * little. A ready format stays ready after it was shown, and an unclaimed reward carries over to
 * the next request.
 */
#include <set>

#include "economy/ads/advertising_service.h"
#include "tests/ui/view_test.h"

namespace client {

namespace {

struct FakeAdNetwork : IAdNetwork {
  std::string Name() const override { return "Fake"; }
  bool IsInitialized() const override { return true; }
  void Initialize() override {}
  // Counts rewarded ads only, so loading other formats does not disturb the retry test.
  void Load(AdFormat format) override { loadCount += format == AdFormat::Rewarded; }
  bool IsReady(AdFormat format) const override { return ready.contains(format); }
  void Show(AdFormat) override { ++shownCount; }
  // Lowers the same counter that `Show` raises, so it is a balance and not the number of ads
  // shown.
  void HideBanner() override { --shownCount; }
  Rect BannerRect() const override { return banner; }
  void ShowDebugger() override {}

  void FinishLoading(AdFormat format) {
    // Must come before the event, as a handler may ask `IsReady` right away.
    ready.insert(format);
    Loaded.Raise(format, {.network = "A"});
  }

  int loadCount = 0;
  int shownCount = 0;
  std::set<AdFormat> ready;
  Rect banner{0, 0, 320, 50};
};

class AdvertisingTest : public ViewTest {
 protected:
  AdvertisingTest() {
    ads = &scope
               ->CreateChild("ads",
                             [this](Scope& inner) {
                               inner.Existing(network).As<IAdNetwork>();
                               inner.Singleton<AdvertisingService>();
                             })
               .Get<AdvertisingService>();
    ads->StartInitialize();
    ads->StartInitialize();  // must not subscribe to events twice
  }

  // Moves in steps of one second, so a fraction counts as a full step.
  void AdvanceSeconds(double seconds) {
    for (; seconds > 0; --seconds) {
      loop.Step(1);
    }
  }

  FakeAdNetwork network;
  AdvertisingService* ads = nullptr;
};

TEST_F(AdvertisingTest, RewardsOnlyCompletedAds) {
  EXPECT_FALSE(ads->IsRewardedAdLoaded());
  Task<AdReward> none = ads->ShowRewardedAd();
  EXPECT_TRUE(none.IsDone());
  EXPECT_FALSE(none.Result());

  network.FinishLoading(AdFormat::Rewarded);
  auto display = [&] { network.Displayed.Raise(AdFormat::Rewarded, {}); };
  auto reward = [&] { network.RewardReceived.Raise(); };
  auto hide = [&] { network.Hidden.Raise(AdFormat::Rewarded); };
  auto fail = [&] { network.DisplayFailed.Raise(AdFormat::Rewarded, {}, {}); };
  // A reward counts if it arrives after the display and before the ad is hidden. One that comes
  // after hiding is too late for this request, and a failure reported after hiding no longer takes
  // it back.
  const std::pair<std::vector<std::function<void()>>, bool> cases[] = {
      {{display, reward, hide}, true}, {{display, hide, reward}, false},      {{display, hide}, false}, {{fail}, false},
      {{reward, fail}, false},         {{display, reward, hide, fail}, true},
  };
  for (const auto& [events, isRewarded] : cases) {
    SCOPED_TRACE(&events - &cases[0].first);
    Task<AdReward> ad = ads->ShowRewardedAd();
    AdvanceSeconds(1);
    EXPECT_FALSE(ad.IsDone());
    for (const auto& raiseEvent : events) {
      raiseEvent();
    }
    AdvanceSeconds(1);
    ASSERT_TRUE(ad.IsDone());
    AdReward earned = ad.Result();
    EXPECT_EQ(bool(earned), isRewarded);
    // A reward left unconsumed would answer the next request without an ad and spoil the next
    // case. The call must also accept an empty reward.
    earned.Consume();
  }

  Task<AdReward> slow = ads->ShowRewardedAd();
  display();
  reward();
  // Once the ad is displayed there is no time limit; the player may watch for ten minutes.
  AdvanceSeconds(600);
  EXPECT_FALSE(slow.IsDone());
  hide();
  AdvanceSeconds(1);
  ASSERT_TRUE(slow.IsDone());
  slow.Result().Consume();

  // No event follows, so the service gives up within 12 seconds and returns no reward.
  Task<AdReward> lost = ads->ShowRewardedAd();
  AdvanceSeconds(12);
  ASSERT_TRUE(lost.IsDone());
  EXPECT_FALSE(lost.Result());
  display();  // after the timeout
  reward();
  hide();
  // A repeated event must do no harm.
  hide();
  int shown = network.shownCount;
  // Both requests finish at once with the reward of the lost ad, as neither consumes it. The
  // unchanged `shownCount` below proves that no ad was shown for them.
  for (int i = 0; i < 2; ++i) {
    EXPECT_TRUE(ads->ShowRewardedAd().Result());  // the unclaimed reward counts again
  }
  ads->ShowRewardedAd().Result().Consume();
  EXPECT_EQ(network.shownCount, shown);
  Start(ads->ShowRewardedAd());  // nobody awaits the result
  EXPECT_EQ(network.shownCount, shown + 1);
  display();
  reward();
  hide();
  AdvanceSeconds(1);
  EXPECT_TRUE(ads->HasUnclaimedReward());
}

TEST_F(AdvertisingTest, GivesUpOnAnInterstitialAdEvenIfABannerIsDisplayed) {
  network.FinishLoading(AdFormat::Interstitial);
  Task<bool> ad = ads->ShowInterstitialAd();
  // The event belongs to another format, so it must not end the wait for the interstitial ad.
  network.Displayed.Raise(AdFormat::Banner, {});
  AdvanceSeconds(12);
  ASSERT_TRUE(ad.IsDone());
  EXPECT_FALSE(ad.Result());
}

TEST_F(AdvertisingTest, BacksOffWhenNoAdLoads) {
  network.loadCount = 0;
  // Reports a failure whenever a load was requested since the last second. The start value -1
  // differs from the count 0, so the first pass also fails the load that was requested before the
  // counter was reset.
  for (int lastLoadCount = -1, second = 0; second < 3600; ++second) {
    if (std::exchange(lastLoadCount, network.loadCount) != network.loadCount) {
      network.LoadFailed.Raise(AdFormat::Rewarded, {.code = -1009});
    }
    AdvanceSeconds(1);
  }
  // An hour with a fixed pause of, say, 10 seconds would give 360 loads; fewer than 40 means that
  // the pauses grow, and more than 25 that they stay bounded.
  EXPECT_GT(network.loadCount, 25);
  EXPECT_LT(network.loadCount, 40);
  network.FinishLoading(AdFormat::Rewarded);
  int loads = network.loadCount;
  // An invalid unit cannot recover by itself, so no retry may follow.
  network.LoadFailed.Raise(AdFormat::Rewarded, {.code = IAdNetwork::InvalidUnit});
  AdvanceSeconds(300);
  EXPECT_EQ(network.loadCount, loads);
}

TEST_F(AdvertisingTest, HidesABannerThatIsStillLoading) {
  Start(ads->ShowBannerAd());
  network.FinishLoading(AdFormat::Banner);
  AdvanceSeconds(1);
  EXPECT_TRUE(ads->IsBannerShown());
  EXPECT_EQ(ads->BannerRect()->width, 320);
  ads->HideBannerAd();
  EXPECT_FALSE(ads->IsBannerShown());

  // Makes the banner unavailable again, so the next request has to wait for loading.
  network.ready.clear();
  Start(ads->ShowBannerAd());
  ads->HideBannerAd();
  // The load finishes after the banner was hidden and must not bring it back.
  network.FinishLoading(AdFormat::Banner);
  AdvanceSeconds(1);
  EXPECT_FALSE(ads->IsBannerShown());

  network.banner = {};  // unknown until the banner has loaded
  Start(ads->ShowBannerAd());
  AdvanceSeconds(2);
  ads->HideBannerAd();
  AdvanceSeconds(20);
  EXPECT_FALSE(ads->IsBannerShown());
  Start(ads->ShowBannerAd());
  // The bounds are still empty, yet the banner counts as shown after a while; waiting for them
  // must not last forever.
  AdvanceSeconds(20);
  EXPECT_TRUE(ads->IsBannerShown());
}

}  // namespace

}  // namespace client
