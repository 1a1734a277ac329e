#include "memory_usage.h"

#include <fstream>
#include <limits>
#include <string>

namespace device {

MemoryUsage MemoryUsageOf(long free, long all) {
  constexpr long Few = 20, Fewer = 10, Fewest = 4;  // percent
  long percent = all > 0 ? 100 * free / all : 100;
  return percent < Fewest  ? MemoryUsage::Critical
         : percent < Fewer ? MemoryUsage::High
         : percent < Few   ? MemoryUsage::Medium
                           : MemoryUsage::Low;
}

MemoryUsage ReadMemoryUsage() {
  std::ifstream file("/proc/meminfo");
  long all = 0, free = 0;
  for (std::string name; file >> name;) {
    if (name == "MemTotal:") {
      file >> all;
    } else if (name == "MemAvailable:") {
      file >> free;
      break;
    }
    file.ignore(std::numeric_limits<std::streamsize>::max(), '\n');
  }
  return MemoryUsageOf(free, all);
}

}  // namespace device
