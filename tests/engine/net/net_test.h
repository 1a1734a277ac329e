#pragma once

#include <arpa/inet.h>
#include <sys/socket.h>
#include <unistd.h>

#include <chrono>
#include <filesystem>
#include <thread>

#include "engine/net/hub.h"
#include "engine/net/network.h"
#include "loop_test.h"
#include "service/server.h"

namespace net {

/// Base class of tests of the real network.
class NetTest : public LoopTest {
 protected:
  /// Makes the thread sanitizer start its own thread, so that it does not change the result of CountThreads() later.
  static void SetUpTestSuite() {
    std::thread([] {}).join();
  }

  ~NetTest() override {
    EXPECT_TRUE(RunUntil([this] { return CountThreads() <= _threads; }));
  }

  static int CountThreads() { return std::distance(std::filesystem::directory_iterator("/proc/self/task"), {}); }

  static int CountConnections() {
    int count = 0;
    for (const auto& file : std::filesystem::directory_iterator("/proc/self/fd")) {
      std::error_code error;  // the file may be closed by now
      count += std::filesystem::read_symlink(file, error).string().starts_with("socket:");
    }
    return count;
  }

  Identity identity = MakeIdentity();
  SelfSignedServer selfSignedServer{"localhost", identity.certificate};

 private:
  using Clock = std::chrono::steady_clock;

  void RunFrame() override {
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
    Clock::time_point now = Clock::now();
    loop.Step(std::chrono::duration<double>(now - std::exchange(_lastFrame, now)).count());
  }

  static int CountInitialThreads() {
    core::Start(core::RunOnWorker([] {}));  // starts the worker threads, which last as long as the loop
    return CountThreads();
  }

  int _threads = CountInitialThreads();
  Clock::time_point _lastFrame = Clock::now();
};

/// A server without TLS. Sends the same text to each client, or never responds if the text is empty.
class PlainTcpServer {
 public:
  explicit PlainTcpServer(std::string greeting) : _greeting(std::move(greeting)) {
    bind(_listener, reinterpret_cast<sockaddr*>(&_address), sizeof _address);
    listen(_listener, 10);
    socklen_t size = sizeof _address;
    getsockname(_listener, reinterpret_cast<sockaddr*>(&_address), &size);
    if (!_greeting.empty()) {
      _thread = std::jthread([this] { GreetClients(); });
    }
  }

  ~PlainTcpServer() {
    shutdown(_listener, SHUT_RDWR);
    if (_thread.joinable()) {
      _thread.join();
    }
    close(_listener);
  }

  std::string Url() const { return "https://localhost:" + std::to_string(ntohs(_address.sin_port)); }

 private:
  void GreetClients() const {
    int client = accept(_listener, nullptr, nullptr);
    while (client >= 0) {
      send(client, _greeting.data(), _greeting.size(), MSG_NOSIGNAL);
      close(client);
      client = accept(_listener, nullptr, nullptr);
    }
  }

  std::string _greeting;
  int _listener = socket(AF_INET, SOCK_STREAM, 0);
  sockaddr_in _address{.sin_family = AF_INET, .sin_port = 0, .sin_addr = {htonl(INADDR_LOOPBACK)}, .sin_zero = {}};
  std::jthread _thread;
};

}  // namespace net
