/*
 * Drives an optional ad network and turns its events into results that coroutines can await.
 * StartInitialize has to run first, because it subscribes to those events. Each full-screen ad has
 * a shared FullscreenAd, whose completion is set by an event handler or by the display timeout,
 * and this resumes the waiting show method. Banners have no such object: _needsBanner records the
 * request, _isBannerShown the outcome, and BannerStateChanged announces changes.
 */
#include "advertising_service.h"

#include <cmath>

#include "runtime/iui_controller.h"
#include "services/analytics/anal_service.h"
#include "util/operation_result.h"

namespace client {

void AdvertisingService::StartInitialize() {
  if (!_network) {
    LogInfo("Ads are not available on this device");
    return;
  }
  // A second subscription would run each handler twice, so repeated calls only load or initialize
  // again.
  if (!_isSubscribed) {
    _isSubscribed = true;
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
      LogError("Failed to initialize ads");
    }
  });
  _network->Loaded.Add(this, &AdvertisingService::OnLoaded);
  _network->LoadFailed.Add(this, &AdvertisingService::OnLoadFailed);
  _network->Displayed.Add(this, [this](AdFormat format, const AdInfo&) { OnDisplayed(format); });
  _network->DisplayFailed.Add(this, &AdvertisingService::OnDisplayFailed);
  _network->Hidden.Add(this, &AdvertisingService::OnHidden);
  _network->RewardReceived.Add(this, [this] {
    LogInfo("Rewarded ad received reward");
    // There is no ad object if the reward arrives after OnHidden has released it.
    if (_rewardedAd) {
      _rewardedAd->isRewarded = true;
    }
  });
  _network->RevenuePaid.Add(this, [this](const AdInfo& ad) {
    _analytics->LogAdImpression(_network->Name(), ad.network, ad.unitId, ad.format, ad.revenue, "USD");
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
    // Ends the run of failures, and also tells a RetryRewardedLoad that is still in its delay not
    // to load again.
    _failedLoadCount = 0;
  } else if (format == AdFormat::Banner && _needsBanner && !_isBannerShown) {
    // ShowBannerAd returns early if no banner is ready but leaves _needsBanner set, so the request
    // is completed here.
    Start(ShowBannerAd());
  }
}

void AdvertisingService::OnLoadFailed(AdFormat format, const AdError& error) {
  if (format != AdFormat::Rewarded) {
    return;  // other ads are loaded again when they are needed
  }
  _rewardedLoadError = error.Text();
  LogInfo("Rewarded ad failed to load: {0}", _rewardedLoadError);
  if (error.code != IAdNetwork::InvalidUnit) {
    Start(RetryRewardedLoad());
  }
}

/// Retries immediately after the first failure, and then with exponential backoff, because the device may be offline
/// for hours.
Task<> AdvertisingService::RetryRewardedLoad() {
  constexpr double MinRetrySeconds = 2;
  constexpr double MaxRetrySeconds = 120;
  ++_failedLoadCount;
  int countBeforeDelay = _failedLoadCount;
  if (_failedLoadCount > 1) {
    int previousDelayCount = _failedLoadCount - 2;
    // The second failure in a row waits 2 seconds, the third 4 and the seventh 64. The eighth
    // would wait 128, which is cut to 120.
    double retrySeconds = MinRetrySeconds * std::pow(2, previousDelayCount);
    co_await Delay(std::min(retrySeconds, MaxRetrySeconds));
  }
  // During the delay, a successful load resets the count and another failure raises it. Either way
  // this retry is outdated, and loading here would duplicate work.
  bool hasOtherLoadFinished = _failedLoadCount != countBeforeDelay;
  if (!hasOtherLoadFinished) {
    _network->Load(AdFormat::Rewarded);
  }
}

void AdvertisingService::OnDisplayed(AdFormat format) {
  if (format == AdFormat::Rewarded && _rewardedAd) {
    _rewardedAd->isDisplayed = true;
  } else if (format == AdFormat::Interstitial && _interstitialAd) {
    _interstitialAd->isDisplayed = true;
    _interstitialAd->completion.Set(true);  // the player doesn't have to watch it to the end
  }
}

void AdvertisingService::OnDisplayFailed(AdFormat format, const AdInfo& info, const AdError& error) {
  if (format == AdFormat::Rewarded) {
    LogWarning("Rewarded ad failed to display: {0}", error.message);
    _network->Load(format);
    _analytics->LogAdRewardedLoadFailed(info.network, error.Text());
  }
  if (const auto& ad = format == AdFormat::Rewarded ? _rewardedAd : _interstitialAd) {  // never a banner
    ad->completion.Set(false);
  }
}

