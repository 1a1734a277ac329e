/*
 * Implements System with the clocks, the sleep function and the random device of the operating
 * system.
 */
#include "system.h"

#include <ctime>
#include <random>
#include <thread>

namespace core {

namespace {

std::chrono::nanoseconds ReadClock(clockid_t clock) {
  timespec time{};
  clock_gettime(clock, &time);
  return std::chrono::seconds(time.tv_sec) + std::chrono::nanoseconds(time.tv_nsec);
}

System realSystem;

}  // namespace

// Constant initialization sets the pointer before any constructor of a global object runs, so such
// constructors don't find it null.
constinit System* System::_current = &realSystem;

std::chrono::nanoseconds System::Uptime() const { return ReadClock(CLOCK_BOOTTIME); }

std::chrono::nanoseconds System::UnixTime() const { return ReadClock(CLOCK_REALTIME); }

void System::Sleep(std::chrono::duration<double> time) const { std::this_thread::sleep_for(time); }

std::uint64_t System::RandomNumber() {
  std::random_device device;
  // The device returns 32 bits per call, so two calls fill the number.
  return static_cast<std::uint64_t>(device()) << 32 | device();
}

}  // namespace core
