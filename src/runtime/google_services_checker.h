#pragma once

#include <optional>

#include "client.h"
#include "engine/core/scope.h"

namespace device {
class NativeBridge;
}  // namespace device

namespace client {

/// Checks whether Google services are available on this device. Keeps the result when the client is reset.
class GoogleServicesChecker : public Service {
 public:
  bool CanUseFirebaseOnThisDevice();

 private:
  Inject<device::NativeBridge> _nativeBridge;
  std::optional<bool> _isPlayServicesAvailable;
};

}  // namespace client
