// The local service. It replaces the game service, so that the client runs on any machine.
//
//   local_service FOLDER [--control] [--shared]
//
// Stores its certificate and the accounts in FOLDER, prints its URL when it is ready, and runs until it is terminated.
//
//   --control    adds routes that tests use to inject faults and change players; see README.md
//   --shared     if a service is already running in FOLDER, prints its URL and exits; otherwise runs until the last
//                client has exited; see shared_instance.h

#include <sys/resource.h>

#include <csignal>
#include <iostream>
#include <set>

#include "identity.h"
#include "server.h"
#include "service.h"
#include "shared_instance.h"

int main(int count, char** arguments) {
  std::set<std::string_view> options(arguments + std::min(count, 2), arguments + count);
  bool hasControl = options.erase("--control");
  bool isShared = options.erase("--shared");
  if (count < 2 || !options.empty()) {
    std::cerr << "usage: local_service FOLDER [--control] [--shared]\n";
    return 2;
  }
  rlimit fileLimit{};
  getrlimit(RLIMIT_NOFILE, &fileLimit);
  fileLimit.rlim_cur = fileLimit.rlim_max;  // each client has several connections
  setrlimit(RLIMIT_NOFILE, &fileLimit);
  try {
    std::optional<service::SharedInstance> instance;
    if (isShared) {
      instance.emplace(arguments[1]);
      if (std::optional<std::string> url = instance->FindOrAcquire()) {
        std::cout << *url << std::endl;
        return 0;
      }
    }
    sigset_t signals;
    sigemptyset(&signals);
    for (int signal : {SIGINT, SIGTERM, SIGHUP}) {
      sigaddset(&signals, signal);
    }
    pthread_sigmask(SIG_BLOCK, &signals, nullptr);  // before any other thread starts, because threads inherit the mask
    net::Server server(service::MakeRoutes(arguments[1], hasControl), service::LoadOrCreateIdentity(arguments[1]));
    if (instance) {
      instance->Announce(server.Url(""));
      instance->ExitWithLastClient();
    }
    std::cout << server.Url("") << std::endl;
    int signal = 0;
    sigwait(&signals, &signal);
  } catch (const std::exception& exception) {
    std::cerr << "The local service can't start: " << exception.what() << '\n';
    return 1;
  }
}
