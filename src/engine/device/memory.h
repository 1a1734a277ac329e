#pragma once

namespace device {

/// Makes the allocator keep freed memory instead of returning it to the system. The software renderer allocates
/// megabytes for each frame. If the kernel had to provide and clear them every time, this would take longer than the
/// rest of the frame.
void KeepFreedMemory();

}  // namespace device
