#pragma once

#include <filesystem>
#include <string_view>

namespace client {

/// Writes a crash report when a fatal signal or an uncaught exception ends the process. Uncaught exceptions are also
/// logged.
class CrashHandler {
 public:
  /// Writes future reports to `folder`. From now on, an uncaught exception ends the process with exit code 1.
  static void Install(const std::filesystem::path& folder);

  /// Sets extra JSON members for crash reports, such as "user":"7". While they are empty, no report is written. Can be
  /// called from any thread, but not concurrently.
  static void SetContext(std::string_view jsonMembers);
};

}  // namespace client
