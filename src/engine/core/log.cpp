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
  std::recursive_mutex mutex;
  std::vector<const LogListener*> all;
  bool isTelling = false;
};

/// They are never destroyed, for other threads may log until the very end.
Listeners& TheListeners() {
  static Listeners& listeners = *new Listeners;
  return listeners;
}

std::atomic<bool> isOn = true;

}  // namespace

void SetLogging(bool isToBeOn) { isOn = isToBeOn; }

bool IsLogging() { return isOn; }

std::string_view NameOf(LogLevel level) {
  constexpr std::string_view Names[] = {"info", "warning", "error", "exception"};
  return Names[static_cast<int>(level)];
}

void Log(LogLevel level, std::string_view text, std::initializer_list<Argument> arguments) {
  if (!isOn) {
    return;
  }
  std::string line = Format(text, arguments);
  Listeners& listeners = TheListeners();
  std::scoped_lock lock(listeners.mutex);
  if (listeners.all.empty() || listeners.isTelling) {
    LogToConsole(level, line);
    return;
  }
  listeners.isTelling = true;
  for (std::size_t i = 0; i < listeners.all.size(); ++i) {  // a listener may end in its own call
    try {
      listeners.all[i]->_listen(level, line);
    } catch (const std::exception& failure) {
      LogToConsole(LogLevel::Exception, failure.what());
    }
  }
  listeners.isTelling = false;
}

void LogFailure(const std::exception_ptr& failure) {
  try {
    std::rethrow_exception(failure);
  } catch (const OperationCancelled&) {
  } catch (const std::exception& exception) {
    Log(LogLevel::Exception, exception.what());
  } catch (...) {
    Log(LogLevel::Exception, "unknown failure");
  }
}

void LogToConsole(LogLevel level, std::string_view line) {
  std::string whole = std::string(NameOf(level)) + ": " + std::string(line) + '\n';
  std::cerr << whole;
}

LogListener::LogListener(Listen listen) : _listen(std::move(listen)) {
  std::scoped_lock lock(TheListeners().mutex);
  TheListeners().all.push_back(this);
}

LogListener::~LogListener() {
  std::scoped_lock lock(TheListeners().mutex);
  std::erase(TheListeners().all, this);
}

}  // namespace core
