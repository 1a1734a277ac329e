/*
 * Keeps the launch count in a file, so that it survives a crash.
 */
#include "crash_loop_detector.h"

#include <exception>
#include <fstream>

namespace client {

CrashLoopDetector::CrashLoopDetector(std::filesystem::path file) : _file(std::move(file)) {
  // A missing file leaves _count at 0. After two failed launches the file holds 2, so the third
  // starts in safe mode.
  std::ifstream(_file) >> _count;
  std::ofstream(_file) << _count + 1;
}

CrashLoopDetector::~CrashLoopDetector() {
  if (std::uncaught_exceptions() == 0) {
    Reset();
  }
}

void CrashLoopDetector::Reset() {
  std::error_code ignored;
  std::filesystem::remove(_file, ignored);
  _count = 0;
}

}  // namespace client
