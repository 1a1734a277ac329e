/*
 * Carries HTTP requests and hub messages between clients and servers in one thread, by way of a
 * queue of timed actions. RunLater fills the queue, and Advance runs what is due while it moves
 * the clock of TestSystem along. A request passes from Client::Send through Deliver to the handler
 * of a TestServer, and its Exchange takes the result back. A Socket holds both ends of a hub
 * connection. Weak references to the routes of a server tell pending actions whether it still
 * exists.
 */
#include "test_network.h"

#include <queue>

#include "test_system.h"

namespace net {

namespace {

std::chrono::nanoseconds ToDuration(double seconds) {
  return std::chrono::duration_cast<std::chrono::nanoseconds>(std::chrono::duration<double>(seconds));
}

}  // namespace

/// A request, until its response has arrived.
struct TestNetwork::Exchange {
  HttpRequest request;
  core::CancellationToken token;
  core::CompletionSource<HttpResponse> response{};

  /// An aborted request doesn't arrive any more.
  bool IsAborted() const { return response.IsSet() || token.IsCancelled(); }

  void Fail(HttpFailure failure, std::string error) { response.Set({.failure = failure, .error = std::move(error)}); }

  void Respond(Reply reply) {
    // The handler of a delayed request runs when the response is due, and is skipped if the caller
    // has given up by then. What it returns replaces the whole reply, so isTruncated is checked
    // afterwards.
    if (reply.handleDelayedRequest) {
      if (IsAborted()) {
        return;
      }
      reply = reply.handleDelayedRequest();
    }
    if (reply.isTruncated) {
      Fail(HttpFailure::ConnectionFailed, "the response is incomplete");
    } else {
      response.Set({.status = reply.status, .headers = std::move(reply.headers), .body = std::move(reply.body)});
    }
  }
};

class TestNetwork::Client final : public HttpClient {
 public:
  Client(TestNetwork* network, HttpSettings settings) : _network(*network), _settings(std::move(settings)) {}

  core::Task<HttpResponse> Send(HttpRequest request, const core::CancellationToken& token) override {
    request.headers.insert(request.headers.begin(), _settings.headers.begin(), _settings.headers.end());
    auto exchange = std::make_shared<Exchange>(std::move(request), token);
    // Both actions own the exchange and neither refers to this client, so the client may end
    // before them. The timeout stays queued after a response, so Set can be called twice on one
    // exchange.
    _network.RunLater(_network.GetLatency(), [&network = _network, exchange] { network.Deliver(exchange); });
    _network.RunLater(_settings.timeoutSeconds,
                      [exchange] { exchange->Fail(HttpFailure::Timeout, "there is no response"); });
    return exchange->response.Wait(token);
  }

 private:
  TestNetwork& _network;
  const HttpSettings _settings;
};

/// Both ends of a hub connection.
class TestNetwork::Socket final : public HubSocket, public HubPeer, public std::enable_shared_from_this<Socket> {
 public:
  Socket(TestNetwork& network, const HubSettings& settings, std::string token)
      : _network(network), _url(settings.url), _serverTimeoutSeconds(settings.serverTimeoutSeconds) {
    _token = std::move(token);
  }

  // Must run after the constructor, because Transmit calls shared_from_this, which needs an owning
  // shared_ptr. As the first entry in the queue it fills _hub before a message from Send arrives.
  void Connect() {
    Transmit([this] {
      TestServer* server = _network.FindServer(_url);
      if (server && server->_routes->hubs.contains(_url.target)) {
        // This pointer shares ownership with the routes but points to the handlers of one hub, so
        // the weak _hub expires together with the routes.
        _hub = std::shared_ptr<const HubHandlers>(server->_routes, &server->_routes->hubs.at(_url.target));
        server->_sockets.push_back(weak_from_this());
        PassToServer({.Type = HubMessageType::Handshake});
      } else {
        End("there is no hub");
      }
    });
  }

