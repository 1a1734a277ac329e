/*
 * Tracks the clients connected to one hub and routes messages in both directions. A peer becomes a
 * client with its handshake, can then invoke the registered methods, and is forgotten when it
 * closes. Outgoing calls pick their recipients with Find and share one serialized text. Clients
 * live in _clients, while _clientsByPlayer holds pointers into it for lookups by player, so Join
 * and Leave must change both together.
 */
#include "hub.h"

#include <algorithm>

namespace service {

net::HubHandlers Hub::MakeHandlers() {
  return {.getRejectionReason = [this](const net::HubPeer& peer) { return GetRejectionReason(peer); },
          .onMessage = [this](const auto& peer, const net::HubMessage& message) { OnMessage(peer, message); }};
}

std::string Hub::GetRejectionReason(const net::HubPeer& peer) {
  std::optional<Fault> fault = _api.TakeSimulatedFault(path);
  bool isRejected = fault && fault->Status;  // other faults are used up, but only affect requests
  if (isRejected) {
    return "refused";
  }
  // Called just for its exception here. Join authenticates the token again to get the claims.
  try {
    _sessions.Authenticate(peer.Token());
  } catch (const ApiError& error) {
    return error.what();
  }
  return "";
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
  for (auto [entry, end] = _clientsByPlayer.equal_range(player); entry != end; ++entry) {
    found.push_back(entry->second);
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
    // A peer without a completed handshake has no entry in _clients, so its calls fail like calls
    // to unknown methods.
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
  // Copied first, because erasing the client destroys its owner data, and OnLeft still needs the
  // id.
  std::int64_t player = client->second.owner.Player;
  auto [begin, end] = _clientsByPlayer.equal_range(player);
  // The index entry goes first, while the client's address is still valid. Matching by address
  // keeps the player's other clients.
  _clientsByPlayer.erase(std::find_if(begin, end, [&](const auto& entry) { return entry.second == &client->second; }));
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
  // Must happen before the new client is added, or Find would return that one as an older client
  // too.
  if (_hasOneClientPerPlayer) {
    ReplaceOlderClients(owner);
  }
  // A std::map doesn't move its elements, so the index can keep this address until Leave erases
  // the client.
  Client& client = _clients.emplace(peer.get(), Client{peer, owner}).first->second;
  _clientsByPlayer.emplace(owner.Player, &client);
  if (OnJoined) {
    OnJoined(client);
  }
}

void Hub::ReplaceOlderClients(const Claims& owner) {
  for (Client* olderClient : Find(owner.Player)) {
    if (olderClient->owner.Session == owner.Session) {
      olderClient->peer->Close();  // the same client has reconnected
    } else {
      olderClient->peer->Call("AnotherClientConnected", owner.Player);  // this client then disconnects by itself
    }
  }
}

}  // namespace service
