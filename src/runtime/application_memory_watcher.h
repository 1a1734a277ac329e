#pragma once

#include "client.h"
#include "engine/core/scope.h"
#include "engine/device/memory_usage.h"

namespace client {

/// Reports when the device runs low on memory, so that caches can be cleared.
class ApplicationMemoryWatcher : public Service {
 public:
  Event<> LowMemory;

  void OnStart() override { Start(Watch()); }

  /// Called when the system itself reports low memory.
  void OnLowMemory();

 private:
  static constexpr double PollIntervalSeconds = 10;

  Task<> Watch();
  void OnUsage(device::MemoryUsage usage);

  device::MemoryUsage _usage = device::MemoryUsage::Low;
};

}  // namespace client
