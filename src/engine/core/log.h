#pragma once

#include <exception>
#include <functional>

#include "text.h"

namespace core {

enum class LogLevel { Info, Warning, Error, Exception };

std::string_view NameOf(LogLevel level);

/// Tells what happens, from any thread. The text is one for Format.
void Log(LogLevel level, std::string_view text, std::initializer_list<Argument> arguments = {});

template <class... Arguments>
void LogInfo(std::string_view text, const Arguments&... arguments) {
  Log(LogLevel::Info, text, {arguments...});
}

template <class... Arguments>
void LogWarning(std::string_view text, const Arguments&... arguments) {
  Log(LogLevel::Warning, text, {arguments...});
}

template <class... Arguments>
void LogError(std::string_view text, const Arguments&... arguments) {
  Log(LogLevel::Error, text, {arguments...});
}

/// Tells a failure that nobody is there to catch. Being cancelled is none.
void LogFailure(const std::exception_ptr& failure);

/// Gets every line while it lives, one after the other, on the thread that tells it. What it tells itself goes to the
/// console, as all lines do while there is no listener.
class LogListener {
 public:
  using Listen = std::function<void(LogLevel level, std::string_view line)>;

  explicit LogListener(Listen listen);
  LogListener(const LogListener&) = delete;
  LogListener& operator=(const LogListener&) = delete;
  ~LogListener();

 private:
  friend void Log(LogLevel, std::string_view, std::initializer_list<Argument>);

  Listen _listen;
};

/// Writes a line to the console. Who has other listeners and wants this, too, adds it: LogListener(LogToConsole).
void LogToConsole(LogLevel level, std::string_view line);

}  // namespace core
