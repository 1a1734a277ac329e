#pragma once

/// While there is one of these, the whole program has a clock of its own: client, service and all their threads. It
/// goes on only while the thread that has made it sleeps, and then at once: to whatever somebody waits for, which is
/// done before it goes any further. While anybody works it stands still, so that nothing comes too late on a busy
/// machine.
///
/// Chance falls alike in each run of a program that is linked with this, unless CHANCE in its environment is another.
class TestClock {
 public:
  TestClock();
  TestClock(const TestClock&) = delete;
  TestClock& operator=(const TestClock&) = delete;
  ~TestClock();

  /// The device has slept, which only the time of day and that since its start tell.
  static void AddSleep(int seconds);
};
