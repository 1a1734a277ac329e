/*
 * Measures named time spans and logs them in seconds. It uses the steady clock, so adjusting the
 * system time doesn't distort a result. The watches stay in the map after they stop.
 */
#include "diagnostic_stop_watch.h"

#include <fmt/format.h>

#include <chrono>
#include <map>
#include <optional>

#include "client.h"
#include "engine/core/log.h"

namespace client {

namespace {

using Clock = std::chrono::steady_clock;

struct StopWatch {
  Clock::time_point start;
  std::optional<Clock::time_point> end;
};

std::map<std::string, StopWatch> stopwatches;

}  // namespace

void DiagnosticStopWatch::Start(const std::string& name) {
  // Starting a name again replaces its start and clears its end.
  stopwatches[name] = {Clock::now(), {}};
  LogInfo("Stopwatch '{0}' started", name);
}

void DiagnosticStopWatch::Stop(const std::string& name) {
  auto found = stopwatches.find(name);
  if (found == stopwatches.end()) {
    LogInfo("Stopwatch '{0}' does not exist", name);
    return;
  }
  StopWatch& watch = found->second;
  // Only the first stop sets the end, so repeated stops log the same duration.
  if (!watch.end) {
    watch.end = Clock::now();
  }
  std::chrono::duration<double> seconds = *watch.end - watch.start;
  LogInfo("Stopwatch '{0}' stopped. {1} seconds elapsed", name, fmt::format("{:.2f}", seconds.count()));
}

}  // namespace client
