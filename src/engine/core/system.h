#pragma once

#include <chrono>
#include <cstdint>

namespace core {

/// The clocks and the random numbers of this machine. A test can replace them, so that each of its runs is the same.
class System {
 public:
  System() = default;
  System(const System&) = delete;
  System& operator=(const System&) = delete;
  virtual ~System() = default;

  static System& Get() { return *_current; }

  /// Returns the time since boot, including sleep. Use it to measure durations, because the user cannot change it.
  virtual std::chrono::nanoseconds Uptime() const;

  virtual std::chrono::nanoseconds UnixTime() const;

  /// Blocks this thread, so that other threads and programs can do their work.
  virtual void Sleep(std::chrono::duration<double> time) const;

  /// Returns a cryptographically random number.
  virtual std::uint64_t RandomNumber();

 protected:
  static System* _current;
};

}  // namespace core
