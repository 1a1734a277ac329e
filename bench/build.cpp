// What a change costs who works on the client.

#include <cstdlib>
#include <stdexcept>

#include "common/figure.h"

namespace {

const bench::Figure rebuild("rebuild", "s", [] {
  double start = bench::Now(CLOCK_MONOTONIC);
  if (std::system(
          "touch ../../src/lobby/lobby_screen.cpp && CCACHE_RECACHE=1 cmake --build . --target client > /dev/null")) {
    throw std::runtime_error("the client can't be built");
  }
  return bench::Now(CLOCK_MONOTONIC) - start;
});

}  // namespace
