#pragma once

namespace device {

/// A driver without a graphics card takes megabytes for each frame and frees them. If the heap gave them back, the
/// kernel would have to clear them anew each time, which takes longer than all the rest of a frame.
void KeepFreedMemory();

}  // namespace device