void AdvertisingService::OnHidden(AdFormat format) {
  if (format == AdFormat::Rewarded && _rewardedAd) {
    LogInfo("Rewarded ad hidden");
    std::shared_ptr<FullscreenAd> ad = std::exchange(_rewardedAd, nullptr);  // a reward that arrives later is ignored
    // If the completion is already set, ShowRewardedAd was told that the ad failed, so a reward
    // earned since then has to be kept for its next call.
    bool hasTimedOut = ad->completion.IsSet();
    if (!hasTimedOut) {
      ad->completion.Set(ad->isRewarded);
    } else if (ad->isRewarded) {
      *_hasUnclaimedReward = true;  // for the next call of ShowRewardedAd
    }
  }
  if (format != AdFormat::Banner) {
    _network->Load(format);
  }
}

Task<AdReward> AdvertisingService::ShowRewardedAd() {
  // The flag is cleared before the reward is handed out, so one watched ad can't be granted twice.
  // An AdReward destroyed without Consume sets it again.
  if (*_hasUnclaimedReward) {
    *_hasUnclaimedReward = false;
    co_return GrantReward();
  }
  if (!IsRewardedAdLoaded()) {
    if (_network) {
      _network->Load(AdFormat::Rewarded);
    }
    _uiController->EnqueueResultPopup({.Key = "no_available_ad"});
    _analytics->LogAdRewardedLoadFailed(_rewardedLoadNetwork, _rewardedLoadError);
    co_return AdReward();
  }
  // Shared ownership keeps the ad alive for the waiting coroutine and the timeout after OnHidden
  // has released it or a newer ad has replaced it.
  _rewardedAd = std::make_shared<FullscreenAd>();
  bool isWatched = co_await ShowFullscreenAd(AdFormat::Rewarded, _rewardedAd);
  co_return isWatched ? GrantReward() : AdReward();
}

Task<bool> AdvertisingService::ShowInterstitialAd(CancellationToken token) {
  if (!IsInterstitialAdLoaded()) {
    if (_network) {
      _network->Load(AdFormat::Interstitial);
    }
    LogWarning("Interstitial was not loaded, try to load it again...");
    co_return false;
  }
  // The token is checked only before showing; after that the result depends on the ad alone.
  if (token.IsCancelled()) {
    co_return false;
  }
  _interstitialAd = std::make_shared<FullscreenAd>();
  co_return co_await ShowFullscreenAd(AdFormat::Interstitial, _interstitialAd);
}

/// Ads may interrupt the connection to the server, so lost connections are not reported to analytics until the ad is
/// complete.
Task<bool> AdvertisingService::ShowFullscreenAd(AdFormat format, std::shared_ptr<FullscreenAd> ad) {
  _analytics->DisableSocketDisconnectedEvent();
  // Started without being awaited, so the timeout runs alongside the ad. Without it, an ad that
  // raises no event would leave the caller waiting forever.
  Start(CancelIfNotDisplayed(ad));
  _network->Show(format);
  bool isDone = co_await ad->completion.Wait();
  _analytics->EnableSocketDisconnectedEvent();
  co_return isDone;
}

/// Gives up on an ad that doesn't appear in time. Once displayed, an ad may take as long as it needs.
Task<> AdvertisingService::CancelIfNotDisplayed(std::shared_ptr<FullscreenAd> ad) {
  constexpr double DisplayTimeoutSeconds = 10;
  co_await Delay(DisplayTimeoutSeconds);
  // Both checks matter: a displayed ad may run past the ten seconds, and one that has failed
  // already has its result.
  if (!ad->isDisplayed && !ad->completion.IsSet()) {
    ad->completion.Set(false);
    LogWarning("The ad was not displayed in time");
  }
}

Task<> AdvertisingService::ShowBannerAd() {
  constexpr int MaxWaitFrames = 9;
  _needsBanner = true;
  if (!IsBannerAdLoaded()) {
    LogWarning("Banner was not loaded, try to load it again...");
    if (_network) {
      _network->Load(AdFormat::Banner);
    }
    co_return;
  }
  _network->Show(AdFormat::Banner);
  Rect rect = _network->BannerRect();
  // The banner may not have a size right after Show, so this waits up to nine frames for a
  // positive width. After that, the last rect is used as it is.
  for (int frame = 0; frame < MaxWaitFrames && rect.width <= 0; ++frame) {
    co_await NextFrame();
    rect = _network->BannerRect();
  }
  // HideBannerAd can run during the waits above. Continuing would then report a hidden banner as
  // shown.
  if (!_needsBanner) {  // hidden in the meantime
    co_return;
  }
  _bannerRect = rect;
  _isBannerShown = true;
  LogInfo("Banner shown, rect: {0} × {1}", rect.width, rect.height);
  BannerStateChanged.Raise();
}

void AdvertisingService::HideBannerAd() {
  // Cleared so that a banner that is still loading or waiting for its size doesn't appear later.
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
  // An empty rect is not the same as no rect: BannerRect still returns a value, and _isBannerShown
  // stays as it was.
  _bannerRect = Rect();
  BannerStateChanged.Raise();
}

void AdvertisingService::ShowDebugger() {
  if (_network) {
    _network->ShowDebugger();
  }
}

}  // namespace client
