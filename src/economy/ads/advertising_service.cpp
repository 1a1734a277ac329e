#include "advertising_service.h"

#include <cmath>

#include "runtime/iui_controller.h"
#include "services/analytics/anal_service.h"
#include "util/operation_result.h"

namespace client {

void AdvertisingService::StartInitialize() {
  if (!_network) {
    LogInfo("There are no ads on this device");
    return;
  }
  if (!std::exchange(_isStarted, true)) {
    Subscribe();
  }
  if (_network->IsInitialized()) {
    LoadAll();
  } else {
    _network->Initialize();
  }
}

void AdvertisingService::Subscribe() {
  _network->Initialized.Add(this, [this](bool isDone) {
    if (isDone) {
      LogInfo("Ads initialized");
      LoadAll();
    } else {
      LogError("Ads are not initialized");
    }
  });
  _network->Loaded.Add(this, &AdvertisingService::OnLoaded);
  _network->LoadFailed.Add(this, &AdvertisingService::OnLoadFailed);
  _network->Displayed.Add(this, [this](AdFormat format, const AdInfo&) {
    std::shared_ptr<Show>& show = format == AdFormat::Rewarded ? _rewarded : _interstitial;
    if (show) {
      show->isDisplayed = true;
      if (format == AdFormat::Interstitial) {
        show->end.Set(true);
      }
    }
  });
  _network->DisplayFailed.Add(this, &AdvertisingService::OnDisplayFailed);
  _network->Hidden.Add(this, &AdvertisingService::OnHidden);
  _network->RewardReceived.Add(this, [this] {
    LogInfo("Rewarded ad received reward");
    if (_rewarded) {
      _rewarded->isRewarded = true;
    }
  });
  _network->RevenuePaid.Add(this, [this](const AdInfo& ad) {
    _analService->LogAdImpression(_network->Name(), ad.network, ad.unitId, ad.format, ad.revenue, "USD");
  });
  _network->BannerExpanded.Add(this, [this](bool isExpanded) {
    LogInfo("Banner {0}", isExpanded ? "expanded" : "collapsed");
    _bannerRect = isExpanded ? std::optional(_network->BannerRect()) : std::nullopt;
    BannerStateChanged.Raise();
  });
}

void AdvertisingService::LoadAll() {
  for (AdFormat format : {AdFormat::Rewarded, AdFormat::Interstitial, AdFormat::Banner}) {
    _network->Load(format);
  }
}

void AdvertisingService::OnLoaded(AdFormat format, const AdInfo& ad) {
  if (format == AdFormat::Rewarded) {
    LogInfo("Rewarded ad loaded");
    _rewardedLoadNetwork = ad.network;
    _failedLoads = 0;
  } else if (format == AdFormat::Banner && _needsBanner && !_isBannerShown) {
    Start(ShowBannerAd());
  }
}

void AdvertisingService::OnLoadFailed(AdFormat format, const AdError& error) {
  if (format != AdFormat::Rewarded) {
    return;
  }
  _rewardedLoadError = error.Text();
  LogInfo("Rewarded ad failed to load: {0}", _rewardedLoadError);
  if (error.code != IAdNetwork::InvalidUnit) {
    Start(LoadRewardedAgain());
  }
}

/// At once the first time, and then later and later: the device may have no connection for hours.
Task<> AdvertisingService::LoadRewardedAgain() {
  constexpr double FirstPause = 2;
  constexpr double LongestPause = 120;
  int failures = ++_failedLoads;
  if (failures > 1) {
    co_await Delay(std::min(FirstPause * std::pow(2, failures - 2), LongestPause));
  }
  if (failures == _failedLoads) {
    _network->Load(AdFormat::Rewarded);
  }
}

void AdvertisingService::OnDisplayFailed(AdFormat format, const AdInfo& ad, const AdError& error) {
  if (format == AdFormat::Interstitial) {
    if (_interstitial) {
      _interstitial->end.Set(false);
    }
    return;
  }
  LogWarning("Rewarded ad failed to display: {0}", error.message);
  _network->Load(AdFormat::Rewarded);
  if (_rewarded) {
    _rewarded->end.Set(false);
  }
  _analService->LogAdRewardedLoadFailed(ad.network, error.Text());
}

void AdvertisingService::OnHidden(AdFormat format) {
  if (format == AdFormat::Rewarded && _rewarded) {
    LogInfo("Rewarded ad hidden");
    std::shared_ptr<Show> show = std::exchange(_rewarded, nullptr);  // a reward that comes later does not count
    if (!show->end.Set(show->isRewarded) && show->isRewarded) {
      *_isRewardKept = true;  // as nobody has waited for an ad that came so late
    }
  }
  if (format != AdFormat::Banner) {
    _network->Load(format);
  }
}

Task<AdReward> AdvertisingService::ShowRewardedAd() {
  if (std::exchange(*_isRewardKept, false)) {
    co_return AdReward(_isRewardKept);
  }
  if (!IsRewardedAdLoaded()) {
    if (_network) {
      _network->Load(AdFormat::Rewarded);
    }
    _uiController->EnqueueResultPopup({.Key = "no_available_ad"});
    _analService->LogAdRewardedLoadFailed(_rewardedLoadNetwork, _rewardedLoadError);
    co_return AdReward();
  }
  _rewarded = std::make_shared<Show>();
  bool isSeen = co_await Run(AdFormat::Rewarded, _rewarded);
  co_return isSeen ? AdReward(_isRewardKept) : AdReward();
}

Task<bool> AdvertisingService::ShowInterstitialAd(CancellationToken token) {
  if (!IsInterstitialAdLoaded()) {
    if (_network) {
      _network->Load(AdFormat::Interstitial);
    }
    LogWarning("Interstitial was not loaded, try to load it again...");
    co_return false;
  }
  if (token.IsCancelled()) {
    co_return false;
  }
  _interstitial = std::make_shared<Show>();
  co_return co_await Run(AdFormat::Interstitial, _interstitial);
}

/// While an ad covers the game, the connections may break.
Task<bool> AdvertisingService::Run(AdFormat format, std::shared_ptr<Show> show) {
  _analService->DisableSocketDisconnectedEvent();
  Start(GiveUpLater(show));
  _network->Show(format);
  bool isDone = co_await show->end.Wait();
  _analService->EnableSocketDisconnectedEvent();
  co_return isDone;
}

/// An ad that does not come is not to hold up the game. One that is there may take its time.
Task<> AdvertisingService::GiveUpLater(std::shared_ptr<Show> show) {
  constexpr double SecondsToAppear = 10;
  co_await Delay(SecondsToAppear);
  if (!show->isDisplayed && show->end.Set(false)) {
    LogWarning("An ad has not come");
  }
}

Task<> AdvertisingService::ShowBannerAd() {
  constexpr int MostFrames = 10;
  _needsBanner = true;
  if (!IsBannerAdLoaded()) {
    LogWarning("Banner was not loaded, try to load it again...");
    if (_network) {
      _network->Load(AdFormat::Banner);
    }
    co_return;
  }
  _network->Show(AdFormat::Banner);
  Rect place = _network->BannerRect();
  for (int i = 1; i < MostFrames && place.width <= 0; ++i) {
    co_await NextFrame();
    place = _network->BannerRect();
  }
  if (!_needsBanner) {  // it has been hidden meanwhile
    co_return;
  }
  _bannerRect = place;
  _isBannerShown = true;
  LogInfo("Banner shown, rect: {0} × {1}", place.width, place.height);
  BannerStateChanged.Raise();
}

void AdvertisingService::HideBannerAd() {
  _needsBanner = false;
  if (_network) {
    _network->HideBanner();
  }
  _bannerRect.reset();
  LogInfo("Banner hidden");
  _isBannerShown = false;
  BannerStateChanged.Raise();
}

void AdvertisingService::BreakBannerAd() {
  _bannerRect = Rect();
  BannerStateChanged.Raise();
}

void AdvertisingService::ShowDebugger() {
  if (_network) {
    _network->ShowDebugger();
  }
}

}  // namespace client
