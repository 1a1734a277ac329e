#include "hub.h"

#include <algorithm>

namespace service {

net::Hub Hub::ForServer() {
  return {.open = [this](net::HubPeer& peer) -> std::string {
            if (std::optional<Fault> fault = _api.TakeFault(path); fault && fault->Status) {
              return "refused";
            }
            try {
              _sessions.Check(peer.Token());
              return "";
            } catch (const Refusal& refusal) {
              return refusal.what();
            }
          },
          .hear = [this](const auto& peer, const net::HubMessage& message) { Hear(peer, message); }};
}

Hub::Choice Hub::OfTopic(const std::string& topic) {
  return [topic](const Client& client) { return client.topic == topic; };
}

std::vector<Client*> Hub::Find(const Choice& choice) {
  std::vector<Client*> found;
  for (auto& [peer, client] : _clients) {
    if (choice(client)) {
      found.push_back(&client);
    }
  }
  return found;
}

std::vector<Client*> Hub::Find(std::int64_t player) {
  std::vector<Client*> found;
  for (auto [client, end] = _players.equal_range(player); client != end; ++client) {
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

void Hub::Say(const std::vector<Client*>& clients, const net::HubMessage& message) {
  std::string text = TextOf(message);
  for (Client* client : clients) {
    client->peer->Say(text);
  }
}

void Hub::Hear(const std::shared_ptr<net::HubPeer>& peer, const net::HubMessage& message) {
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
  auto [first, end] = _players.equal_range(player);
  _players.erase(std::find(first, end, std::pair<const std::int64_t, Client*>(player, &client->second)));
  _clients.erase(client);
  if (Left && Find(player).empty()) {
    Left(player);
  }
}

void Hub::Join(const std::shared_ptr<net::HubPeer>& peer) {
  if (_clients.contains(peer.get())) {
    return;  // some greet twice
  }
  Claims owner = _sessions.Check(peer->Token());
  if (_isForOne) {
    for (Client* older : Find(owner.Player)) {
      if (older->owner.Session == owner.Session) {
        older->peer->Close();  // the same client has come back
      } else {
        Say({older}, {.Type = net::HubMessageType::Invocation,
                      .Target = "AnotherClientConnected",
                      .Arguments = net::WriteArguments(owner.Player)});
      }
    }
  }
  Client& client = _clients.emplace(peer.get(), Client{peer, owner}).first->second;
  _players.emplace(owner.Player, &client);
  if (Joined) {
    Joined(client);
  }
}

}  // namespace service
