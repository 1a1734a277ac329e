// The local service. Clients on the same machine use it instead of the online game service.
//
//   local_service FOLDER [--control] [--shared]
//
// Stores its certificate and the accounts in FOLDER, prints its URL when it is ready, and runs until it is terminated.
//
//   --control    adds routes that tests use to inject faults and change players; see README.md
//   --shared     if a service is already running in FOLDER, prints its URL and exits; otherwise runs until the last
//                client has exited and no human is playing a game; see shared_instance.h

#include <sys/resource.h>

#include <csignal>
#include <iostream>
#include <set>

#include "identity.h"
#include "server.h"
#include "service.h"
#include "shared_instance.h"

namespace {

/// Raises the limit on open files, because each client has several connections.
void RaiseFileLimit() {
  rlimit limit{};
  getrlimit(RLIMIT_NOFILE, &limit);
  limit.rlim_cur = limit.rlim_max;
  setrlimit(RLIMIT_NOFILE, &limit);
}

/// Blocks the signals that terminate the service, and returns them, so that main can wait for one. Must be called
/// before any other thread starts, because threads inherit the blocked signals.
sigset_t BlockTerminationSignals() {
  sigset_t signals;
  sigemptyset(&signals);
  for (int signal : {SIGINT, SIGTERM, SIGHUP}) {
    sigaddset(&signals, signal);
  }
  pthread_sigmask(SIG_BLOCK, &signals, nullptr);
  return signals;
}

}  // namespace

int main(int count, char** arguments) {
  std::set<std::string_view> options(arguments + std::min(count, 2), arguments + count);  // those after FOLDER
  bool hasControlRoutes = options.erase("--control") > 0;
  bool isShared = options.erase("--shared") > 0;
  if (count < 2 || !options.empty()) {
    std::cerr << "usage: local_service FOLDER [--control] [--shared]\n";
    return 2;
  }
  const std::filesystem::path folder = arguments[1];
  RaiseFileLimit();
  try {
    std::optional<service::SharedInstance> instance;
    std::function<void()> onSafeToExit;
    if (isShared) {
      instance.emplace(folder);
      if (std::optional<std::string> runningUrl = instance->FindUrlOrAcquireLock()) {
        std::cout << *runningUrl << std::endl;
        return 0;
      }
      onSafeToExit = [&] { instance->ExitIfUnused(); };
    }
    sigset_t signals = BlockTerminationSignals();
    net::Server server(service::MakeRoutes(folder, hasControlRoutes, /*settings=*/{}, onSafeToExit),
                       service::LoadOrCreateIdentity(folder));
    if (instance) {
      instance->Announce(server.Url(""));
    }
    std::cout << server.Url("") << std::endl;
    int signal = 0;
    sigwait(&signals, &signal);
  } catch (const std::exception& exception) {
    std::cerr << "The local service can't start: " << exception.what() << '\n';
    return 1;
  }
}
