#include "application_memory_watcher.h"

#include "engine/json/json.h"

namespace client {

Task<> ApplicationMemoryWatcher::Watch() {
  while (true) {
    OnUsage(device::ReadMemoryUsage());
    co_await Delay(PollIntervalSeconds);
  }
}

void ApplicationMemoryWatcher::OnUsage(device::MemoryUsage usage) {
  if (std::exchange(_usage, usage) == usage) {
    return;
  }
  LogInfo("Memory usage changed: {0}", json::EnumerationOf<device::MemoryUsage>().NameOf(static_cast<int>(usage)));
  if (usage == device::MemoryUsage::Critical) {
    OnLowMemory();
  }
}

void ApplicationMemoryWatcher::OnLowMemory() {
  LogWarning("Low memory warning received from the system, unload unused assets");
  LowMemory.Raise();
}

}  // namespace client
