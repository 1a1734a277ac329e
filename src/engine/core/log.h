#pragma once

#include <exception>
#include <functional>

#include "text.h"

namespace core {

enum class LogLevel { Info, Warning, Error, Exception };

std::string_view NameOf(LogLevel level);

/// Logs a line. May be called on any thread. See Format for `text` and `arguments`.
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

/// Logs an unhandled exception. Ignores OperationCancelled.
void LogException(const std::exception_ptr& exceptionPtr);

/// Receives every logged line, one at a time, on the thread that logs it. Lines that a handler logs itself go to the
/// console, as do all lines if there is no listener.
class LogListener {
 public:
  using Handler = std::function<void(LogLevel level, std::string_view line)>;

  explicit LogListener(Handler handler);
  LogListener(const LogListener&) = delete;
  LogListener& operator=(const LogListener&) = delete;
  ~LogListener();

 private:
  Handler _handler;
};

/// Writes a line to the console. Create a LogListener(LogToConsole) to log there in addition to other listeners.
void LogToConsole(LogLevel level, std::string_view line);

}  // namespace core
