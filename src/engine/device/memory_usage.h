#pragma once

namespace device {

enum class MemoryUsage { Low, Medium, High, Critical };

/// How much of the memory of the device is in use, by whomever.
MemoryUsage ReadMemoryUsage();

/// How much is in use if so much is still free.
MemoryUsage MemoryUsageOf(long free, long all);

}  // namespace device
