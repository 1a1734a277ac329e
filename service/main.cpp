// The local service: a stand-in for the game service, so that the client runs on any machine.
//
//   local_service FOLDER [--control] [--shared]
//
// keeps its certificate and the accounts in the folder, says its address in a line once it is ready, and runs until it
// is ended. With --control it can be told to misbehave: see README.md. With --shared it says the address of the service
// that already runs in this folder, if there is one, and ends with the last client: see sharing.h.

#include <sys/resource.h>

#include <csignal>
#include <iostream>
#include <set>

#include "identity.h"
#include "server.h"
#include "service.h"
#include "sharing.h"

int main(int count, char** arguments) {
  std::set<std::string_view> options(arguments + std::min(count, 2), arguments + count);
  bool hasControl = options.erase("--control");
  bool isShared = options.erase("--shared");
  if (count < 2 || !options.empty()) {
    std::cerr << "usage: local_service FOLDER [--control] [--shared]\n";
    return 2;
  }
  rlimit files{};
  getrlimit(RLIMIT_NOFILE, &files);
  files.rlim_cur = files.rlim_max;  // each client has several connections
  setrlimit(RLIMIT_NOFILE, &files);
  try {
    std::optional<service::Sharing> sharing;
    if (isShared) {
      sharing.emplace(arguments[1]);
      if (std::optional<std::string> url = sharing->Find()) {
        std::cout << *url << std::endl;
        return 0;
      }
    }
    sigset_t ends;
    sigemptyset(&ends);
    for (int signal : {SIGINT, SIGTERM, SIGHUP}) {
      sigaddset(&ends, signal);
    }
    pthread_sigmask(SIG_BLOCK, &ends, nullptr);  // before there are other threads, which inherit it
    net::Server server(service::MakeRoutes(arguments[1], hasControl), service::KeepIdentity(arguments[1]));
    if (sharing) {
      sharing->Announce(server.Url(""));
      sharing->EndWithClients();
    }
    std::cout << server.Url("") << std::endl;
    int signal = 0;
    sigwait(&ends, &signal);
  } catch (const std::exception& problem) {
    std::cerr << "The local service can't start: " << problem.what() << '\n';
    return 1;
  }
}
