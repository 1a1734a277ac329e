#pragma once

#include <exception>
#include <functional>

#include "text.h"

namespace core {

enum class LogLevel { Info, Warning, Error, Exception };

std::string_view NameOf(LogLevel level);

/// Logs a line. Replaces the placeholders in `text` as Format does. May be called on any thread.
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

/// Calls a handler with every logged line, on the thread that logs it. Only one handler runs at a time. Lines that are
/// logged by a handler itself are written to the console. So are all lines if there is no listener.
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

/// Writes a line to the console. If there are other listeners, create a LogListener(LogToConsole) to keep logging to
/// the console, too.
void LogToConsole(LogLevel level, std::string_view line);

}  // namespace core
