/*
 * Runs a server on the loopback interface that speaks HTTPS, hub connections over WebSocket and,
 * for browsers, plain HTTP. One thread runs the accept loop, the ticks and all connections as
 * coroutines, so the handlers in Routes need no locks among themselves, but a handler that blocks
 * stalls everything. Serve takes a connection through TLS detection and handshake, then answers
 * requests in a loop until the connection ends or an upgrade hands the stream over to a
 * ServerChannel. The server must stop its thread before it releases the routes, because
 * connections refer to them.
 */
#include "server.h"

#include <atomic>
#include <boost/asio/as_tuple.hpp>
#include <boost/asio/co_spawn.hpp>
#include <boost/asio/detached.hpp>
#include <boost/asio/io_context.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/use_awaitable.hpp>
#include <boost/beast/http.hpp>
#include <thread>

#include "engine/core/log.h"
#include "engine/net/hub_channel.h"

namespace net {

namespace {

namespace http = beast::http;

constexpr auto UseAwaitable = asio::use_awaitable;
// 32 MiB. A larger body makes the read in Serve fail, which ends the connection.
constexpr std::size_t RequestLimit = 32 << 20;
constexpr std::size_t HubMessageLimit = 1 << 20;
constexpr std::chrono::seconds HandshakeTimeout{10};
constexpr std::chrono::milliseconds TickInterval{100};
constexpr std::chrono::milliseconds AcceptRetryDelay{100};  // after a failure, such as too many open connections

using Request = http::request<http::string_body>;

/// Returns true if the client has reset the connection. Unlike a normal close, a reset also cancels requests that are
/// still on their way.
bool IsReset(asio::ip::tcp::socket& socket) {
  int error = 0;
  socklen_t size = sizeof error;
  // Reading SO_ERROR also clears it, so a second call wouldn't report the same reset again.
  getsockopt(socket.native_handle(), SOL_SOCKET, SO_ERROR, &error, &size);
  return error != 0;
}

std::string PathOf(const Request& request) {
  std::string_view target = request.target();
  // Without a query, find returns npos and the whole target is kept. "/a?b=1" becomes "/a".
  return std::string(target.substr(0, target.find('?')));
}

http::response<http::string_body> MakeResponse(const Request& request, Reply reply) {
  http::response<http::string_body> response(static_cast<http::status>(reply.status), request.version());
  for (const auto& [name, value] : reply.headers) {
    // Unlike set, insert keeps earlier headers of the same name, so a reply can repeat a header.
    response.insert(name, value);
  }
  std::size_t missingBytes = reply.isTruncated ? 1 : 0;  // simulates a fault: announced, but never sent
  response.keep_alive(request.keep_alive());
  // Needs the size before the body is moved away below. A truncated reply of 10 bytes announces
  // 11, so the client waits for one more until Serve closes the connection.
  response.content_length(reply.body.size() + missingBytes);
  response.body() = std::move(reply.body);
  return response;
}

// The server's end of a hub connection. It must be owned by a shared_ptr, because OnMessage calls
// shared_from_this, and the hub handlers must outlive it.
class ServerChannel final : public HubChannel, public HubPeer {
 public:
  ServerChannel(TlsStream stream, Request request, const HubHandlers& hub)
      : HubChannel(WebSocket(std::move(stream)), {.connectTimeoutSeconds = 10,
                                                  .messageTimeoutSeconds = hub.clientTimeoutSeconds,
                                                  .pingIntervalSeconds = hub.pingIntervalSeconds,
                                                  .maxMessageBytes = HubMessageLimit}),
        _request(std::move(request)),
        _hub(hub) {
    std::string_view authorization = _request[http::field::authorization];
    // In "Bearer abc", the space is at 6 and the token starts at 7. Without a space, npos + 1
    // wraps to 0 and the whole value is the token.
    _token = authorization.substr(authorization.find(' ') + 1);  // follows "Bearer"
  }

  void Begin() { Start(Accept()); }

  void SendText(std::string text) override {
    if (!_isMuted) {
      HubChannel::SendText(std::move(text));
    }
  }
  void Close() override { HubChannel::Close(); }
  void Drop() override { HubChannel::Drop(); }
  // Makes the server fall silent while the connection stays open: later messages are dropped
  // without an error, and pings stop. There is no way back.
  void Mute() override {
    _isMuted = true;
    HubChannel::StopPinging();
  }

 private:
  asio::awaitable<void> Accept() { co_await _socket.async_accept(_request, UseAwaitable); }

  void OnMessage(json::Result<HubMessage> message) override {
    _hub.Handle(std::static_pointer_cast<ServerChannel>(shared_from_this()), std::move(message));
  }

