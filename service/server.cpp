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
#include "engine/net/wire.h"

namespace net {

namespace {

namespace http = beast::http;

constexpr auto Awaited = asio::use_awaitable;
constexpr std::size_t RequestLimit = 32 << 20;
constexpr std::size_t HubMessageLimit = 1 << 20;
constexpr std::chrono::seconds GreetingLimit{10};
constexpr std::chrono::milliseconds Tick{100};

using Request = http::request<http::string_body>;

/// Whether the client has dropped the connection with all that was still on its way, and has not just ended it.
bool IsDropped(asio::ip::tcp::socket& socket) {
  int error = 0;
  socklen_t size = sizeof error;
  getsockopt(socket.native_handle(), SOL_SOCKET, SO_ERROR, &error, &size);
  return error;
}

std::string PathOf(const Request& request) {
  std::string_view target = request.target();
  return std::string(target.substr(0, target.find('?')));
}

class ServerWire final : public Wire, public HubPeer {
 public:
  ServerWire(TlsStream stream, Request request, const Hub& hub)
      : Wire(WebSocket(std::move(stream)),
             {.opening = 10, .silence = hub.clientTimeout, .ownSilence = hub.pingInterval, .message = HubMessageLimit}),
        _request(std::move(request)),
        _hub(hub) {
    std::string_view authorization = _request[http::field::authorization];
    _token = authorization.substr(authorization.find(' ') + 1);
  }

  void Begin() { Start(Accept()); }

  void Say(std::string text) override {
    if (!_isHushed) {
      Wire::Say(std::move(text));
    }
  }
  void Close() override { Wire::Close(); }
  void Drop() override { Wire::Drop(); }
  void Hush() override {
    _isHushed = true;
    Wire::StopPinging();
  }

 private:
  asio::awaitable<void> Accept() { co_await _socket.async_accept(_request, Awaited); }

  void Hear(json::Result<HubMessage> message) override {
    if (!message) {
      Close();
    } else if (message->Type == HubMessageType::Handshake) {
      Greet(*message, _hub.open(*this));
    } else if (message->Type != HubMessageType::Ping) {
      Pass(*message);
    }
  }

  void Greet(const HubMessage& handshake, const std::string& refusal) {
    if (refusal.empty()) {
      Say("{}" + std::string(1, HubSeparator));
      Pass(handshake);
    } else {
      Say(R"({"error":)" + json::ToText(refusal, HubProtocol) + '}' + HubSeparator);
      Close();
    }
  }

  void Pass(const HubMessage& message) {
    try {
      _hub.hear(std::static_pointer_cast<ServerWire>(shared_from_this()), message);
    } catch (const std::exception& exception) {
      if (message.InvocationId) {
        Say(TextOf(
            {.Type = HubMessageType::Completion, .InvocationId = message.InvocationId, .Error = exception.what()}));
      }
    }
  }

  Request _request;
  const Hub& _hub;
  std::atomic<bool> _isHushed = false;
};

}  // namespace

struct Server::Context {
  Context(Routes routes, const Identity& identity, std::uint16_t port);

  asio::awaitable<void> Accept();
  asio::awaitable<void> Serve(asio::ip::tcp::socket socket);
  asio::awaitable<void> ShowPage(beast::tcp_stream& browser, beast::flat_buffer& buffer) const;
  asio::awaitable<void> RunTicks();
  Reply Answer(const Request& request) const;

