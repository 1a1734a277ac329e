/*
 * Runs the service in a forked child and tells the parent its URL through a pipe. The constructor
 * blocks until the URL arrives, so a finished object has one, and the destructor ends the child
 * before it deletes the folder the child works in.
 */
#include "service_process.h"

#include <sched.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>

#include "benchmark.h"
#include "service/service.h"

namespace bench {

namespace {

/// Runs the service on the first core, and writes its URL to `output`.
[[noreturn]] void Serve(const std::filesystem::path& folder, const net::Identity& identity, int output) {
  // The kernel kills the child when its parent dies, so a crashed benchmark leaves no service
  // running.
  prctl(PR_SET_PDEATHSIG, SIGKILL);
  cpu_set_t firstCore;
  CPU_ZERO(&firstCore);
  CPU_SET(0, &firstCore);
  sched_setaffinity(0, sizeof firstCore, &firstCore);
  net::Server server(service::MakeRoutes(folder, true, {.IsTutorialPaid = false}), identity);
  std::string url = server.Url("");
  if (write(output, url.data(), url.size()) > 0) {
    pause();  // until the benchmark kills this process
  }
  _exit(1);
}

}  // namespace

ServiceProcess::ServiceProcess()
    : _folder(std::filesystem::temp_directory_path() / ("quarn-measure-" + std::to_string(getpid()))) {
  std::filesystem::create_directories(_folder);
  int ends[2]{};
  _pid = pipe(ends) == 0 ? fork() : -1;
  auto [readEnd, writeEnd] = ends;
  if (_pid == 0) {
    Serve(_folder / "service", _identity, writeEnd);
  }
  char url[100] = "";
  // The buffer starts zeroed and its last byte is never read into, so the URL stays terminated.
  if (_pid < 0 || read(readEnd, url, sizeof url - 1) <= 0) {
    throw std::runtime_error("Failed to start the service");
  }
  _url = url;
}

ServiceProcess::~ServiceProcess() {
  kill(_pid, SIGKILL);
  waitpid(_pid, nullptr, 0);
  std::filesystem::remove_all(_folder);
}

double ServiceProcess::GetCpuSeconds() const {
  clockid_t clock{};
  clock_getcpuclockid(_pid, &clock);
  return ReadClockSeconds(clock);
}

}  // namespace bench
