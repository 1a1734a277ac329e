#pragma once

#include <atomic>
#include <random>

#include "engine/core/system.h"

/// Programs linked with this file have a time of their own, which passes only when a test says so, and get the same
/// random numbers in each run. Set the environment variable CHANCE to another seed to change them.
class TestSystem final : public core::System {
 public:
  TestSystem();

  static TestSystem& Get();

  void AdvanceTo(std::chrono::nanoseconds uptime) { _uptime = uptime; }

  std::chrono::nanoseconds Uptime() const override { return _uptime; }
  std::chrono::nanoseconds UnixTime() const override { return std::chrono::days(20'000) + Uptime(); }  // on a Friday
  void Sleep(std::chrono::duration<double>) const override {}  // nobody else has work to do
  std::uint64_t RandomNumber() override { return std::mt19937_64(_seed + _randomNumberCount++)(); }

 private:
  std::atomic<std::chrono::nanoseconds> _uptime{std::chrono::hours(12)};  // read by all threads
  std::uint64_t _seed;
  std::atomic<std::uint64_t> _randomNumberCount = 0;
};