  std::vector<json::Result<HubMessage>> TakeMessages() override { return std::exchange(_receivedMessages, {}); }

  void Send(const HubMessage& message) override {
    Transmit([this, message] { PassToServer(message); });
  }

  void SendText(std::string text) override {
    if (_isMuted) {
      return;
    }
    Transmit([this, text = std::move(text)] {
      _receivedText += text;
      // A text can hold a part of a message or several messages. With | as the separator, "a|b"
      // and then "c|" give the messages "a" and "bc".
      for (std::size_t end = 0; (end = _receivedText.find(HubSeparator)) != text.npos;) {
        PassToClient(json::FromText<HubMessage>(_receivedText.substr(0, end), HubProtocol));
        _receivedText.erase(0, end + 1);
      }
    });
  }

  void Close() override {
    Transmit([this] { End("closed"); });
  }

  void Drop() override {
    Transmit([this] { End("dropped"); });
  }

  void Mute() override {
    _isMuted = true;
    // The time counts from this call. Texts that are already in transit still arrive.
    _network.RunLater(_serverTimeoutSeconds, [self = shared_from_this()] { self->End("nothing was heard in time"); });
  }

  void OnServerStopped() {
    // The routes still exist while the destructor of the server runs, so without the reset End
    // would pass the close message to the handlers of the stopping server.
    _hub.reset();
    End("the server has stopped");
  }

 private:
  /// Calls `deliver` when the message arrives. A connection keeps the order of its messages.
  void Transmit(std::function<void()> deliver) {
    // Each timer delivers the oldest entry, not the one it was started for. If A gets 0.03 s and
    // B, sent right after it, 0.01 s, then A arrives after 0.01 s and B after 0.03 s. The timer
    // keeps the socket alive, so deliver may capture a plain this.
    _inTransit.push(std::move(deliver));
    _network.RunLater(_network.GetLatency(), [self = shared_from_this()] {
      std::function<void()> deliverNext = std::move(self->_inTransit.front());
      self->_inTransit.pop();
      deliverNext();
    });
  }

  void PassToServer(const HubMessage& message) {
    std::shared_ptr<const HubHandlers> hub = _hub.lock();
    if (hub && !_isClosed) {
      hub->Handle(shared_from_this(), {.value = message, .error = {}});
    }
  }

  void PassToClient(json::Result<HubMessage> message) {
    if (!_isClosed) {
      _receivedMessages.push_back(std::move(message));
    }
  }

  // Tells both ends, and sets the flag last because both Pass methods drop messages once it is
  // set. A second call therefore has no effect, and the first reason stands.
  void End(const std::string& reason) {
    HubMessage closeMessage{.Type = HubMessageType::Close, .Error = reason, .AllowReconnect = true};
    PassToServer(closeMessage);
    PassToClient({.value = closeMessage, .error = {}});
    _isClosed = true;
  }

  TestNetwork& _network;
  const Address _url;
  const double _serverTimeoutSeconds;
  std::weak_ptr<const HubHandlers> _hub;
  std::queue<std::function<void()>> _inTransit;             // delivers the messages in both directions
  std::string _receivedText;                                // by the client, until the message is complete
  std::vector<json::Result<HubMessage>> _receivedMessages;  // by the client
  bool _isMuted = false;
  bool _isClosed = false;
};

class TestNetwork::Connector final : public HubConnector {
 public:
  explicit Connector(TestNetwork* network) : _network(*network) {}

  std::shared_ptr<HubSocket> Connect(const HubSettings& settings, std::string token) override {
    auto socket = std::make_shared<Socket>(_network, settings, std::move(token));
    socket->Connect();
    return socket;
  }

