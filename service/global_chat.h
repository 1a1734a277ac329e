#pragma once

#include <deque>
#include <string>

#include "data/global_chat.h"
#include "engine/core/random.h"

namespace service {

struct Client;
struct Service;

/// What a moderator does to a player.
struct Moderation {
  std::int64_t PlayerId = 0;
  std::optional<int> Ban;  // in seconds; 0 lifts it, and -1 is for ever
  bool Hides = false;      // all that the player has said

  JSON(PlayerId, Ban, Hides)
};

/// The chat of all players. Who has played a few games and has linked the account may write there.
class GlobalChat {
 public:
  explicit GlobalChat(Service& service);

  void Join(Client& client);

  /// Refuses it where that is not allowed.
  void Say(std::int64_t player, data::GlobalChatMessagePayload payload);

  void Moderate(const Moderation& order);

  /// Lets those who are made up talk where somebody listens.
  void Tick(double seconds);

 private:
  void Chat(std::int64_t time);
  void Add(std::int64_t player, data::GlobalChatMessagePayload payload, std::int64_t time);
  std::vector<data::GlobalChatClientMessage> GetMessages() const;
  data::GlobalChatFullState GetState(std::int64_t player) const;

  Service& _service;
  core::Random _random;
  double _silence = 5;
  std::deque<std::string> _remarks;  // that were made last
};

}  // namespace service
