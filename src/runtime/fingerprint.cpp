/*
 * Requests the two device ids through the native bridge and caches them. The first load begins
 * with the service, and later ones begin when Get finds an id still empty. They all go through
 * Load, where _canLoad admits one at a time.
 */
#include "fingerprint.h"

#include "engine/device/native_bridge.h"

namespace client {

const std::string& Fingerprint::Get(IdMember id) {
  // The request isn't awaited, so this call may still return an empty string.
  if ((this->*id).empty() && _silentLoadTriesCount < MaxSilentLoadTriesCount) {
    Start(TrySilentLoad());
  }
  return this->*id;
}

Task<> Fingerprint::LoadFirst() {
  co_await WhenAny(Load());  // doesn't throw if the device doesn't support this
  _firstLoad.Set();
}

Task<> Fingerprint::TrySilentLoad() {
  co_await Load();
  ++_silentLoadTriesCount;
}

Task<> Fingerprint::Load() {
  if (!_canLoad) {
    co_return;
  }
  _canLoad = false;  // stays false if a request throws, because the device then doesn't support it
  co_await WhenAll(LoadIfMissing(&Fingerprint::_deviceId, "DeviceId"),
                   LoadIfMissing(&Fingerprint::_hardwareFingerprint, "Fingerprint"));
  _canLoad = true;
}

Task<> Fingerprint::LoadIfMissing(IdMember member, std::string name) {
  constexpr double TimeoutSeconds = 30;
  std::string& id = this->*member;
  if (!id.empty()) {
    co_return;
  }
  auto response = co_await _nativeBridge->SendRequest({.className = device::FingerprinterClass,
                                                       .method = "Get" + name,
                                                       .receiver = "FingerprintCallbackHandler",
                                                       .successMessage = "On" + name + "Success"},
                                                      TimeoutSeconds);
  // A missing or empty answer is only logged. Load then completes normally and sets _canLoad
  // again, so that a later read can retry.
  if (response && !response->text.empty()) {
    id = response->text;
  } else {
    LogError("Get " + name + " exception: " + (response ? name + " is null" : "no answer"));
  }
}

}  // namespace client
