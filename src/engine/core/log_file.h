#pragma once

#include <ctime>
#include <filesystem>
#include <fstream>

#include "log.h"

namespace core {

/// Writes the log to a file. When the file exceeds `maxSize` bytes, ".old" is appended to its name, and a new file is
/// started. This replaces the previous ".old" file.
class LogFile {
 public:
  explicit LogFile(std::filesystem::path path, std::streamoff maxSize = 1'000'000);

 private:
  void Write(LogLevel level, std::string_view line);
  void Open();

  std::filesystem::path _path;
  std::streamoff _maxSize;
  std::streamoff _size = 0;
  std::time_t _formattedSecond = 0;  // the time that _dateAndTime contains
  std::string _dateAndTime;
  std::string _entry;
  std::ofstream _file;
  LogListener _listener;  // declared last, because its handler uses the other members
};

}  // namespace core
