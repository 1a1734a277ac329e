#pragma once

#include <ctime>
#include <filesystem>
#include <fstream>

#include "log.h"

namespace core {

/// Keeps the lines of the log in a file. When that has grown too long it becomes `path`.old, in place of the one
/// before.
class LogFile {
 public:
  explicit LogFile(std::filesystem::path path, std::streamoff longest = 1'000'000);

 private:
  void Write(LogLevel level, std::string_view line);
  void Open();

  std::filesystem::path _path;
  std::streamoff _longest;
  std::streamoff _length = 0;
  std::time_t _second = 0;  // in which the last entry was written
  std::string _dateAndTime;
  std::string _entry;
  std::ofstream _file;
  LogListener _listener;  // last, as it uses the others
};

}  // namespace core
