#pragma once

namespace device {

/// Keeps the heap from returning freed memory to the system. The software renderer allocates megabytes for each frame,
/// and letting the kernel clear them every time takes longer than the rest of the frame.
void KeepFreedMemory();

}  // namespace device
