#pragma once

#include <string>

namespace client {

/// By what the server knows this device again. Both are empty until the device has told them. It outlives a reset.
class Fingerprint {
 public:
  const std::string& GetDeviceId() const { return _deviceId; }
  const std::string& GetFingerprint() const { return _hardwareFingerprint; }

  void Set(std::string deviceId, std::string hardwareFingerprint) {
    _deviceId = std::move(deviceId);
    _hardwareFingerprint = std::move(hardwareFingerprint);
  }

 private:
  std::string _deviceId;
  std::string _hardwareFingerprint;
};

}  // namespace client
