/*
 * Passes each log line to the registered handlers, or to the console if there are none. One lock
 * guards both the handler list and the notifying flag, and it is held while handlers run, so a
 * listener can't be destroyed on another thread in the middle of a call. The list holds pointers
 * to handlers that the LogListener objects own, which is why each listener removes its entry when
 * it is destroyed.
 */
#include "log.h"

#include <atomic>
#include <iostream>
#include <mutex>
#include <vector>

#include "log_switch.h"
#include "object.h"

namespace core {

namespace {

struct Listeners {
  std::recursive_mutex recursiveMutex;  // because handlers may log
  std::vector<const LogListener::Handler*> handlers;
  bool isNotifying = false;
};

/// The listeners are never destroyed, because other threads may log until the process exits.
Listeners& GetListeners() {
  static Listeners& listeners = *new Listeners;
  return listeners;
}

// Atomic, because Log reads it on any thread before it takes the lock.
std::atomic<bool> isLoggingOn = true;

void CallHandlers(const std::vector<const LogListener::Handler*>& handlers, LogLevel level, std::string_view line) {
  // By index, because a handler may remove its own listener. The next one then misses this line.
  for (std::size_t i = 0; i < handlers.size(); ++i) {
    try {
      (*handlers[i])(level, line);
    } catch (const std::exception& exception) {
      // The loop then goes on, so the remaining handlers still receive the line.
      LogToConsole(LogLevel::Exception, exception.what());
    }
  }
}

}  // namespace

void SetLogging(bool isEnabled) { isLoggingOn = isEnabled; }

bool IsLogging() { return isLoggingOn; }

std::string_view NameOf(LogLevel level) {
  constexpr std::string_view Names[] = {"info", "warning", "error", "exception"};
  // The names must stay in the order of the enumerators, whose values are the indices.
  return Names[static_cast<int>(level)];
}

void Log(LogLevel level, std::string_view text, std::initializer_list<Argument> arguments) {
  if (!isLoggingOn) {
    return;
  }
  std::string line = Format(text, arguments);
  Listeners& listeners = GetListeners();
  std::scoped_lock lock(listeners.recursiveMutex);
  // Other threads wait at the lock while handlers run, so a line that finds the flag set then
  // comes from a handler on this thread. Writing it to the console keeps a handler that logs from
  // calling itself endlessly.
  bool isLoggedByHandler = listeners.isNotifying;
  if (isLoggedByHandler || listeners.handlers.empty()) {
    LogToConsole(level, line);
    return;
  }
  listeners.isNotifying = true;
  CallHandlers(listeners.handlers, level, line);
  listeners.isNotifying = false;
}

void LogException(const std::exception_ptr& exceptionPtr) {
  try {
    // Rethrowing gives access to the type of the exception. The pointer must not be null.
    std::rethrow_exception(exceptionPtr);
  } catch (const OperationCancelled&) {
  } catch (const std::exception& exception) {
    Log(LogLevel::Exception, exception.what());
  } catch (...) {
    Log(LogLevel::Exception, "Unknown exception");
  }
}

void LogToConsole(LogLevel level, std::string_view line) {
  std::string entry = std::string(NameOf(level)) + ": " + std::string(line) + '\n';
  std::cerr << entry;
}

LogListener::LogListener(Handler handler) : _handler(std::move(handler)) {
  std::scoped_lock lock(GetListeners().recursiveMutex);
  GetListeners().handlers.push_back(&_handler);
}

LogListener::~LogListener() {
  std::scoped_lock lock(GetListeners().recursiveMutex);
  std::erase(GetListeners().handlers, &_handler);
}

}  // namespace core
