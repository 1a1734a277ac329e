#pragma once

#include <filesystem>

namespace client {

/// Counts how many times in a row the client crashed before the player could do anything. After two such crashes, the
/// client starts in safe mode: it discards cached server data, which may have caused them.
class CrashLoopDetector {
 public:
  /// Counts this launch as a crash until Reset or the destructor is called.
  explicit CrashLoopDetector(std::filesystem::path file);
  CrashLoopDetector(const CrashLoopDetector&) = delete;
  CrashLoopDetector& operator=(const CrashLoopDetector&) = delete;
  ~CrashLoopDetector();  // calls Reset, unless an exception is unwinding the stack

  bool IsSafeMode() const { return _count >= SafeModeThreshold; }

  /// Marks the launch as successful.
  void Reset();

 private:
  static constexpr int SafeModeThreshold = 2;

  const std::filesystem::path _file;
  int _count = 0;
};

}  // namespace client