  // A member rather than a local variable, because async_accept refers to it until the WebSocket
  // handshake is complete.
  Request _request;
  const HubHandlers& _hub;
  std::atomic<bool> _isMuted = false;
};

}  // namespace

// An unreadable message ends the connection, and pings need no answer. A handshake is answered
// first and reaches onMessage only if it is accepted, so onMessage can already send messages to
// the client then.
void HubHandlers::Handle(const std::shared_ptr<HubPeer>& client, json::Result<HubMessage> message) const {
  if (!message) {
    client->Close();
    return;
  }
  if (message->Type == HubMessageType::Ping) {
    return;
  }
  if (message->Type == HubMessageType::Handshake) {
    std::string rejectionReason = getRejectionReason(*client);
    bool isAccepted = rejectionReason.empty();
    std::string response = isAccepted ? "{}" : R"({"error":)" + json::ToText(rejectionReason, HubProtocol) + '}';
    client->SendText(response + HubSeparator);
    if (!isAccepted) {
      client->Close();
      return;
    }
  }
  try {
    onMessage(client, *message);  // also for an accepted handshake
  } catch (const std::exception& exception) {
    // Only a call with an id can be answered, so the client learns of the error through it.
    // Without an id, the exception is dropped.
    if (message->InvocationId) {
      client->SendText(Serialize(
          {.Type = HubMessageType::Completion, .InvocationId = message->InvocationId, .Error = exception.what()}));
    }
  }
}

// The query is ignored when choosing a handler, but the handler still sees it in the URL. The
// method isn't part of the key either. An exception becomes a reply with status 500 and its text
// as the body.
Reply Routes::Handle(const HttpRequest& request) const {
  auto entry = handlers.find(request.url.substr(0, request.url.find('?')));
  try {
    return (entry == handlers.end() ? defaultHandler : entry->second)(request);
  } catch (const std::exception& exception) {
    return {.status = 500, .body = exception.what()};
  }
}

struct Server::Context {
  Context(Routes initialRoutes, const Identity& identity, std::uint16_t port);

  asio::awaitable<void> Accept();
  asio::awaitable<void> Serve(asio::ip::tcp::socket socket);
  asio::awaitable<void> ServePage(beast::tcp_stream& browser, beast::flat_buffer& buffer) const;
  asio::awaitable<void> RunTicks();
  const HubHandlers* FindHub(const Request& request) const;  // null unless the request opens a hub connection
  Reply Handle(const Request& request) const;

