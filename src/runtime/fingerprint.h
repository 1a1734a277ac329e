#pragma once

#include <string>

#include "client.h"
#include "engine/core/scope.h"

namespace device {
class NativeObjects;
}  // namespace device

namespace client {

/// By what the server knows this device again. It outlives a reset.
class Fingerprint : public Service {
 public:
  // Empty until the device has told them. Who finds one missing makes it ask the device again, a few times.
  const std::string& GetDeviceId() { return Get(&Fingerprint::_deviceId); }
  const std::string& GetFingerprint() { return Get(&Fingerprint::_hardwareFingerprint); }

 private:
  static constexpr int MaxSilentLoadTriesCount = 5;

  using Value = std::string Fingerprint::*;

  void OnStart() override { Start(Load()); }
  const std::string& Get(Value value);
  Task<> TrySilentLoad();
  Task<> Load();
  Task<> LoadIfMissing(Value value, std::string name);

  Inject<device::NativeObjects> _nativeObjects;
  std::string _deviceId;
  std::string _hardwareFingerprint;
  int _silentLoadTriesCount = 0;
  bool _isLoading = false;
};

}  // namespace client
