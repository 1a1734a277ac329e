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

// The program may have crashed within any function, so the reports are written with nothing but system calls and what
// is ready before.

namespace {

struct Fault {
  int number;
  const char* name;  // as JSON
};
constexpr Fault Faults[] = {{SIGSEGV, "\"SIGSEGV\""},
                            {SIGBUS, "\"SIGBUS\""},
                            {SIGFPE, "\"SIGFPE\""},
                            {SIGILL, "\"SIGILL\""},
                            {SIGABRT, "\"SIGABRT\""}};

constexpr std::size_t Longest = 1000;

std::array<char, Longest> file;
std::array<std::array<char, Longest>, 2> descriptions;  // one can be read while the other is written
std::atomic<int> current = 0;
std::array<struct sigaction, std::size(Faults)> before;
std::atomic_flag isReporting;

void Copy(std::string_view text, std::array<char, Longest>& to) {
  std::size_t length = text.size() < Longest ? text.size() : 0;  // half of it would be no JSON
  text.copy(to.data(), length);
  to[length] = '\0';
}

class ReportFile {
 public:
  ReportFile() : _file(open(file.data(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, S_IRUSR | S_IWUSR)) {}
  ReportFile(const ReportFile&) = delete;
  ReportFile& operator=(const ReportFile&) = delete;
  ~ReportFile() { close(_file); }

  ReportFile& operator<<(std::string_view text) {
    while (!text.empty()) {
      ssize_t written = write(_file, text.data(), text.size());
      if (written <= 0) {
        break;
      }
      text.remove_prefix(static_cast<std::size_t>(written));
    }
    return *this;
  }

  ReportFile& Number(std::uintptr_t number, int base) {
    std::array<char, 32> digits;
    char* end = std::to_chars(digits.begin(), digits.end(), number, base).ptr;
    return *this << std::string_view(digits.data(), end);
  }

 private:
  int _file;
};

/// As in "client+1a2b", from which the place in the code can be found.
void WriteAddress(ReportFile& report, void* address) {
  Dl_info module{};
  if (dladdr(address, &module) && module.dli_fname) {
    const char* name = std::strrchr(module.dli_fname, '/');
    report << (name ? name + 1 : module.dli_fname) << "+";
  }
  report.Number(reinterpret_cast<std::uintptr_t>(address) - reinterpret_cast<std::uintptr_t>(module.dli_fbase), 16);
}

/// `message` is JSON.
void Write(std::string_view message) {
  const char* description = descriptions[current].data();
  if (!*description) {
    return;
  }
  std::array<void*, 48> addresses;
  int count = backtrace(addresses.data(), static_cast<int>(addresses.size()));
  ReportFile report;
  report << "{" << description << ",\"timestamp\":";
  report.Number(static_cast<std::uintptr_t>(std::time(nullptr)), 10) << "000,\"message\":" << message;
  report << ",\"addresses\":[";
  for (int i = 0; i < count; ++i) {
    report << (i > 0 ? ",\"" : "\"");
    WriteAddress(report, addresses[i]);
    report << "\"";
  }
  report << "]}";
}

/// Then the signal does what it would have done.
void OnFault(int number) {
  constexpr unsigned LongestSeconds = 5;
  if (isReporting.test_and_set()) {
    pause();  // another thread reports, with which this one ends
  }
  alarm(LongestSeconds);  // in case that what has crashed holds what is needed here
  for (std::size_t i = 0; i < std::size(Faults); ++i) {
    if (Faults[i].number == number) {
      Write(Faults[i].name);
      sigaction(number, &before[i], nullptr);
    }
  }
  raise(number);
}

[[noreturn]] void OnUncaught() {
  std::string message = "unknown failure";
  try {
    if (std::exception_ptr failure = std::current_exception()) {
      std::rethrow_exception(failure);
    }
  } catch (const std::exception& failure) {
    message = failure.what();
  } catch (...) {
  }
  LogError("The client ends: {0}", message);
  if (!isReporting.test_and_set()) {
    Write(json::ToText(message, json::Plain));
  }
  _exit(1);
}

}  // namespace

void CrashHandler::Install(const std::filesystem::path& folder) {
  static std::array<char, 1 << 16> stack;  // as the usual one may be what is full
  std::error_code isReadOnly;
  std::filesystem::create_directories(folder, isReadOnly);
  Copy((folder / (std::to_string(std::time(nullptr)) + "000-crash.json")).native(), file);
  void* address = nullptr;
  backtrace(&address, 1);  // the first call loads a library
  stack_t other{.ss_sp = stack.data(), .ss_flags = 0, .ss_size = stack.size()};
  sigaltstack(&other, nullptr);
  for (std::size_t i = 0; i < std::size(Faults); ++i) {
    struct sigaction action{};
    action.sa_handler = OnFault;
    action.sa_flags = SA_ONSTACK;
    sigaction(Faults[i].number, &action, &before[i]);
  }
  std::set_terminate(OnUncaught);
}

void CrashHandler::Describe(std::string_view members) {
  int next = 1 - current;
  Copy(members, descriptions[next]);
  current = next;
}

}  // namespace client
