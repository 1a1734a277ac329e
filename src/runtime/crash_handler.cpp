#include "crash_handler.h"

#include <dlfcn.h>
#include <execinfo.h>
#include <fcntl.h>
#include <unistd.h>

#include <array>
#include <atomic>
#include <charconv>
#include <csignal>
#include <cstring>
#include <ctime>
#include <exception>
#include <iterator>

#include "client.h"
#include "engine/core/log.h"
#include "engine/json/json.h"

namespace client {

// A crash can leave the heap or a lock in an unusable state. Reports are therefore written only with simple system
// calls and data prepared in advance.

namespace {

struct FatalSignal {
  int number;
  const char* quotedName;
};
constexpr FatalSignal FatalSignals[] = {{SIGSEGV, "\"SIGSEGV\""},
                                        {SIGBUS, "\"SIGBUS\""},
                                        {SIGFPE, "\"SIGFPE\""},
                                        {SIGILL, "\"SIGILL\""},
                                        {SIGABRT, "\"SIGABRT\""}};

constexpr std::size_t BufferSize = 1000;

std::array<char, BufferSize> reportPath;
std::array<std::array<char, BufferSize>, 2> contexts;  // a crash report can use one while the other is written
std::atomic<int> currentContext = 0;
std::array<struct sigaction, std::size(FatalSignals)> previousActions;
std::atomic_flag isReporting;

void Copy(std::string_view text, std::array<char, BufferSize>& buffer) {
  std::size_t length = text.size() < BufferSize ? text.size() : 0;  // truncated text would be invalid JSON
  text.copy(buffer.data(), length);
  buffer[length] = '\0';
}

class ReportFile {
 public:
  ReportFile() : _fd(open(reportPath.data(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, S_IRUSR | S_IWUSR)) {}
  ReportFile(const ReportFile&) = delete;
  ReportFile& operator=(const ReportFile&) = delete;
  ~ReportFile() { close(_fd); }

  ReportFile& operator<<(std::string_view text) {
    while (!text.empty()) {
      ssize_t writtenSize = write(_fd, text.data(), text.size());
      if (writtenSize <= 0) {
        break;
      }
      text.remove_prefix(static_cast<std::size_t>(writtenSize));
    }
    return *this;
  }

  ReportFile& WriteNumber(std::uint64_t number, int base) {
    std::array<char, 32> digits;
    char* end = std::to_chars(digits.begin(), digits.end(), number, base).ptr;
    return *this << std::string_view(digits.data(), end);
  }

 private:
  int _fd;
};

/// Writes an address such as "client+1a2b", which can be resolved to a line of code.
void WriteAddress(ReportFile& report, void* address) {
  Dl_info module{};
  if (dladdr(address, &module) && module.dli_fname) {
    const char* name = std::strrchr(module.dli_fname, '/');
    report << (name ? name + 1 : module.dli_fname) << "+";
  }
  report.WriteNumber(reinterpret_cast<std::uintptr_t>(address) - reinterpret_cast<std::uintptr_t>(module.dli_fbase),
                     16);
}

/// Writes a crash report. `quotedMessage` must be a JSON string.
void WriteReport(std::string_view quotedMessage) {
  const char* contextFields = contexts[currentContext].data();
  bool isReportingEnabled = *contextFields != '\0';
  if (!isReportingEnabled) {
    return;
  }
  std::array<void*, 48> addresses;
  int count = backtrace(addresses.data(), static_cast<int>(addresses.size()));
  ReportFile report;
  report << "{" << contextFields << ",\"timestamp\":";
  auto secondsSince1970 = static_cast<std::uint64_t>(std::time(nullptr));
  report.WriteNumber(secondsSince1970 * 1000, /*base=*/10);
  report << ",\"message\":" << quotedMessage << ",\"addresses\":[";
  for (int i = 0; i < count; ++i) {
    report << (i > 0 ? ",\"" : "\"");
    WriteAddress(report, addresses[i]);
    report << "\"";
  }
  report << "]}";
}

/// Ends the process after a few seconds, in case the crashed code holds a lock that is needed to report the crash.
void StartTimeout() {
  constexpr unsigned TimeoutSeconds = 5;
  alarm(TimeoutSeconds);
}

/// Lets only the first thread that crashes write a report. All others wait here until it ends the process.
void BeginReport() {
  while (isReporting.test_and_set()) {
    pause();
  }
}

/// Writes a crash report, then restores the previous signal handler and raises the signal again.
void OnFatalSignal(int signalNumber) {
  StartTimeout();
  BeginReport();
  for (std::size_t i = 0; i < std::size(FatalSignals); ++i) {
    if (FatalSignals[i].number == signalNumber) {
      WriteReport(FatalSignals[i].quotedName);
      sigaction(signalNumber, &previousActions[i], nullptr);
    }
  }
  raise(signalNumber);
}

[[noreturn]] void OnTerminate() {
  StartTimeout();
  std::string message = "unknown failure";
  try {
    if (std::exception_ptr exception = std::current_exception()) {
      std::rethrow_exception(exception);
    }
  } catch (const std::exception& exception) {
    message = exception.what();
  } catch (...) {
  }
  LogError("The client has crashed: {0}", message);
  std::string quotedMessage = json::ToText(message, json::Plain);  // BeginReport can stop threads holding the heap lock
  BeginReport();
  WriteReport(quotedMessage);
  _exit(1);
}

/// Calls backtrace once, because the first call loads a library, which is not safe after a crash.
void PreloadBacktrace() {
  void* address = nullptr;
  backtrace(&address, 1);
}

}  // namespace

void CrashHandler::Install(const std::filesystem::path& folder) {
  static std::array<char, 1 << 16> stack;  // for OnFatalSignal, because the normal stack may have overflowed
  std::error_code ignored;
  std::filesystem::create_directories(folder, ignored);
  // Reports are deleted in alphabetical order, and those of errors start with a digit. So crashes are kept longest.
  std::string fileName = "crash-" + std::to_string(std::time(nullptr)) + ".json";
  Copy((folder / fileName).native(), reportPath);
  PreloadBacktrace();
  stack_t signalStack{.ss_sp = stack.data(), .ss_flags = 0, .ss_size = stack.size()};
  sigaltstack(&signalStack, nullptr);
  for (std::size_t i = 0; i < std::size(FatalSignals); ++i) {
    struct sigaction action{};
    action.sa_handler = OnFatalSignal;
    action.sa_flags = SA_ONSTACK;
    sigaction(FatalSignals[i].number, &action, &previousActions[i]);
  }
  std::set_terminate(OnTerminate);
}

void CrashHandler::SetContext(std::string_view jsonMembers) {
  int nextContext = 1 - currentContext;
  Copy(jsonMembers, contexts[nextContext]);
  currentContext = nextContext;
}

}  // namespace client