  Routes routes;
  asio::io_context io{1};
  asio::ssl::context tls{asio::ssl::context::tls_server};
  asio::ip::tcp::acceptor acceptor;
  std::jthread thread;
};

Server::Context::Context(Routes given, const Identity& identity, std::uint16_t port)
    : routes(std::move(given)), acceptor(io, {asio::ip::address_v4::loopback(), port}) {
  tls.use_certificate_chain(asio::buffer(identity.certificate));
  tls.use_private_key(asio::buffer(identity.key), asio::ssl::context::pem);
  asio::co_spawn(io, Accept(), asio::detached);
  if (routes.tick) {
    asio::co_spawn(io, RunTicks(), asio::detached);
  }
}

asio::awaitable<void> Server::Context::Accept() {
  while (true) {
    auto [error, socket] = co_await acceptor.async_accept(asio::as_tuple(Awaited));
    if (error) {  // there are too many connections
      co_await asio::steady_timer(io, Tick).async_wait(Awaited);
    } else {
      asio::co_spawn(io, Serve(std::move(socket)), [](const std::exception_ptr&) {});
    }
  }
}

asio::awaitable<void> Server::Context::RunTicks() {
  for (asio::steady_timer timer(io);; co_await timer.async_wait(Awaited)) {
    timer.expires_after(Tick);
    try {
      routes.tick();
    } catch (...) {
      core::LogFailure(std::current_exception());
    }
  }
}

asio::awaitable<void> Server::Context::Serve(asio::ip::tcp::socket socket) {
  socket.set_option(asio::ip::tcp::no_delay(true));
  TlsStream stream(std::move(socket), tls);
  beast::flat_buffer buffer;
  beast::get_lowest_layer(stream).expires_after(GreetingLimit);
  if (!co_await beast::async_detect_ssl(stream.next_layer(), buffer, Awaited)) {
    co_return co_await ShowPage(stream.next_layer(), buffer);
  }
  buffer.consume(co_await stream.async_handshake(asio::ssl::stream_base::server, buffer.data(), Awaited));
  beast::get_lowest_layer(stream).expires_never();
  for (bool isKept = true; isKept;) {
    http::request_parser<http::string_body> parser;
    parser.body_limit(RequestLimit);
    co_await http::async_read(stream, buffer, parser, Awaited);
    Request request = parser.release();
    if (beast::websocket::is_upgrade(request)) {
      auto hub = routes.hubs.find(PathOf(request));
      if (hub != routes.hubs.end()) {
        std::make_shared<ServerWire>(std::move(stream), std::move(request), hub->second)->Begin();
        co_return;
      }
    }
    Reply reply = Answer(request);
    co_await asio::steady_timer(io, std::chrono::microseconds(static_cast<long>(reply.delay * 1e6)))
        .async_wait(Awaited);
    if (reply.onArrival) {
      if (IsDropped(beast::get_lowest_layer(stream).socket())) {
        co_return;
      }
      reply = reply.onArrival();
    }
    http::response<http::string_body> response(static_cast<http::status>(reply.status), request.version());
    for (const auto& [name, value] : reply.headers) {
      response.insert(name, value);
    }
    isKept = request.keep_alive() && !reply.isCut;
    response.keep_alive(request.keep_alive());
    response.content_length(reply.body.size() + reply.isCut);
    response.body() = std::move(reply.body);
    co_await http::async_write(stream, response, Awaited);
  }
}

asio::awaitable<void> Server::Context::ShowPage(beast::tcp_stream& browser, beast::flat_buffer& buffer) const {
  Request request;
  co_await http::async_read(browser, buffer, request, Awaited);
  auto page = routes.pages.find(PathOf(request));
  http::response<http::string_body> response(http::status::not_found, request.version());
  if (page != routes.pages.end()) {
    response.result(http::status::ok);
    bool isPicture = page->first.ends_with(".svg");
    response.insert(http::field::content_type, isPicture ? "image/svg+xml" : "text/html; charset=utf-8");
    response.body() = page->second();
  }
  response.keep_alive(false);
  response.prepare_payload();
  co_await http::async_write(browser, response, Awaited);
}

Reply Server::Context::Answer(const Request& request) const {
  auto known = routes.answers.find(PathOf(request));
  const auto& answer = known == routes.answers.end() ? routes.answerOthers : known->second;
  HttpRequest plain{.url = request.target(), .method = request.method_string()};
  for (const auto& header : request) {
    plain.headers.emplace_back(header.name_string(), header.value());
  }
  plain.content = {.bytes = request.body(), .type = request[http::field::content_type]};
  try {
    return answer(plain);
  } catch (const std::exception& exception) {
    return {.status = 500, .body = exception.what()};
  }
}

Server::Server(Routes routes, const Identity& identity, std::uint16_t port)
    : _context(std::make_unique<Context>(std::move(routes), identity, port)) {
  _context->thread = std::jthread([this, url = Url("")] {
    if (_context->routes.begin) {
      _context->routes.begin(url);
    }
    _context->io.run();
  });
}

Server::~Server() {
  _context->io.stop();
  _context->thread.join();
  Routes last = std::move(_context->routes);
}

std::uint16_t Server::Port() const { return _context->acceptor.local_endpoint().port(); }

std::string Server::Url(const std::string& path) const { return "https://localhost:" + std::to_string(Port()) + path; }

}  // namespace net
