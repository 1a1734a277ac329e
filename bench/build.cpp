// Measures how long a developer waits for a build after a change.

#include <cstdlib>
#include <stdexcept>

#include "common/benchmark.h"

namespace {

const bench::Benchmark rebuild("rebuild", "s", [] {
  double start = bench::ReadClockSeconds(CLOCK_MONOTONIC);
  if (std::system(
          "touch ../../src/lobby/lobby_screen.cpp && CCACHE_RECACHE=1 cmake --build . --target client > /dev/null")) {
    throw std::runtime_error("Failed to build the client");
  }
  return bench::ReadClockSeconds(CLOCK_MONOTONIC) - start;
});

}  // namespace