  Routes routes;
  asio::io_context io{1};
  asio::ssl::context tls{asio::ssl::context::tls_server};
  asio::ip::tcp::acceptor acceptor;
  std::jthread thread;
};

// The acceptor listens as soon as it is constructed, so a port in use throws here, and early
// clients wait in the backlog. The spawned coroutines don't run until the thread calls io.run.
Server::Context::Context(Routes initialRoutes, const Identity& identity, std::uint16_t port)
    : routes(std::move(initialRoutes)), acceptor(io, {asio::ip::address_v4::loopback(), port}) {
  tls.use_certificate_chain(asio::buffer(identity.certificate));
  tls.use_private_key(asio::buffer(identity.key), asio::ssl::context::pem);
  asio::co_spawn(io, Accept(), asio::detached);
  if (routes.onTick) {
    asio::co_spawn(io, RunTicks(), asio::detached);
  }
}

asio::awaitable<void> Server::Context::Accept() {
  while (true) {
    // as_tuple returns the error as a value. An exception would end this loop, and detached would
    // hide that no more clients are accepted.
    auto [error, socket] = co_await acceptor.async_accept(asio::as_tuple(UseAwaitable));
    if (error) {
      co_await asio::steady_timer(io, AcceptRetryDelay).async_wait(UseAwaitable);
    } else {
      asio::co_spawn(io, Serve(std::move(socket)), asio::detached);  // ignores the exception when the client leaves
    }
  }
}

asio::awaitable<void> Server::Context::RunTicks() {
  using Clock = std::chrono::steady_clock;
  asio::steady_timer timer(io);
  Clock::time_point lastTick = Clock::now();
  while (true) {
    // Starts the interval before the handler runs, so its duration counts. After a handler of 30
    // ms, the wait is about 70 ms; after one of 250 ms, the next tick follows at once and gets
    // about 0.25 seconds.
    timer.expires_after(TickInterval);
    Clock::time_point now = Clock::now();
    std::chrono::duration<double> elapsed = now - lastTick;
    lastTick = now;
    try {
      routes.onTick(elapsed.count());
    } catch (...) {
      core::LogException(std::current_exception());
    }
    co_await timer.async_wait(UseAwaitable);
  }
}

const HubHandlers* Server::Context::FindHub(const Request& request) const {
  if (!beast::websocket::is_upgrade(request)) {
    return nullptr;
  }
  auto hub = routes.hubs.find(PathOf(request));
  // An upgrade to an unknown path also gives null, and is then answered like an ordinary request.
  return hub == routes.hubs.end() ? nullptr : &hub->second;
}

asio::awaitable<void> Server::Context::Serve(asio::ip::tcp::socket socket) {
  socket.set_option(asio::ip::tcp::no_delay(true));
  TlsStream stream(std::move(socket), tls);
  beast::flat_buffer buffer;
  // This deadline isn't renewed, so it covers detection together with the TLS handshake, or with
  // the whole exchange in ServePage.
  beast::get_lowest_layer(stream).expires_after(HandshakeTimeout);
  bool isEncrypted = co_await beast::async_detect_ssl(stream.next_layer(), buffer, UseAwaitable);
  if (!isEncrypted) {  // from a browser, which doesn't trust the certificate
    co_return co_await ServePage(stream.next_layer(), buffer);
  }
  // async_detect_ssl has already read the beginning of the handshake into the buffer.
  buffer.consume(co_await stream.async_handshake(asio::ssl::stream_base::server, buffer.data(), UseAwaitable));
  // Clients may stay idle between requests, and a hub connection has its own timeouts.
  beast::get_lowest_layer(stream).expires_never();
  bool isKeptAlive = true;
  while (isKeptAlive) {
    // A parser can read only one message. The buffer outlives it, because it may already hold the
    // start of the next request.
    http::request_parser<http::string_body> parser;
    parser.body_limit(RequestLimit);
    co_await http::async_read(stream, buffer, parser, UseAwaitable);
    Request request = parser.release();
    if (const HubHandlers* hub = FindHub(request)) {
      std::make_shared<ServerChannel>(std::move(stream), std::move(request), *hub)->Begin();
      co_return;
    }
    Reply reply = Handle(request);
    // The delay is in seconds: 0.25 becomes 250,000 microseconds. Other connections are served
    // meanwhile.
    std::chrono::microseconds delay(static_cast<long>(reply.delay * 1e6));
    co_await asio::steady_timer(io, delay).async_wait(UseAwaitable);
    if (reply.handleDelayedRequest) {  // simulates that the request arrives only now
      bool isRequestCancelled = IsReset(beast::get_lowest_layer(stream).socket());
      if (isRequestCancelled) {
        co_return;
      }
      // Replaces the whole reply, including isTruncated. A delay in the new reply has no effect.
      reply = reply.handleDelayedRequest();
    }
    // Must come before the reply is moved. Closing after a truncated reply is what shows the
    // client that the missing byte won't come.
    isKeptAlive = request.keep_alive() && !reply.isTruncated;
    http::response<http::string_body> response = MakeResponse(request, std::move(reply));
    co_await http::async_write(stream, response, UseAwaitable);
  }
}

// Answers a single request without encryption; the connection closes when Serve returns. The
// buffer must be the one used for detection, because it already holds the first bytes of the
// request.
asio::awaitable<void> Server::Context::ServePage(beast::tcp_stream& browser, beast::flat_buffer& buffer) const {
  Request request;
  co_await http::async_read(browser, buffer, request, UseAwaitable);
  auto page = routes.pages.find(PathOf(request));
  http::response<http::string_body> response(http::status::not_found, request.version());
  if (page != routes.pages.end()) {
    response.result(http::status::ok);
    bool isPicture = page->first.ends_with(".svg");
    response.insert(http::field::content_type, isPicture ? "image/svg+xml" : "text/html; charset=utf-8");
    response.body() = page->second();
  }
  response.keep_alive(false);
  // Sets the content length from the body, so the body must be complete by now.
  response.prepare_payload();
  co_await http::async_write(browser, response, UseAwaitable);
}

Reply Server::Context::Handle(const Request& request) const {
  HttpRequest httpRequest{.url = request.target(), .method = request.method_string()};
  for (const auto& header : request) {
    httpRequest.headers.emplace_back(header.name_string(), header.value());
  }
  httpRequest.content = {.bytes = request.body(), .type = request[http::field::content_type]};
  return routes.Handle(httpRequest);
}

Server::Server(Routes routes, const Identity& identity, std::uint16_t port)
    : _context(std::make_unique<Context>(std::move(routes), identity, port)) {
  // The URL is computed before the thread starts. onStart runs on the server's thread ahead of
  // io.run, so clients get no answer until it returns, and an exception from it would terminate
  // the program.
  _context->thread = std::jthread([this, url = Url("")] {
    if (_context->routes.onStart) {
      _context->routes.onStart(url);
    }
    _context->io.run();
  });
}

Server::~Server() {
  _context->io.stop();
  // The current handler finishes first. Must not be reached on the server's own thread, which
  // can't join itself.
  _context->thread.join();
  _context->routes = {};  // first, because the functions may hold connections, which need the context
}

// Asks the socket, so this is the real port even if the server was created with port 0 and the
// system chose one.
std::uint16_t Server::Port() const { return _context->acceptor.local_endpoint().port(); }

std::string Server::Url(const std::string& path) const { return "https://localhost:" + std::to_string(Port()) + path; }

}  // namespace net
