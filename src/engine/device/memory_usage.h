#pragma once

namespace device {

enum class MemoryUsage { Low, Medium, High, Critical };

/// Measures the memory of the whole device, not just of this process.
MemoryUsage ReadMemoryUsage();

/// `free` and `total` must have the same unit.
MemoryUsage MemoryUsageOf(long free, long total);

}  // namespace device
