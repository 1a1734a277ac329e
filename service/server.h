#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <string>

#include "engine/net/http.h"
#include "engine/net/hub_message.h"
#include "identity.h"

namespace net {

struct Reply {
  int status = 200;
  std::string body{};
  HttpHeaders headers{};
  double delay = 0;          // in seconds
  bool isTruncated = false;  // closes the connection before sending the last byte

  /// Simulates a request that is slow to arrive. If this is set, the server waits for `delay`, then calls this function
  /// and sends the reply that it returns. If the client resets the connection in the meantime, the function is not
  /// called. A normal close doesn't prevent the call, because the request would still arrive.
  std::function<Reply()> handleDelayedRequest{};
};

/// The server's end of a hub connection.
class HubPeer {
 public:
  virtual ~HubPeer() = default;

  /// The access token that the client sent when connecting.
  const std::string& Token() const { return _token; }

  // These can be called from any thread.
  virtual void SendText(std::string text) = 0;
  virtual void Close() = 0;
  virtual void Drop() = 0;  // without a closing handshake
  virtual void Mute() = 0;  // stays connected, but stops sending

  template <class... Args>
  void Call(std::string method, const Args&... arguments) {
    SendText(Serialize(
        {.Type = HubMessageType::Invocation, .Target = std::move(method), .Arguments = WriteArguments(arguments...)}));
  }

  template <class Result>
  void SendResult(const HubMessage& call, const Result& result) {
    SendText(Serialize({.Type = HubMessageType::Completion,
                        .InvocationId = call.InvocationId,
                        .Result = {json::ToText(result, json::HubPayloads)}}));
  }

 protected:
  std::string _token;
};

struct HubHandlers {
  /// Handles a message from a client, and responds to it.
  void Handle(const std::shared_ptr<HubPeer>& client, json::Result<HubMessage> message) const;

  /// Returns the reason to reject a client, or an empty string to accept it.
  std::function<std::string(HubPeer&)> getRejectionReason = [](HubPeer&) { return ""; };

  /// Called with each message. A Handshake message means that the client has been accepted, and a Close message that it
  /// has disconnected. If the function throws, the client gets the error as the response to its call.
  std::function<void(const std::shared_ptr<HubPeer>& client, const HubMessage& message)> onMessage =
      [](const std::shared_ptr<HubPeer>&, const HubMessage&) {};

  double pingIntervalSeconds = 1.5;
  double clientTimeoutSeconds = 30;
};

struct Routes {
  Reply Handle(const HttpRequest& request) const;

  std::map<std::string, std::function<Reply(const HttpRequest&)>> handlers{};
  std::function<Reply(const HttpRequest&)> defaultHandler = [](const HttpRequest&) { return Reply{.status = 404}; };
  std::map<std::string, HubHandlers> hubs{};

  /// HTML pages and their SVG pictures, by path. They are served over plain HTTP, because browsers don't trust the
  /// certificate. All other requests need HTTPS.
  std::map<std::string, std::function<std::string()>> pages{};

  std::function<void(const std::string& url)> onStart{};  // called before any other function
  std::function<void(double seconds)> onTick{};           // called every 0.1 s, with the time since the last call
};

/// Serves HTTPS requests and hubs on a localhost port. All functions in `routes` run on the server's own thread. They
/// are destroyed before the connections, so they may store a HubPeer.
class Server {
 public:
  /// Port 0 picks a free port.
  explicit Server(Routes routes, const Identity& identity = MakeIdentity(), std::uint16_t port = 0);
  ~Server();

  std::uint16_t Port() const;
  std::string Url(const std::string& path) const;

 private:
  struct Context;

  std::unique_ptr<Context> _context;
};

}  // namespace net
