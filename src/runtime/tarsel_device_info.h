#pragma once

#include "fingerprint.h"

namespace client {

/// What servers want to know of this device.
class TarselDeviceInfo : public Service {
 public:
  explicit TarselDeviceInfo(std::string regionCode) : _regionCode(std::move(regionCode)) {}

  /// Of the country that the user has chosen, as two letters. Empty if there is none.
  const std::string& RegionCode() const { return _regionCode; }

  // Empty until the device has told them.
  const std::string& GetDeviceId() const { return _fingerprint->GetDeviceId(); }
  const std::string& GetFingerprint() const { return _fingerprint->GetFingerprint(); }

 private:
  std::string _regionCode;
  InjectLater<Fingerprint> _fingerprint;
};

}  // namespace client
