#pragma once

#include "client.h"
#include "engine/core/event.h"
#include "engine/draw/canvas.h"

namespace client {

enum class AdFormat { Rewarded, Interstitial, Banner };

/// An advertisement that has been loaded.
struct AdInfo {
  std::string network;  // whose it is
  std::string unitId;
  std::string format;
  double revenue = 0;  // in dollars
};

struct AdError {
  int code = 0;
  std::string message;
  std::string networkMessage;  // of the network that was asked, if it has said something

  const std::string& Text() const { return networkMessage.empty() ? message : networkMessage; }
};

/// Brings advertisements: one of each format at a time. A device without ads has none.
class IAdNetwork {
 public:
  static constexpr int InvalidUnit = -5603;  // the error for what will never load

  virtual ~IAdNetwork() = default;

  Event<bool> Initialized;
  Event<AdFormat, AdInfo> Loaded;
  Event<AdFormat, AdError> LoadFailed;
  Event<AdFormat, AdInfo> Displayed;
  Event<AdFormat, AdInfo, AdError> DisplayFailed;
  Event<AdFormat> Hidden;
  Event<> RewardReceived;
  Event<AdInfo> RevenuePaid;
  Event<bool> BannerExpanded;  // or collapsed

  virtual std::string Name() const = 0;
  virtual bool IsInitialized() const = 0;

  /// The player has agreed to ads.
  virtual void Initialize() = 0;
  virtual void Load(AdFormat format) = 0;
  virtual bool IsReady(AdFormat format) const = 0;
  virtual void Show(AdFormat format) = 0;

  // The banner lies at the bottom, in the middle.
  virtual void HideBanner() = 0;
  virtual draw::Rect BannerRect() const = 0;  // in pixels; without a width it is not known yet

  virtual void ShowDebugger() = 0;
};

}  // namespace client
