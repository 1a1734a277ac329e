/*
 * Asks Google Play services whether it is available, and caches the answer.
 */
#include "google_services_checker.h"

#include "engine/device/native_bridge.h"

namespace client {

bool GoogleServicesChecker::CanUseFirebaseOnThisDevice() {
  constexpr int Success = 0;
  if (!_isPlayServicesAvailable.has_value()) {
    try {
      int result = _nativeBridge->CallSingleton("com.google.android.gms.common.GoogleApiAvailability",
                                                "isGooglePlayServicesAvailable");
      _isPlayServicesAvailable = result == Success;
    } catch (const std::exception&) {
      // A call that throws counts as unavailable. This is cached too, so the call isn't repeated.
      _isPlayServicesAvailable = false;
    }
  }
  return *_isPlayServicesAvailable;
}

}  // namespace client
