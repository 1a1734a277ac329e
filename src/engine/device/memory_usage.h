#pragma once

namespace device {

enum class MemoryUsage { Low, Medium, High, Critical };

/// How much of the memory of the device is in use, by whomever.
MemoryUsage ReadMemoryUsage();

/// The same for so much that is still free.
MemoryUsage MemoryUsageOf(long free, long all);

}  // namespace device
