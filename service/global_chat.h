#pragma once

#include <deque>
#include <string>

#include "data/global_chat.h"
#include "engine/core/random.h"

namespace service {

struct Client;
struct Service;

/// A moderator's action against a player.
struct Moderation {
  std::int64_t PlayerId = 0;
  std::optional<int> Ban;      // in seconds; 0 lifts the ban, and -1 is permanent
  bool HidesMessages = false;  // hides all of the player's messages

  JSON(PlayerId, Ban, Named("hides", HidesMessages))
};

/// The chat shared by all players. Players must have played a few games and linked their account to a sign-in provider
/// before they can post messages.
class GlobalChat {
 public:
  explicit GlobalChat(Service& service);

  void Join(Client& client);

  /// Must be called when a player has one more game, because that can unlock the chat.
  void OnGameCounted(std::int64_t player);

  /// Throws ApiError if the player isn't allowed to write at the moment.
  void Send(std::int64_t player, data::GlobalChatMessagePayload payload);

  void Moderate(const Moderation& action);

  /// Makes bots post messages from time to time while players have the chat open.
  void Tick(double seconds);

 private:
  void HideMessages(std::int64_t player);
  void Ban(std::int64_t player, int seconds);  // permanently if `seconds` is negative
  void LiftBan(std::int64_t player);
  std::int64_t PickBot();
  void SendBotMessage(std::int64_t bot, std::int64_t time);
  std::string PickNewRemark(const std::string& botName);
  void Add(std::int64_t player, data::GlobalChatMessagePayload payload, std::int64_t time);
  std::vector<data::GlobalChatClientMessage> GetMessages() const;
  data::GlobalChatFullState GetState(std::int64_t player) const;

  Service& _service;
  core::Random _random;
  double _secondsToBotMessage = 5;         // counts down
  std::deque<std::string> _recentRemarks;  // bots don't repeat these
};

}  // namespace service
