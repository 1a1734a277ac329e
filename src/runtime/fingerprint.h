#pragma once

#include <string>

#include "client.h"
#include "engine/core/scope.h"

namespace device {
class NativeBridge;
}  // namespace device

namespace client {

/// Provides the ids that identify this device to the server. Keeps them when the client is reset.
class Fingerprint : public Service {
 public:
  // Both ids are empty until the platform's native code has provided them. Reading an empty id requests it again, up to
  // MaxSilentLoadTriesCount times.
  const std::string& GetDeviceId() { return Get(&Fingerprint::_deviceId); }
  const std::string& GetFingerprint() { return Get(&Fingerprint::_hardwareFingerprint); }

  /// Waits until the native code has provided the ids for the first time, or has failed to.
  Task<> WaitForFirstLoad() const { return _firstLoad.Wait(); }

 private:
  static constexpr int MaxSilentLoadTriesCount = 5;

  using IdMember = std::string Fingerprint::*;

  void OnStart() override { Start(LoadFirst()); }
  const std::string& Get(IdMember id);
  Task<> LoadFirst();
  Task<> TrySilentLoad();
  Task<> Load();
  Task<> LoadIfMissing(IdMember member, std::string name);

  Inject<device::NativeBridge> _nativeBridge;
  std::string _deviceId;
  std::string _hardwareFingerprint;
  int _silentLoadTriesCount = 0;
  bool _canLoad = true;
  CompletionSource<> _firstLoad{this};
};

}  // namespace client
