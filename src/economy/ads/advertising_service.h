#pragma once

#include "ad_reward.h"
#include "iad_network.h"
#include "ui/framework/safe_area.h"

namespace client {

class AnalService;
class IUIController;

/// Shows advertisements. One of each kind is kept ready. Where there are none, everybody is told that none is there.
class AdvertisingService : public Service, public IBanner {
 public:
  /// Begins to load them. May be called again.
  void StartInitialize();

  /// Gives what the player has earned if it was seen to its end, for which the server is to pay then. One is shown at a
  /// time, and none if an earlier one has not been paid.
  Task<AdReward> ShowRewardedAd();
  bool IsRewardKept() const { return *_isRewardKept; }

  /// Tells whether it was shown.
  Task<bool> ShowInterstitialAd(CancellationToken token = {});

  Task<> ShowBannerAd();
  void HideBannerAd();

  bool IsRewardedAdLoaded() const { return _network && _network->IsReady(AdFormat::Rewarded); }
  bool IsInterstitialAdLoaded() const { return _network && _network->IsReady(AdFormat::Interstitial); }
  bool IsBannerAdLoaded() const { return _network && _network->IsReady(AdFormat::Banner); }
  bool IsBannerShown() const override { return _isBannerShown; }
  std::optional<Rect> BannerRect() const override { return _bannerRect; }

  // For those who look for faults.
  void BreakBannerAd();
  void ShowDebugger();

 private:
  /// An advertisement that covers the game.
  struct Show {
    bool isDisplayed = false;
    bool isRewarded = false;
    CompletionSource<bool> end{};  // whether it went well
  };

  void Subscribe();
  void LoadAll();
  void OnLoaded(AdFormat format, const AdInfo& ad);
  void OnLoadFailed(AdFormat format, const AdError& error);
  void OnDisplayFailed(AdFormat format, const AdInfo& ad, const AdError& error);
  void OnHidden(AdFormat format);
  Task<> LoadRewardedAgain();
  Task<bool> Run(AdFormat format, std::shared_ptr<Show> show);
  Task<> GiveUpLater(std::shared_ptr<Show> show);

  InjectIfAny<IAdNetwork> _network;
  Inject<AnalService> _analService;
  Inject<IUIController> _uiController;
  bool _isStarted = false;
  std::string _rewardedLoadNetwork;
  std::string _rewardedLoadError;
  int _failedLoads = 0;                                                  // of rewarded ads, one after the other
  const std::shared_ptr<bool> _isRewardKept = std::make_shared<bool>();  // that of an ad which was not paid
  std::shared_ptr<Show> _rewarded;
  std::shared_ptr<Show> _interstitial;
  bool _needsBanner = false;  // shown or, if it is still loaded, soon
  bool _isBannerShown = false;
  std::optional<Rect> _bannerRect;
};

}  // namespace client
