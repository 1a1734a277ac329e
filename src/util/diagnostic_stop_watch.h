#pragma once

#include <string>

namespace client {

/// Logs how long something takes:
///
///   DiagnosticStopWatch::Start("init");
///   DiagnosticStopWatch::Stop("init");
class DiagnosticStopWatch {
 public:
  /// Restarts the stopwatch if it is already running.
  static void Start(const std::string& name);

  /// Logs the elapsed time. If the stopwatch has already been stopped, logs the same time again.
  static void Stop(const std::string& name);
};

}  // namespace client
