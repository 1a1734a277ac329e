#pragma once

#include "ad_reward.h"
#include "iad_network.h"
#include "ui/framework/safe_area.h"

namespace client {

class AnalService;
class IUIController;

/// Shows ads, and keeps one of each format preloaded. If the device has no ad network, no ads are shown.
class AdvertisingService : public Service, public IBanner {
 public:
  /// Sets up the ad network and loads the first ads. May be called more than once.
  void StartInitialize();

  /// Returns a reward if the player watches the ad to the end. The caller must then claim it from the server. If an
  /// earlier reward is still unclaimed, returns that one instead of showing an ad.
  Task<AdReward> ShowRewardedAd();
  bool HasUnclaimedReward() const { return *_hasUnclaimedReward; }

  /// Returns whether the ad was shown. An ad that is already visible can't be cancelled.
  Task<bool> ShowInterstitialAd(CancellationToken token = {});

  Task<> ShowBannerAd();
  void HideBannerAd();

  bool IsRewardedAdLoaded() const { return _network && _network->IsReady(AdFormat::Rewarded); }
  bool IsInterstitialAdLoaded() const { return _network && _network->IsReady(AdFormat::Interstitial); }
  bool IsBannerAdLoaded() const { return _network && _network->IsReady(AdFormat::Banner); }
  bool IsBannerShown() const override { return _isBannerShown; }
  std::optional<Rect> BannerRect() const override { return _bannerRect; }

  // For debugging.
  void BreakBannerAd();  // reports a banner without a size
  void ShowDebugger();

 private:
  /// A full-screen ad that is being shown.
  struct FullscreenAd {
    bool isDisplayed = false;
    bool isRewarded = false;
    CompletionSource<bool> completion{};  // whether a rewarded ad was watched, or an interstitial displayed
  };

  void Subscribe();
  void LoadAll();
  void OnLoaded(AdFormat format, const AdInfo& ad);
  void OnLoadFailed(AdFormat format, const AdError& error);
  void OnDisplayed(AdFormat format);
  void OnDisplayFailed(AdFormat format, const AdInfo& ad, const AdError& error);
  void OnHidden(AdFormat format);
  Task<> RetryRewardedLoad();
  AdReward GrantReward() const { return AdReward(_hasUnclaimedReward); }
  Task<bool> ShowFullscreenAd(AdFormat format, std::shared_ptr<FullscreenAd> ad);
  Task<> CancelIfNotDisplayed(std::shared_ptr<FullscreenAd> ad);

  InjectOptional<IAdNetwork> _network;
  Inject<AnalService> _analytics;
  Inject<IUIController> _uiController;
  bool _isSubscribed = false;
  std::string _rewardedLoadNetwork;
  std::string _rewardedLoadError;
  int _failedLoadCount = 0;                                                    // of rewarded ads, in a row
  const std::shared_ptr<bool> _hasUnclaimedReward = std::make_shared<bool>();  // also set by AdReward
  std::shared_ptr<FullscreenAd> _rewardedAd;
  std::shared_ptr<FullscreenAd> _interstitialAd;
  bool _needsBanner = false;  // a banner is visible, or will be when it has loaded
  bool _isBannerShown = false;
  std::optional<Rect> _bannerRect;
};

}  // namespace client
