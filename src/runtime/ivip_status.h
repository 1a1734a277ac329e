#pragma once

namespace client {

class IVipStatus {
 public:
  virtual ~IVipStatus() = default;

  virtual bool IsActive() const = 0;

  /// Opens the VIP offer at the player's request.
  virtual void OpenManualVipOffer() = 0;
};

}  // namespace client
