#pragma once

#include <algorithm>
#include <ctime>
#include <functional>
#include <string>
#include <vector>

namespace bench {

/// A benchmark, which `./measure` runs in its own process. Times are measured in seconds and printed in `unit`.
///
///     const Benchmark task("task", "ns", [] { return MeasureCall([] { Start(LoadChips()); }); });
struct Benchmark {
  Benchmark(std::string name, std::string unit, std::function<double()> measure);

  std::string name;
  std::string unit;
  std::function<double()> measure;
};

/// Returns the CPU time of this thread or, with CLOCK_MONOTONIC, the time that has passed.
double ReadClockSeconds(clockid_t clock = CLOCK_THREAD_CPUTIME_ID);

/// Returns the number of calls to `operator new` so far.
std::size_t GetAllocationCount();

double ResidentMegabytes();

/// Returns a percentile of the values. `fraction` is from 0 to 1, and the default is the median.
double Percentile(std::vector<double> values, double fraction = 0.5);

/// Measures many calls one by one. Calls `after` after each of them, without measuring it.
template <class Action, class After = void (*)()>
std::vector<double> MeasureEachCall(Action action, After after = [] {}) {
  std::vector<double> times(500);
  for (double& time : times) {
    double start = ReadClockSeconds();
    action();
    time = ReadClockSeconds() - start;
    after();
  }
  return times;
}

/// Measures a call that is too short to be measured on its own. Returns the median of several rounds of calls.
template <class Action>
double MeasureCall(Action action) {
  constexpr double MinRoundSeconds = 0.02;
  long callCount = 1;
  auto measureRound = [&] {
    double start = ReadClockSeconds();
    for (long i = 0; i < callCount; ++i) {
      action();
    }
    return ReadClockSeconds() - start;
  };
  std::vector<double> times(15);
  for (double& time : times) {
    double roundSeconds = measureRound();
    while (roundSeconds < MinRoundSeconds) {
      callCount *= 2;
      roundSeconds = measureRound();
    }
    time = roundSeconds / static_cast<double>(callCount);
  }
  return Percentile(times);
}

}  // namespace bench
