#include <set>

#include "economy/ads/advertising_service.h"
#include "tests/ui/ui_test.h"

namespace client {

namespace {

/// Does nothing by itself.
struct Network : IAdNetwork {
  std::string Name() const override { return "Fake"; }
  bool IsInitialized() const override { return true; }
  void Initialize() override {}
  void Load(AdFormat format) override { loads += format == AdFormat::Rewarded; }
  bool IsReady(AdFormat format) const override { return ready.contains(format); }
  void Show(AdFormat) override { ++shown; }
  void HideBanner() override { --shown; }
  Rect BannerRect() const override { return banner; }
  void ShowDebugger() override {}

  void Bring(AdFormat format) {
    ready.insert(format);
    Loaded.Raise(format, {.network = "A"});
  }

  int loads = 0;
  int shown = 0;
  std::set<AdFormat> ready;
  Rect banner{0, 0, 320, 50};
};

class AdvertisingTest : public UiTest {
 protected:
  AdvertisingTest() {
    ads = &scope
               ->Child("ads",
                       [this](Scope& inner) {
                         inner.Existing(network).As<IAdNetwork>();
                         inner.Singleton<AdvertisingService>();
                       })
               .Get<AdvertisingService>();
    ads->StartInitialize();
    ads->StartInitialize();  // is told nothing twice
  }

  void Pass(double seconds) {
    for (; seconds > 0; --seconds) {
      loop.Step(1);
    }
  }

  Network network;
  AdvertisingService* ads = nullptr;
};

TEST_F(AdvertisingTest, RewardsWhoHasSeenAnAdToItsEnd) {
  EXPECT_FALSE(ads->IsRewardedAdLoaded());
  Task<AdReward> none = ads->ShowRewardedAd();
  EXPECT_TRUE(none.IsDone());
  EXPECT_FALSE(none.Result());

  network.Bring(AdFormat::Rewarded);
  auto display = [&] { network.Displayed.Raise(AdFormat::Rewarded, {}); };
  auto reward = [&] { network.RewardReceived.Raise(); };
  auto hide = [&] { network.Hidden.Raise(AdFormat::Rewarded); };
  auto fail = [&] { network.DisplayFailed.Raise(AdFormat::Rewarded, {}, {}); };
  const std::pair<std::vector<std::function<void()>>, bool> cases[] = {
      {{display, reward, hide}, true}, {{display, hide, reward}, false},      {{display, hide}, false}, {{fail}, false},
      {{reward, fail}, false},         {{display, reward, hide, fail}, true},
  };
  for (const auto& [events, isRewarded] : cases) {
    SCOPED_TRACE(&events - &cases[0].first);
    Task<AdReward> ad = ads->ShowRewardedAd();
    Pass(1);
    EXPECT_FALSE(ad.IsDone());
    for (const auto& happen : events) {
      happen();
    }
    Pass(1);
    ASSERT_TRUE(ad.IsDone());
    AdReward earned = ad.Result();
    EXPECT_EQ(bool(earned), isRewarded);
    earned.Spend();
  }

  Task<AdReward> slow = ads->ShowRewardedAd();
  display();
  reward();
  Pass(600);
  EXPECT_FALSE(slow.IsDone());
  hide();
  Pass(1);
  ASSERT_TRUE(slow.IsDone());
  slow.Result().Spend();

  Task<AdReward> lost = ads->ShowRewardedAd();
  Pass(12);
  ASSERT_TRUE(lost.IsDone());
  EXPECT_FALSE(lost.Result());
  display();  // after all
  reward();
  hide();
  hide();
  int shown = network.shown;
  for (int i = 0; i < 2; ++i) {
    EXPECT_TRUE(ads->ShowRewardedAd().Result());  // which is not paid, and so counts again
  }
  ads->ShowRewardedAd().Result().Spend();
  EXPECT_EQ(network.shown, shown);
  Start(ads->ShowRewardedAd());  // and whoever wants it goes before it ends
  EXPECT_EQ(network.shown, shown + 1);
  display();
  reward();
  hide();
  Pass(1);
  EXPECT_TRUE(ads->IsRewardKept());
}

TEST_F(AdvertisingTest, DoesNotAskWithoutEndWhenNothingLoads) {
  network.loads = 0;
  for (int answered = -1, second = 0; second < 3600; ++second) {
    if (std::exchange(answered, network.loads) != network.loads) {
      network.LoadFailed.Raise(AdFormat::Rewarded, {.code = -1009});
    }
    Pass(1);
  }
  EXPECT_GT(network.loads, 25);
  EXPECT_LT(network.loads, 40);
  network.Bring(AdFormat::Rewarded);
  int loads = network.loads;
  network.LoadFailed.Raise(AdFormat::Rewarded, {.code = IAdNetwork::InvalidUnit});
  Pass(300);
  EXPECT_EQ(network.loads, loads);
}

TEST_F(AdvertisingTest, HidesABannerThatIsStillLoaded) {
  Start(ads->ShowBannerAd());
  network.Bring(AdFormat::Banner);
  Pass(1);
  EXPECT_TRUE(ads->IsBannerShown());
  EXPECT_EQ(ads->BannerRect()->width, 320);
  ads->HideBannerAd();
  EXPECT_FALSE(ads->IsBannerShown());

  network.ready.clear();
  Start(ads->ShowBannerAd());
  ads->HideBannerAd();
  network.Bring(AdFormat::Banner);
  Pass(1);
  EXPECT_FALSE(ads->IsBannerShown());

  network.banner = {};  // which is not known before the banner is there
  Start(ads->ShowBannerAd());
  Pass(2);
  ads->HideBannerAd();
  Pass(20);
  EXPECT_FALSE(ads->IsBannerShown());
  Start(ads->ShowBannerAd());
  Pass(20);
  EXPECT_TRUE(ads->IsBannerShown());
}

}  // namespace

}  // namespace client