 private:
  TestNetwork& _network;
};

void TestNetwork::Register(core::Scope& scope, const HttpSettings& settings) {
  scope.Singleton<Client>(this, settings).As<HttpClient>();
  scope.Singleton<Connector>(this).As<HubConnector>();
}

void TestNetwork::RunLater(double seconds, std::function<void()> action) {
  _actions.emplace(TestSystem::Get().Uptime() + ToDuration(seconds), std::move(action));
}

void TestNetwork::Advance(double seconds) {
  TestSystem& system = TestSystem::Get();
  std::chrono::nanoseconds end = system.Uptime() + ToDuration(seconds);
  // Looks at the queue afresh each time, because an action can add others that are due before the
  // end. With a latency of 0.02 s each way and no delay, Advance(0.05) delivers a request at 0.02
  // and its response at 0.04.
  while (!_actions.empty() && _actions.begin()->first <= end) {
    auto action = _actions.extract(_actions.begin());
    // The clock stands at the due time while the action runs, so that RunLater counts from there.
    // The max keeps it from going back if the action is overdue.
    system.AdvanceTo(std::max(system.Uptime(), action.key()));
    action.mapped()();
  }
  system.AdvanceTo(end);
}

/// Responses arrive in the tick, as from the real network. So their callers resume after all hub messages of the frame.
void TestNetwork::AdvanceWith(core::Loop& loop) {
  auto untilEnd = std::make_shared<core::Gate>();
  loop.Input.Add(untilEnd, [&loop] { loop.WaitForJobs(); });
  loop.Tick.Add(untilEnd, [this, &loop] { Advance(loop.RealTime.Delta()); });
}

void TestNetwork::Deliver(const std::shared_ptr<Exchange>& exchange) {
  if (exchange->IsAborted()) {
    return;
  }
  HttpRequest& request = exchange->request;
  TestServer* server = nullptr;
  try {
    Address url(request.url);
    server = FindServer(url);
    request.url = url.target;
  } catch (const std::invalid_argument& exception) {
    exchange->Fail(HttpFailure::Malformed, exception.what());
    return;
  }
  if (!server) {
    exchange->Fail(HttpFailure::NoConnection, "there is no server");
    return;
  }
  if (!request.content) {
    request.content.emplace(HttpContent{.type = ""});
  } else if (request.content->uploadProgress) {
    *request.content->uploadProgress = 1;
  }
  Reply reply = server->Handle(request);
  double delay = reply.delay + GetLatency();
  // The server has handled the request by now, but if it ends before the response is due, the
  // caller gets a failure instead.
  auto respond = [exchange, reply = std::move(reply), routes = std::weak_ptr(server->_routes)] {
    if (routes.expired()) {
      exchange->Fail(HttpFailure::ConnectionFailed, "the server has stopped");
    } else {
      exchange->Respond(reply);
    }
  };
  RunLater(delay, std::move(respond));
}

TestServer* TestNetwork::FindServer(const Address& address) const {
  auto server = _servers.find(address.port);
  return server == _servers.end() || address.host != "localhost" ? nullptr : server->second;
}

TestServer::TestServer(TestNetwork& network, Routes routes, std::uint16_t port)
    : _network(network),
      _port(port ? port : ++network._lastPort),
      _routes(std::make_shared<Routes>(std::move(routes))) {
  _network._servers[std::to_string(_port)] = this;
  if (_routes->onStart) {
    _routes->onStart(Url(""));
  }
  if (_routes->onTick) {
    Tick();
  }
}

void TestServer::Tick() {
  constexpr double TickSeconds = 0.1;
  _routes->onTick(TickSeconds);
  // The action can outlast the server, so it checks the routes before it uses this.
  _network.RunLater(TickSeconds, [this, routes = std::weak_ptr(_routes)] {
    if (!routes.expired()) {
      Tick();
    }
  });
}

TestServer::~TestServer() {
  _network._servers.erase(std::to_string(_port));
  for (const std::weak_ptr<TestNetwork::Socket>& reference : _sockets) {
    if (auto socket = reference.lock()) {
      socket->OnServerStopped();
    }
  }
}

}  // namespace net
