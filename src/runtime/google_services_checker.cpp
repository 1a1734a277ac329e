#include "google_services_checker.h"

#include "engine/device/native_objects.h"

namespace client {

bool GoogleServicesChecker::CanUseFirebaseOnThisDevice() {
  constexpr int Success = 0;
  if (!_isPlayServicesAvailable) {
    try {
      _isPlayServicesAvailable = _nativeObjects->AskSingleton("com.google.android.gms.common.GoogleApiAvailability",
                                                              "isGooglePlayServicesAvailable") == Success;
    } catch (const std::exception&) {
      _isPlayServicesAvailable = false;
    }
  }
  return *_isPlayServicesAvailable;
}

}  // namespace client
