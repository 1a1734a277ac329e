#pragma once

#include "client.h"
#include "engine/core/event.h"
#include "engine/draw/canvas.h"

namespace client {

enum class AdFormat { Rewarded, Interstitial, Banner };

/// An advertisement that has been loaded.
struct AdInfo {
  std::string network;  // network that supplies the ad
  std::string unitId;
  std::string format;
  double revenue = 0;  // in dollars
};

struct AdError {
  int code = 0;
  std::string message;
  std::string networkMessage;  // from the network that should have supplied the ad; may be empty

  const std::string& Text() const { return networkMessage.empty() ? message : networkMessage; }
};

/// Loads and shows ads, one of each format at a time. Not registered on devices without ads.
class IAdNetwork {
 public:
  static constexpr int InvalidUnit = -5603;  // the error code of ad units that will never load

  virtual ~IAdNetwork() = default;

  Event<bool> Initialized;
  Event<AdFormat, AdInfo> Loaded;
  Event<AdFormat, AdError> LoadFailed;
  Event<AdFormat, AdInfo> Displayed;
  Event<AdFormat, AdInfo, AdError> DisplayFailed;  // not raised for banners
  Event<AdFormat> Hidden;
  Event<> RewardReceived;
  Event<AdInfo> RevenuePaid;
  Event<bool> BannerExpanded;  // false if it has collapsed

  virtual std::string Name() const = 0;
  virtual bool IsInitialized() const = 0;

  /// Call this only after the player has consented to ads.
  virtual void Initialize() = 0;
  virtual void Load(AdFormat format) = 0;
  virtual bool IsReady(AdFormat format) const = 0;
  virtual void Show(AdFormat format) = 0;

  // The banner is centred at the bottom of the screen.
  virtual void HideBanner() = 0;
  virtual draw::Rect BannerRect() const = 0;  // in pixels; the width is 0 until it is known

  virtual void ShowDebugger() = 0;
};

}  // namespace client
