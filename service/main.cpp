// The local service: a stand-in for the game service, so that the client runs on any machine.
//
//   local_service FOLDER [--control]
//
// keeps its certificate and the accounts in the folder, says its address in a line once it is ready, and runs until it
// is ended. With --control it can be told to misbehave: see README.md.

#include <sys/resource.h>

#include <csignal>
#include <filesystem>
#include <iostream>

#include "identity.h"
#include "server.h"
#include "service.h"

int main(int count, char** arguments) {
  bool hasControl = count == 3 && arguments[2] == std::string_view("--control");
  if (count != 2 && !hasControl) {
    std::cerr << "usage: local_service FOLDER [--control]\n";
    return 2;
  }
  sigset_t ends;
  sigemptyset(&ends);
  for (int signal : {SIGINT, SIGTERM, SIGHUP}) {
    sigaddset(&ends, signal);
  }
  pthread_sigmask(SIG_BLOCK, &ends, nullptr);  // before there are other threads, which inherit it
  rlimit files{};
  getrlimit(RLIMIT_NOFILE, &files);
  files.rlim_cur = files.rlim_max;  // each client has several connections
  setrlimit(RLIMIT_NOFILE, &files);
  try {
    net::Server server(service::MakeRoutes(arguments[1], hasControl), service::KeepIdentity(arguments[1]));
    std::cout << server.Url("") << std::endl;
    int signal = 0;
    sigwait(&ends, &signal);
  } catch (const std::exception& problem) {
    std::cerr << "The local service can't start: " << problem.what() << '\n';
    return 1;
  }
}
