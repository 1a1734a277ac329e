#include "fingerprint.h"

#include "engine/device/native_objects.h"

namespace client {

const std::string& Fingerprint::Get(Value value) {
  if ((this->*value).empty() && _silentLoadTriesCount < MaxSilentLoadTriesCount) {
    Start(TrySilentLoad());
  }
  return this->*value;
}

Task<> Fingerprint::TrySilentLoad() {
  co_await Load();
  ++_silentLoadTriesCount;
}

/// A device that can't be asked at all is not asked again.
Task<> Fingerprint::Load() {
  if (std::exchange(_isLoading, true)) {
    co_return;
  }
  co_await WhenAll(LoadIfMissing(&Fingerprint::_deviceId, "DeviceId"),
                   LoadIfMissing(&Fingerprint::_hardwareFingerprint, "Fingerprint"));
  _isLoading = false;
}

Task<> Fingerprint::LoadIfMissing(Value value, std::string name) {
  constexpr double Patience = 30;
  if (!(this->*value).empty()) {
    co_return;
  }
  auto answer = co_await _nativeObjects->Ask({.className = device::FingerprinterClass,
                                              .method = "Get" + name,
                                              .receiver = "FingerprintCallbackHandler",
                                              .success = "On" + name + "Success"},
                                             Patience);
  if (answer && !answer->text.empty()) {
    this->*value = answer->text;
  } else {
    LogError("Get " + name + " exception: " + (answer ? name + " is null" : "no answer"));
  }
}

}  // namespace client
