/*
 * Rates the available memory as a whole percentage of the total, both read from Linux's
 * /proc/meminfo.
 */
#include "memory_usage.h"

#include <fstream>
#include <limits>
#include <string>

namespace device {

MemoryUsage MemoryUsageOf(long free, long total) {
  constexpr long MediumThreshold = 20, HighThreshold = 10, CriticalThreshold = 4;  // percent free
  // The division rounds down: 39 of 1000 gives 3, which is Critical, and 40 gives 4, which is
  // High. Without a total, as when the file can't be read, the result is Low.
  long freePercent = total > 0 ? 100 * free / total : 100;
  if (freePercent < CriticalThreshold) {
    return MemoryUsage::Critical;
  }
  if (freePercent < HighThreshold) {
    return MemoryUsage::High;
  }
  return freePercent < MediumThreshold ? MemoryUsage::Medium : MemoryUsage::Low;
}

MemoryUsage ReadMemoryUsage() {
  std::ifstream file("/proc/meminfo");
  long total = 0, free = 0;
  for (std::string name; file >> name;) {
    if (name == "MemTotal:") {
      file >> total;
    } else if (name == "MemAvailable:") {
      file >> free;
      break;
    }
    file.ignore(std::numeric_limits<std::streamsize>::max(), '\n');
  }
  return MemoryUsageOf(free, total);
}

}  // namespace device
