/*
 * Measures named time spans and logs them in seconds. Start and Stop share one map from name to
 * watch, which is created on first use, and a watch stays in it after it has stopped.
 */
#include "diagnostic_stop_watch.h"

#include <chrono>
#include <map>
#include <optional>

#include "engine/core/log.h"

namespace client {

namespace {

using Clock = std::chrono::steady_clock;

struct Watch {
  Clock::time_point start;
  std::optional<Clock::time_point> end;
};

std::map<std::string, Watch>& Watches() {
  static std::map<std::string, Watch> watches;
  return watches;
}

}  // namespace

void DiagnosticStopWatch::Start(const std::string& name) {
  Watches()[name] = {.start = Clock::now(), .end = {}};
  core::LogInfo("Stopwatch '{0}' started", name);
}

void DiagnosticStopWatch::Stop(const std::string& name) {
  auto found = Watches().find(name);
  if (found == Watches().end()) {
    core::LogInfo("Stopwatch '{0}' does not exist", name);
    return;
  }
  Watch& watch = found->second;
  // The first stop fixes the end. Stopping again logs the same duration, until Start replaces the
  // entry.
  watch.end = watch.end.value_or(Clock::now());
  double seconds = std::chrono::duration<double>(*watch.end - watch.start).count();
  core::LogInfo("Stopwatch '{0}' stopped. {1:.2f} seconds elapsed", name, seconds);
}

}  // namespace client
