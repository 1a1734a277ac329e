/*
 * Polls the memory usage and acts only when it changes, so a device that stays at Critical raises
 * LowMemory once, not every ten seconds.
 */
#include "application_memory_watcher.h"

#include "engine/json/enumerator.h"

namespace client {

Task<> ApplicationMemoryWatcher::Watch() {
  while (true) {
    OnUsage(device::ReadMemoryUsage());
    co_await Delay(PollIntervalSeconds);
  }
}

void ApplicationMemoryWatcher::OnUsage(device::MemoryUsage usage) {
  // _usage starts as Low, so a first reading of Low is not logged.
  if (usage == _usage) {
    return;
  }
  _usage = usage;
  LogInfo("Memory usage changed: {0}", json::NameOf(usage));
  if (usage == device::MemoryUsage::Critical) {
    OnLowMemory();
  }
}

void ApplicationMemoryWatcher::OnLowMemory() {
  LogWarning("Low memory warning received from the system, unload unused assets");
  LowMemory.Raise();
}

}  // namespace client
