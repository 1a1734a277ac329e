#pragma once

#include <filesystem>

namespace client {

/// Counts consecutive starts that crashed before the player could do anything. After two such starts, the client starts
/// in safe mode: it discards cached server data, which may have caused the crashes.
class CrashLoopDetector {
 public:
  /// Counts this start as a crash until Reset is called or the object is destroyed.
  explicit CrashLoopDetector(std::filesystem::path file);
  CrashLoopDetector(const CrashLoopDetector&) = delete;
  CrashLoopDetector& operator=(const CrashLoopDetector&) = delete;
  ~CrashLoopDetector();  // calls Reset, unless an exception is unwinding the stack

  bool IsSafeMode() const { return _count >= SafeModeThreshold; }

  /// Marks this start as successful.
  void Reset();

 private:
  static constexpr int SafeModeThreshold = 2;

  const std::filesystem::path _file;
  int _count = 0;
};

}  // namespace client
