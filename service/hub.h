#pragma once

#include "api.h"
#include "engine/net/hub_message.h"

namespace service {

/// Somebody who is connected to a hub.
struct Client {
  std::shared_ptr<net::HubPeer> peer;
  Claims owner;
  std::string topic{};  // what the client wants to hear of
};

/// A hub: who is connected to it, and what they can ask for.
class Hub {
 public:
  /// With `isForOne` a player can use it with one client at a time: the newer one.
  Hub(std::string path, Api& api, Sessions& sessions, bool isForOne)
      : path(std::move(path)), _api(api), _sessions(sessions), _isForOne(isForOne) {}

  const std::string path;

  net::Hub ForServer();

  /// Runs when somebody has come.
  std::function<void(Client& client)> Joined;

  /// Runs when a player has no client here any more.
  std::function<void(std::int64_t player)> Left;

  /// Lets clients call a method. The handler gets the Client and the arguments; what it returns or throws is the
  /// answer.
  template <class Handler>
  void On(const std::string& method, Handler handler) {
    Put(method, std::function(std::move(handler)));
  }

  using Choice = std::function<bool(const Client&)>;
  static bool Everybody(const Client&) { return true; }
  static Choice OfTopic(const std::string& topic);

  std::vector<Client*> Find(const Choice& choice);
  std::vector<Client*> Find(std::int64_t player);
  std::set<std::string> Topics() const;

  /// Calls a method of some clients, or of those of a player. Tells whether there are any.
  template <class Whom, class... Args>
  bool Call(const Whom& whom, std::string method, const Args&... arguments) {
    std::vector<Client*> clients = Find(whom);
    if (!clients.empty()) {
      Say(clients, {.Type = net::HubMessageType::Invocation,
                    .Target = std::move(method),
                    .Arguments = net::WriteArguments(arguments...)});
    }
    return !clients.empty();
  }

 private:
  using Method = std::function<void(Client&, const net::HubMessage&)>;

  template <class Answer, class... Args>
  void Put(const std::string& method, std::function<Answer(Client&, Args...)> handler) {
    _methods[method] = [handler = std::move(handler)](Client& client, const net::HubMessage& message) {
      using Arguments = net::HubArguments<std::remove_cvref_t<Args>...>;
      auto arguments = json::FromText<Arguments>(message.Arguments.text, json::HubPayloads);
      if (!arguments) {
        throw std::runtime_error(arguments.error);
      }
      auto run = [&](const auto&... values) { return handler(client, values...); };
      if constexpr (std::is_void_v<Answer>) {
        std::apply(run, arguments->values);
        AnswerTo(client, message, json::Raw());
      } else {
        AnswerTo(client, message, std::apply(run, arguments->values));
      }
    };
  }

  template <class Result>
  static void AnswerTo(Client& client, const net::HubMessage& message, const Result& result) {
    if (message.InvocationId) {
      client.peer->Answer(message, result);
    }
  }

  static void Say(const std::vector<Client*>& clients, const net::HubMessage& message);
  void Hear(const std::shared_ptr<net::HubPeer>& peer, const net::HubMessage& message);
  void Join(const std::shared_ptr<net::HubPeer>& peer);
  void Leave(net::HubPeer* peer);

  Api& _api;
  Sessions& _sessions;
  bool _isForOne;
  std::map<std::string, Method> _methods;
  std::map<net::HubPeer*, Client> _clients;
  std::unordered_multimap<std::int64_t, Client*> _players;
};

}  // namespace service
