#pragma once

#include <string>

namespace client {

/// Tells the log how long something takes that begins in one place and ends in another. The names are those of the
/// whole process.
class DiagnosticStopWatch {
 public:
  /// Begins anew if it runs already.
  static void Start(const std::string& name);
  static void Stop(const std::string& name);
};

}  // namespace client
