#include "log_file.h"

#include <chrono>
#include <ctime>

using namespace std::chrono;

namespace core {

namespace {

/// In Greenwich, as 2026-12-24 18:30:05.250.
std::string DateAndTime() {
  auto now = floor<milliseconds>(system_clock::now());
  std::time_t whole = system_clock::to_time_t(now);
  std::tm parts{};
  gmtime_r(&whole, &parts);
  char text[32];
  std::strftime(text, sizeof text, "%F %T", &parts);
  return Format("{0}.{1:03}", {text, (now.time_since_epoch() % 1s).count()});
}

}  // namespace

LogFile::LogFile(std::filesystem::path path, std::streamoff longest)
    : _path(std::move(path)),
      _longest(longest),
      _listener([this](LogLevel level, std::string_view line) { Write(level, line); }) {
  Open();
}

void LogFile::Open() {
  _file.open(_path, std::ios::app | std::ios::ate);
  _length = _file.tellp();
  if (!_file) {
    LogToConsole(LogLevel::Error, "There is no log file, for " + _path.string() + " can't be written.");
  }
}

void LogFile::Write(LogLevel level, std::string_view line) {
  if (_length > _longest) {
    _file.close();
    std::error_code ignored;  // then this one goes on growing
    std::filesystem::rename(_path, _path.string() + ".old", ignored);
    Open();
  }
  std::string entry = DateAndTime() + ' ' + std::string(NameOf(level)) + ' ' + std::string(line) + '\n';
  _length += std::ssize(entry);
  _file << entry << std::flush;
}

}  // namespace core
