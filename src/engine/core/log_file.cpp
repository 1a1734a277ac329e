#include "log_file.h"

#include <fmt/format.h>

#include <chrono>
#include <ctime>
#include <iterator>
#include <utility>

using namespace std::chrono;

namespace core {

namespace {

/// Formats a time as UTC, for example 2026-12-24 18:30:05.
std::string FormatDateAndTime(std::time_t seconds) {
  std::tm parts{};
  gmtime_r(&seconds, &parts);
  char text[32];
  return {text, std::strftime(text, sizeof text, "%F %T", &parts)};
}

}  // namespace

LogFile::LogFile(std::filesystem::path path, std::streamoff maxSize)
    : _path(std::move(path)),
      _maxSize(maxSize),
      _listener([this](LogLevel level, std::string_view line) { Write(level, line); }) {
  Open();
}

void LogFile::Open() {
  _file.open(_path, std::ios::app | std::ios::ate);
  // The log shows who played with whom, so only the user may read it.
  std::error_code ignored;
  std::filesystem::permissions(_path, std::filesystem::perms::owner_read | std::filesystem::perms::owner_write,
                               ignored);
  _size = _file.tellp();
  if (!_file) {
    LogToConsole(LogLevel::Error, "Can't open the log file " + _path.string() + " for writing");
  }
}

void LogFile::Write(LogLevel level, std::string_view line) {
  if (_size > _maxSize) {
    _file.close();
    std::error_code ignored;  // if renaming fails, this file keeps growing
    std::filesystem::rename(_path, _path.string() + ".old", ignored);
    Open();
  }
  auto now = floor<milliseconds>(system_clock::now());
  std::time_t second = system_clock::to_time_t(now);
  if (second != _formattedSecond) {
    _formattedSecond = second;
    _dateAndTime = FormatDateAndTime(second);
  }
  auto millisecond = (now.time_since_epoch() % 1s).count();
  _entry.clear();
  fmt::format_to(std::back_inserter(_entry), "{}.{:03} {} {}\n", _dateAndTime, millisecond, NameOf(level), line);
  _size += std::ssize(_entry);
  _file.clear();  // after an error, such as a full disk, it would ignore everything
  _file << _entry << std::flush;
}

}  // namespace core
