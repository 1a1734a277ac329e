// The local service: a stand-in for the game service, so that the client runs on any machine.
//
//   local_service FOLDER
//
// keeps its certificate in the folder, says its address in a line once it is ready, and runs until it is ended.

#include <csignal>
#include <filesystem>
#include <iostream>

#include "identity.h"
#include "server.h"
#include "service.h"

int main(int count, char** arguments) {
  if (count != 2) {
    std::cerr << "usage: local_service FOLDER\n";
    return 2;
  }
  sigset_t ends;
  sigemptyset(&ends);
  for (int signal : {SIGINT, SIGTERM, SIGHUP}) {
    sigaddset(&ends, signal);
  }
  pthread_sigmask(SIG_BLOCK, &ends, nullptr);  // before there are other threads, which inherit it
  try {
    net::Server server(service::MakeRoutes(), service::KeepIdentity(arguments[1]));
    std::cout << server.Url("") << std::endl;
    int signal = 0;
    sigwait(&ends, &signal);
  } catch (const std::exception& problem) {
    std::cerr << "The local service can't start: " << problem.what() << '\n';
    return 1;
  }
}
