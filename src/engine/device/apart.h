#pragma once

#include <sys/types.h>

#include <functional>

namespace device {

/// Runs something in a process of its own, so that the client neither waits for it nor falls with it. What it uses are
/// copies, but for shared memory. Where a device has no further processes, a thread has to do.
class Apart {
 public:
  explicit Apart(const std::function<void()>& work);
  Apart(const Apart&) = delete;
  Apart& operator=(const Apart&) = delete;
  ~Apart();  // ends it, whatever it does

  bool IsOver();  // also when it has crashed

 private:
  pid_t _process;
};

}  // namespace device
