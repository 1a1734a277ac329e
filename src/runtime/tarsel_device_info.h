#pragma once

#include "fingerprint.h"

namespace client {

/// Information about this device that the client sends to the server.
class TarselDeviceInfo : public Service {
 public:
  explicit TarselDeviceInfo(std::string regionCode) : _regionCode(std::move(regionCode)) {}

  /// Returns the device's two-letter region code, or an empty string if none is set.
  const std::string& RegionCode() const { return _regionCode; }

  // Both ids are empty until the platform's native code has provided them.
  const std::string& GetDeviceId() const { return _fingerprint->GetDeviceId(); }
  const std::string& GetFingerprint() const { return _fingerprint->GetFingerprint(); }

 private:
  std::string _regionCode;
  InjectLazy<Fingerprint> _fingerprint;
};

}  // namespace client
