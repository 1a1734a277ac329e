#pragma once

#include <unordered_map>

#include "api.h"
#include "engine/net/hub_message.h"

namespace service {

/// A client that is connected to a hub.
struct Client {
  std::shared_ptr<net::HubPeer> peer;
  Claims owner;
  std::string topic{};  // what the client has subscribed to, for example a list of tables
};

/// A hub with its connected clients and the methods that they can call.
class Hub {
 public:
  /// If `hasOneClientPerPlayer` is true, a player's new client replaces the previous one.
  Hub(std::string path, Api& api, Sessions& sessions, bool hasOneClientPerPlayer)
      : path(std::move(path)), _api(api), _sessions(sessions), _hasOneClientPerPlayer(hasOneClientPerPlayer) {}

  const std::string path;

  net::HubHandlers MakeHandlers();

  /// Called when a client has connected.
  std::function<void(Client& client)> OnJoined;

  /// Called when a player's last client has disconnected.
  std::function<void(std::int64_t player)> OnLeft;

  /// Registers a method that clients can call. The handler gets the Client and the arguments. Its return value or
  /// exception is sent as the response.
  template <class Handler>
  void On(const std::string& method, Handler handler) {
    Register(method, std::function(std::move(handler)));
  }

  using Predicate = std::function<bool(const Client&)>;
  static bool Everybody(const Client&) { return true; }
  static Predicate SubscribedTo(const std::string& topic);

  std::vector<Client*> Find(const Predicate& predicate);
  std::vector<Client*> Find(std::int64_t player);
  std::set<std::string> Topics() const;

  /// Passed to client methods that have a parameter, but ignore its value.
  static constexpr int NoData = 0;

  /// Calls a method on all matching clients. `recipients` is a predicate or a player id. Returns false if none match.
  template <class Recipients, class... Args>
  bool Call(const Recipients& recipients, std::string method, const Args&... arguments) {
    std::vector<Client*> clients = Find(recipients);
    if (!clients.empty()) {
      Send(clients, {.Type = net::HubMessageType::Invocation,
                     .Target = std::move(method),
                     .Arguments = net::WriteArguments(arguments...)});
    }
    return !clients.empty();
  }

 private:
  using Method = std::function<void(Client&, const net::HubMessage&)>;

  template <class Result, class... Args>
  void Register(const std::string& method, std::function<Result(Client&, Args...)> handler) {
    _methods[method] = [handler = std::move(handler)](Client& client, const net::HubMessage& message) {
      using Arguments = net::HubArguments<std::remove_cvref_t<Args>...>;
      auto arguments = json::FromText<Arguments>(message.Arguments.text, json::HubPayloads);
      if (!arguments) {
        throw std::runtime_error(arguments.error);
      }
      auto run = [&](const auto&... values) { return handler(client, values...); };
      if constexpr (std::is_void_v<Result>) {
        std::apply(run, arguments->values);
        SendResult(client, message, json::Raw());
      } else {
        SendResult(client, message, std::apply(run, arguments->values));
      }
    };
  }

  template <class Result>
  static void SendResult(Client& client, const net::HubMessage& message, const Result& result) {
    if (message.InvocationId) {
      client.peer->SendResult(message, result);
    }
  }

  static void Send(const std::vector<Client*>& clients, const net::HubMessage& message);
  std::string GetRejectionReason(const net::HubPeer& peer);
  void OnMessage(const std::shared_ptr<net::HubPeer>& peer, const net::HubMessage& message);
  void ReplaceOlderClients(const Claims& owner);
  void Join(const std::shared_ptr<net::HubPeer>& peer);
  void Leave(net::HubPeer* peer);

  Api& _api;
  Sessions& _sessions;
  bool _hasOneClientPerPlayer;
  std::map<std::string, Method> _methods;
  std::map<net::HubPeer*, Client> _clients;
  std::unordered_multimap<std::int64_t, Client*> _clientsByPlayer;
};

}  // namespace service
