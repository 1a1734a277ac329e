#pragma once

#include <algorithm>
#include <ctime>
#include <functional>
#include <string>
#include <vector>

/// What each measurement needs.
namespace bench {

/// One line of `./measure`, measured in a process of its own. Times are given in seconds, and printed in their unit.
///
///     const Figure task("task", "ns", [] { return TimeOf([] { Start(Answer()); }); });
struct Figure {
  Figure(std::string name, std::string unit, std::function<double()> measure);

  std::string name;
  std::string unit;
  std::function<double()> measure;
};

/// Seconds that this thread has worked or, for CLOCK_MONOTONIC, that have passed.
double Now(clockid_t clock = CLOCK_THREAD_CPUTIME_ID);

/// How often `operator new` has been called.
std::size_t Allocations();

/// The memory of this process in MB.
double ResidentMegabytes();

/// The value below which this part of all values lies: 0.5 for the median.
double Part(std::vector<double> values, double part = 0.5);

/// How long each of many calls takes. What `after` does, does not count.
template <class Action, class After = void (*)()>
std::vector<double> TimesOf(Action action, After after = [] {}) {
  std::vector<double> times(500);
  for (double& time : times) {
    double start = Now();
    action();
    time = Now() - start;
    after();
  }
  return times;
}

/// How long a call takes that is too short for a clock: the median of several rounds of calls.
template <class Action>
double TimeOf(Action action) {
  constexpr double Round = 0.02;
  std::vector<double> times(15);
  for (long count = 1; double& time : times) {
    do {
      double start = Now();
      for (long i = 0; i < count; ++i) {
        action();
      }
      time = Now() - start;
    } while (time < Round && (count *= 2));
    time /= static_cast<double>(count);
  }
  return Part(times);
}

}  // namespace bench
