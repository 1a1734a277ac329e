#include "log_file.h"

#include <chrono>
#include <ctime>
#include <utility>

using namespace std::chrono;

namespace core {

namespace {

/// In Greenwich, as 2026-12-24 18:30:05.
std::string DateAndTime(std::time_t seconds) {
  std::tm parts{};
  gmtime_r(&seconds, &parts);
  char text[32];
  return {text, std::strftime(text, sizeof text, "%F %T", &parts)};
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
  std::error_code ignored;  // it says who has played with whom, which is for the user alone
  std::filesystem::permissions(_path, std::filesystem::perms::owner_read | std::filesystem::perms::owner_write,
                               ignored);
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
  auto now = floor<milliseconds>(system_clock::now());
  if (std::time_t second = system_clock::to_time_t(now); std::exchange(_second, second) != second) {
    _dateAndTime = DateAndTime(second);
  }
  std::string milliseconds = std::to_string(1000 + (now.time_since_epoch() % 1s).count());
  milliseconds.front() = '.';
  _entry.assign(_dateAndTime).append(milliseconds).append(1, ' ').append(NameOf(level)).append(1, ' ');
  _entry.append(line).append(1, '\n');
  _length += std::ssize(_entry);
  _file << _entry << std::flush;
}

}  // namespace core
