#include "server.h"

#include <boost/asio/co_spawn.hpp>
#include <boost/asio/detached.hpp>
#include <boost/asio/io_context.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/use_awaitable.hpp>
#include <boost/beast/http.hpp>
#include <thread>

#include "engine/net/wire.h"

namespace net {

namespace {

namespace http = beast::http;

constexpr auto Awaited = asio::use_awaitable;
constexpr std::size_t RequestLimit = 32 << 20;

using Request = http::request<http::string_body>;

std::string PathOf(const Request& request) {
  std::string_view target = request.target();
  return std::string(target.substr(0, target.find('?')));
}

class ServerWire final : public Wire, public HubPeer {
 public:
  ServerWire(TlsStream stream, Request request, const Hub& hub)
      : Wire(WebSocket(std::move(stream)),
             {.opening = 10, .silence = hub.clientTimeout, .ownSilence = hub.pingInterval, .message = RequestLimit}),
        _request(std::move(request)),
        _hub(hub) {
    std::string_view authorization = _request[http::field::authorization];
    _token = authorization.substr(authorization.find(' ') + 1);
  }

  void Begin() { Start(Accept()); }

  void Say(std::string text) override { Wire::Say(std::move(text)); }
  void Close() override { Wire::Close(); }
  void Drop() override { Wire::Drop(); }

 private:
  asio::awaitable<void> Accept() { co_await _socket.async_accept(_request, Awaited); }

  void Hear(json::Result<HubMessage> message) override {
    if (!message) {
      Close();
    } else if (message->Type == HubMessageType::Handshake) {
      Greet(_hub.open(*this));
    } else if (message->Type != HubMessageType::Ping) {
      Pass(*message);
    }
  }

  void Greet(const std::string& refusal) {
    if (refusal.empty()) {
      Say("{}" + std::string(1, HubSeparator));
    } else {
      Say(R"({"error":)" + json::ToText(refusal, HubProtocol) + '}' + HubSeparator);
      Close();
    }
  }

  void Pass(const HubMessage& message) {
    try {
      _hub.hear(std::static_pointer_cast<ServerWire>(shared_from_this()), message);
    } catch (const std::exception& exception) {
      Say(TextOf(
          {.Type = HubMessageType::Completion, .InvocationId = message.InvocationId, .Error = exception.what()}));
    }
  }

  Request _request;
  const Hub& _hub;
};

}  // namespace

struct Server::Context {
  Context(Routes routes, const Identity& identity);

  asio::awaitable<void> Accept();
  asio::awaitable<void> Serve(asio::ip::tcp::socket socket);
  Reply Answer(const Request& request) const;

  Routes routes;
  asio::io_context io{1};
  asio::ssl::context tls{asio::ssl::context::tls_server};
  asio::ip::tcp::acceptor acceptor{io, {asio::ip::address_v4::loopback(), 0}};
  std::jthread thread;
};

Server::Context::Context(Routes given, const Identity& identity) : routes(std::move(given)) {
  tls.use_certificate_chain(asio::buffer(identity.certificate));
  tls.use_private_key(asio::buffer(identity.key), asio::ssl::context::pem);
  asio::co_spawn(io, Accept(), asio::detached);
  thread = std::jthread([this] { io.run(); });
}

asio::awaitable<void> Server::Context::Accept() {
  while (true) {
    asio::co_spawn(io, Serve(co_await acceptor.async_accept(Awaited)), [](const std::exception_ptr&) {});
  }
}

asio::awaitable<void> Server::Context::Serve(asio::ip::tcp::socket socket) {
  socket.set_option(asio::ip::tcp::no_delay(true));
  TlsStream stream(std::move(socket), tls);
  co_await stream.async_handshake(asio::ssl::stream_base::server, Awaited);
  beast::flat_buffer buffer;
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

Reply Server::Context::Answer(const Request& request) const {
  auto answer = routes.answers.find(PathOf(request));
  if (answer == routes.answers.end()) {
    return {.status = 404};
  }
  HttpRequest plain{.url = request.target(), .method = request.method_string()};
  for (const auto& header : request) {
    plain.headers.emplace_back(header.name_string(), header.value());
  }
  plain.content = {.bytes = request.body(), .type = request[http::field::content_type]};
  try {
    return answer->second(plain);
  } catch (const std::exception& exception) {
    return {.status = 500, .body = exception.what()};
  }
}

Server::Server(Routes routes, const Identity& identity)
    : _context(std::make_unique<Context>(std::move(routes), identity)) {}

Server::~Server() { _context->io.stop(); }

std::string Server::Url(const std::string& path) const {
  return "https://localhost:" + std::to_string(_context->acceptor.local_endpoint().port()) + path;
}

}  // namespace net
