#pragma once

namespace client {

/// Whether the player is a VIP, and where one becomes it.
class IVipStatus {
 public:
  virtual ~IVipStatus() = default;

  virtual bool IsActive() const = 0;

  /// The player has asked for it.
  virtual void OpenManualVipOffer() = 0;
};

}  // namespace client
