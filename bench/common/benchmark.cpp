/*
 * Runs the registered benchmarks one after another, each in a forked child process, and prints one
 * line per result. Constructors of static benchmark objects fill a shared list before main starts,
 * and main picks from it by exact name or takes everything. A child measures, converts and prints
 * its own value, so the parent learns only from the exit status whether it worked. The replaced
 * global allocation operators count allocations in whichever process is running.
 */
#include "benchmark.h"

#include <GLES3/gl3.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <fstream>
#include <map>
#include <new>

#include "engine/draw/screen.h"

static std::size_t allocationCount = 0;

void* operator new(std::size_t size) {
  __atomic_add_fetch(&allocationCount, 1, __ATOMIC_RELAXED);
  if (void* memory = std::malloc(size)) {
    return memory;
  }
  throw std::bad_alloc();
}
void operator delete(void* memory) noexcept { std::free(memory); }
void operator delete(void* memory, std::size_t) noexcept { std::free(memory); }

namespace bench {

namespace {

std::vector<const Benchmark*>& Benchmarks() {
  // Created on first use, because benchmarks in other source files register during static
  // initialization, whose order across files is unspecified.
  static std::vector<const Benchmark*> benchmarks;
  return benchmarks;
}

std::string Processor() {
  std::ifstream file("/proc/cpuinfo");
  for (std::string line; std::getline(file, line);) {
    if (line.starts_with("model name")) {
      return line.substr(line.find(':') + 2);
    }
  }
  return "unknown processor";
}

void PrintMachine() {
  auto screen = draw::Screen::CreateOffscreen(8, 8);
  std::printf("%s, %s\n", Processor().c_str(), reinterpret_cast<const char*>(glGetString(GL_RENDERER)));
}

/// Runs a benchmark and prints its result.
void RunAndPrint(const Benchmark& benchmark) {
  static const std::map<std::string, double> UnitsPerSecond = {{"ns", 1e9}, {"us", 1e6}, {"ms", 1e3}};
  double value = benchmark.measure();
  auto timeUnit = UnitsPerSecond.find(benchmark.unit);
  if (timeUnit != UnitsPerSecond.end()) {
    value *= timeUnit->second;
  }
  // Three significant digits suit small values, but from 1000 on that format would switch to an
  // exponent, such as 1.23e+03.
  const char* format = value < 100 ? "%s %.3g %s\n" : "%s %.0f %s\n";
  std::printf(format, benchmark.name.c_str(), value, benchmark.unit.c_str());
}

/// Returns false if `action` throws or crashes.
bool RunInChildProcess(const std::function<void()>& action) {
  // Text still buffered here would be copied into the child and printed twice.
  std::fflush(stdout);
  pid_t child = fork();
  if (child == 0) {
    prctl(PR_SET_PDEATHSIG, SIGKILL);  // the child process must not outlive this one
    action();
    std::fflush(stdout);
    // Skips static destructors and exit handlers, and also the flushing of stdio, hence the
    // explicit flush before it.
    _exit(0);
  }
  int status = 1;
  bool hasExited = child > 0 && waitpid(child, &status, 0) == child;
  return hasExited && status == 0;
}

}  // namespace

Benchmark::Benchmark(std::string name, std::string unit, std::function<double()> measure)
    : name(std::move(name)), unit(std::move(unit)), measure(std::move(measure)) {
  // Stores the address, so the object must stay in place until main has finished.
  Benchmarks().push_back(this);
}

double ReadClockSeconds(clockid_t clock) {
  timespec time{};
  clock_gettime(clock, &time);
  return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) * 1e-9;
}

std::size_t GetAllocationCount() { return __atomic_load_n(&allocationCount, __ATOMIC_RELAXED); }

double ResidentMegabytes() {
  double total = 0;
  double resident = 0;
  // The file counts pages: 25,600 resident pages of 4,096 bytes give 100 MB.
  std::ifstream("/proc/self/statm") >> total >> resident;
  return resident * static_cast<double>(sysconf(_SC_PAGESIZE)) / (1 << 20);
}

double Percentile(std::vector<double> values, double fraction) {
  std::ranges::sort(values);
  // Rounds the index down without interpolating: for 500 values, 0.99 * 499 = 494.01 picks index
  // 494. Needs at least one value.
  return values[static_cast<std::size_t>(fraction * static_cast<double>(values.size() - 1))];
}

}  // namespace bench

using namespace bench;

int main(int argumentCount, char** arguments) {
  std::vector<const Benchmark*> selected = Benchmarks();
  if (argumentCount > 1) {
    std::erase_if(selected, [&](const Benchmark* benchmark) { return benchmark->name != arguments[1]; });
  }
  if (selected.empty()) {
    std::printf("There is no benchmark \"%s\". There are:", arguments[1]);
    for (const Benchmark* benchmark : Benchmarks()) {
      std::printf(" %s", benchmark->name.c_str());
    }
    std::printf("\n");
    return 2;
  }
  // In a child too, so that the benchmarks don't inherit a graphics driver that is already loaded.
  bool hasSucceeded = RunInChildProcess(PrintMachine);
  for (const Benchmark* benchmark : selected) {
    if (!RunInChildProcess([&] { RunAndPrint(*benchmark); })) {
      std::printf("%s failed.\n", benchmark->name.c_str());
      hasSucceeded = false;
    }
  }
  return hasSucceeded ? 0 : 1;
}
