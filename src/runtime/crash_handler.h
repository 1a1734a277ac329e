#pragma once

#include <filesystem>
#include <string_view>

namespace client {

/// Writes a crash report when a fatal signal or an uncaught exception ends the process. Also logs uncaught exceptions.
class CrashHandler {
 public:
  /// Installs the crash handler, which writes its reports to `folder`. From then on, an uncaught exception ends the
  /// process with exit code 1.
  static void Install(const std::filesystem::path& folder);

  /// Sets JSON members to include in crash reports, such as "user":"7". If they are empty, no crash reports are
  /// written. Can be called from any thread, but not from two threads at the same time.
  static void SetContext(std::string_view jsonMembers);
};

}  // namespace client
