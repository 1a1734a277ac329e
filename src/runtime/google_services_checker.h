#pragma once

#include <optional>

#include "client.h"
#include "engine/core/scope.h"

namespace device {
class NativeObjects;
}  // namespace device

namespace client {

/// Knows whether the services of Google can be used on this device. It outlives a reset.
class GoogleServicesChecker : public Service {
 public:
  bool CanUseFirebaseOnThisDevice();

 private:
  Inject<device::NativeObjects> _nativeObjects;
  std::optional<bool> _isPlayServicesAvailable;
};

}  // namespace client
