#pragma once

#include <functional>
#include <map>

#include "engine/core/loop.h"
#include "engine/core/random.h"
#include "engine/net/http.h"
#include "engine/net/hub_socket.h"
#include "service/server.h"

namespace net {

class TestServer;

/// Connects clients with servers in the same thread. Nothing happens, and no time passes, except in Advance.
class TestNetwork {
 public:
  /// Like RegisterNetwork, but for this network.
  void Register(core::Scope& scope, const HttpSettings& settings = {});

  /// Lets time pass, and delivers what arrives in the meantime.
  void Advance(double seconds);

  /// Lets as much time pass in each frame as the loop says, and finishes the jobs of the previous frame.
  void AdvanceWith(core::Loop& loop);

 private:
  friend class TestServer;
  struct Exchange;
  class Client;
  class Connector;
  class Socket;

  /// Returns how many seconds a message takes. This varies, so a response can arrive before or after an event that the
  /// server has sent at the same time.
  double GetLatency() { return _random.Number(0.001f, 0.03f); }

  void RunLater(double seconds, std::function<void()> action);
  void Deliver(const std::shared_ptr<Exchange>& exchange);
  TestServer* FindServer(const Address& address) const;  // null if there is none

  std::multimap<std::chrono::nanoseconds, std::function<void()>> _actions;  // by the time when they are due
  std::map<std::string, TestServer*> _servers;                              // by port
  std::uint16_t _lastPort = 40'000;
  core::Random _random;
};

/// Like Server, but in a TestNetwork.
class TestServer {
 public:
  TestServer(TestNetwork& network, Routes routes, std::uint16_t port = 0);
  TestServer(const TestServer&) = delete;
  TestServer& operator=(const TestServer&) = delete;
  ~TestServer();

  std::uint16_t Port() const { return _port; }
  std::string Url(const std::string& path) const { return "https://localhost:" + std::to_string(_port) + path; }

  Reply Handle(const HttpRequest& request) const { return _routes->Handle(request); }

 private:
  friend class TestNetwork;

  void Tick();

  TestNetwork& _network;
  std::uint16_t _port;
  std::shared_ptr<const Routes> _routes;  // nothing else owns them, so they end with the server
  std::vector<std::weak_ptr<TestNetwork::Socket>> _sockets;
};

}  // namespace net
