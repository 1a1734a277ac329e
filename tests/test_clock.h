#pragma once

/// Replaces the clock of the whole program, client and service, while this object exists. Time stands still while any
/// thread is busy. When the thread that created this object sleeps, time jumps to the next timeout that any thread
/// waits for. Tests therefore take no real time, and nothing times out because the machine is busy.
///
/// Programs linked with this file get the same random numbers in each run. Set the environment variable CHANCE to
/// another seed to change them.
class TestClock {
 public:
  TestClock();
  TestClock(const TestClock&) = delete;
  TestClock& operator=(const TestClock&) = delete;
  ~TestClock();

  /// Advances only the time of day and the time since boot, as if the device had been asleep.
  static void SimulateSuspend(int seconds);
};
