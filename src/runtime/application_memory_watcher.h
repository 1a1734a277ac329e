#pragma once

#include "client.h"
#include "engine/core/scope.h"
#include "engine/device/memory_usage.h"

namespace client {

/// Says when the device runs short of memory. Who keeps things that can be loaded again then lets them go.
class ApplicationMemoryWatcher : public Service {
 public:
  Event<> LowMemory;

  void OnStart() override { Start(Watch()); }

  /// The system itself says so.
  void OnLowMemory();

 private:
  static constexpr double SecondsBetweenLooks = 10;

  Task<> Watch();
  void OnUsage(device::MemoryUsage usage);

  device::MemoryUsage _usage = device::MemoryUsage::Low;
};

}  // namespace client
