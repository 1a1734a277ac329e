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
  double delay = 0;    // in seconds
  bool isCut = false;  // ends the connection before the last byte

  /// Gives the reply in place of this one if the request takes so long to arrive, unless the client has dropped it by
  /// then.
  std::function<Reply()> onArrival{};
};

/// The server's end of a hub connection.
class HubPeer {
 public:
  virtual ~HubPeer() = default;

  /// The token with which the client has come.
  const std::string& Token() const { return _token; }

  // for any thread
  virtual void Say(std::string text) = 0;
  virtual void Close() = 0;
  virtual void Drop() = 0;  // without a goodbye
  virtual void Hush() = 0;  // stays connected, but says nothing any more

  template <class... Args>
  void Call(std::string method, const Args&... arguments) {
    Say(TextOf(
        {.Type = HubMessageType::Invocation, .Target = std::move(method), .Arguments = WriteArguments(arguments...)}));
  }

  template <class Result>
  void Answer(const HubMessage& call, const Result& result) {
    Say(TextOf({.Type = HubMessageType::Completion,
                .InvocationId = call.InvocationId,
                .Result = {json::ToText(result, json::HubPayloads)}}));
  }

 protected:
  std::string _token;
};

struct Hub {
  /// Gives the reason to refuse a client, or an empty text.
  std::function<std::string(HubPeer&)> open = [](HubPeer&) { return ""; };

  /// Gets each message: the Handshake once the client is greeted, and a Close when it is gone. What it throws is the
  /// answer to the call.
  std::function<void(const std::shared_ptr<HubPeer>& client, const HubMessage& message)> hear =
      [](const std::shared_ptr<HubPeer>&, const HubMessage&) {};

  double pingInterval = 1.5;
  double clientTimeout = 30;
};

struct Routes {
  std::map<std::string, std::function<Reply(const HttpRequest&)>> answers{};
  std::function<Reply(const HttpRequest&)> answerOthers = [](const HttpRequest&) { return Reply{.status = 404}; };
  std::map<std::string, Hub> hubs{};

  /// In HTML, by their paths. Browsers don't know the certificate, so they get these over http, and nothing else.
  std::map<std::string, std::function<std::string()>> pages{};

  std::function<void(const std::string& url)> begin{};  // runs before all others
  std::function<void()> tick{};                         // runs ten times a second
};

/// Answers over https and as a hub, on a port of this machine, which no other machine can reach. All functions of its
/// routes run on its one thread. They are let go before the connections, so they may keep what belongs to those.
class Server {
 public:
  /// Port 0 stands for any that is free.
  explicit Server(Routes routes, const Identity& identity = MakeIdentity(), std::uint16_t port = 0);
  ~Server();

  std::uint16_t Port() const;
  std::string Url(const std::string& path) const;

 private:
  struct Context;

  std::unique_ptr<Context> _context;
};

}  // namespace net
