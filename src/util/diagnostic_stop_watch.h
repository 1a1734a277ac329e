#pragma once

#include <string>

namespace client {

/// Tells the log how long something takes, which has a name:
///
///   DiagnosticStopWatch::Start("init");
///   DiagnosticStopWatch::Stop("init");
class DiagnosticStopWatch {
 public:
  /// Begins anew if it runs already.
  static void Start(const std::string& name);
  static void Stop(const std::string& name);
};

}  // namespace client
