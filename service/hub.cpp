#include "hub.h"

#include <algorithm>

namespace service {

net::HubHandlers Hub::MakeHandlers() {
  return {.getRejectionReason = [this](net::HubPeer& peer) -> std::string {
            if (std::optional<Fault> fault = _api.TakeFault(path); fault && fault->Status) {
              return "refused";
            }
            try {
              _sessions.Authenticate(peer.Token());
              return "";
            } catch (const ApiError& error) {
              return error.what();
            }
          },
          .onMessage = [this](const auto& peer, const net::HubMessage& message) { OnMessage(peer, message); }};
}

Hub::Predicate Hub::SubscribedTo(const std::string& topic) {
  return [topic](const Client& client) { return client.topic == topic; };
}

std::vector<Client*> Hub::Find(const Predicate& predicate) {
  std::vector<Client*> found;
  for (auto& [peer, client] : _clients) {
    if (predicate(client)) {
      found.push_back(&client);
    }
  }
  return found;
}

std::vector<Client*> Hub::Find(std::int64_t player) {
  std::vector<Client*> found;
  for (auto [client, end] = _clientsByPlayer.equal_range(player); client != end; ++client) {
    found.push_back(client->second);
  }
  return found;
}

std::set<std::string> Hub::Topics() const {
  std::set<std::string> topics;
  for (const auto& [peer, client] : _clients) {
    topics.insert(client.topic);
  }
  return topics;
}

void Hub::Send(const std::vector<Client*>& clients, const net::HubMessage& message) {
  std::string text = Serialize(message);
  for (Client* client : clients) {
    client->peer->SendText(text);
  }
}

void Hub::OnMessage(const std::shared_ptr<net::HubPeer>& peer, const net::HubMessage& message) {
  if (message.Type == net::HubMessageType::Handshake) {
    Join(peer);
  } else if (message.Type == net::HubMessageType::Close) {
    Leave(peer.get());
  } else if (message.Type == net::HubMessageType::Invocation) {
    auto method = _methods.find(message.Target.value_or(""));
    auto client = _clients.find(peer.get());
    if (method == _methods.end() || client == _clients.end()) {
      throw std::runtime_error("Unknown hub method '" + message.Target.value_or("") + "'");
    }
    method->second(client->second, message);
  }
}

void Hub::Leave(net::HubPeer* peer) {
  auto client = _clients.find(peer);
  if (client == _clients.end()) {
    return;
  }
  std::int64_t player = client->second.owner.Player;
  auto [first, end] = _clientsByPlayer.equal_range(player);
  _clientsByPlayer.erase(std::find(first, end, std::pair<const std::int64_t, Client*>(player, &client->second)));
  _clients.erase(client);
  if (OnLeft && Find(player).empty()) {
    OnLeft(player);
  }
}

void Hub::Join(const std::shared_ptr<net::HubPeer>& peer) {
  if (_clients.contains(peer.get())) {
    return;  // some clients send the handshake twice
  }
  Claims owner = _sessions.Authenticate(peer->Token());
  if (_isSingleClient) {
    for (Client* olderClient : Find(owner.Player)) {
      if (olderClient->owner.Session == owner.Session) {
        olderClient->peer->Close();  // the same client has reconnected
      } else {
        Send({olderClient}, {.Type = net::HubMessageType::Invocation,
                             .Target = "AnotherClientConnected",
                             .Arguments = net::WriteArguments(owner.Player)});
      }
    }
  }
  Client& client = _clients.emplace(peer.get(), Client{peer, owner}).first->second;
  _clientsByPlayer.emplace(owner.Player, &client);
  if (OnJoined) {
    OnJoined(client);
  }
}

}  // namespace service
