#pragma once

#include <map>

#include "data/chats.h"
#include "engine/core/random.h"
#include "engine/json/json.h"
#include "friendships.h"

namespace service {

struct Service;

/// Private chats between two players. Friends can send any number of messages. Other players can send one message for
/// each message that they receive. Some gifts let their sender write one more. Bots reply automatically.
class Chats {
 public:
  explicit Chats(Service& service);

  /// Protects the service. Clients have their own limits, in characters.
  static constexpr std::size_t MaxTextBytes = 40'000;

  /// Stores a message and notifies the receiver. Doesn't check whether the sender is allowed to write.
  template <class Payload>
  data::ChatMessageSchema Deliver(std::int64_t from, std::int64_t to, data::ChatMessageType type,
                                  const Payload& payload) {
    return Deliver(from, to, type, json::Raw{json::ToText(payload, json::Plain)});
  }

  /// Sends a player's message. Throws ApiError if the sender isn't allowed to write.
  template <class Payload>
  data::ChatMessageSchema Send(std::int64_t from, std::int64_t to, data::ChatMessageType type, const Payload& payload) {
    SpendMessageAllowance(from, to);
    return Deliver(from, to, type, payload);
  }

  /// Lets `player` send one more message to `other`, who is not a friend.
  void AllowOneMoreMessage(std::int64_t player, std::int64_t other);

  /// Undoes all calls to AllowOneMoreMessage for these two players, in both directions. If one of them is a bot, it
  /// doesn't reply any more.
  void ForbidMessages(std::int64_t one, std::int64_t other);

  /// Returns the last `count` messages up to the timestamp `until`, oldest first.
  data::FullChatSchema Get(std::int64_t player, std::int64_t other, int count, std::int64_t until);

  /// Returns the chats in a folder, most recently updated first.
  data::GetChatsResponse GetAll(std::int64_t player, data::ChatsFolder folder, int count, std::int64_t until);

  void MarkAsRead(std::int64_t player, std::int64_t other);

  /// Empties the chat for `player`. The other player still sees all messages.
  void Clear(std::int64_t player, std::int64_t other);

  /// Counts the chats with unread messages, and the friend requests that the player has not answered.
  int CountUnread(std::int64_t player);

  /// Returns true if the bot has replied to somebody in the last minutes.
  bool HasJustReplied(std::int64_t bot) const;

  /// Sends all bot replies that are due.
  void Tick(double seconds);

 private:
  struct BotReply {
    std::int64_t from;
    std::int64_t to;
    data::ChatMessageSchema originalMessage;
  };

  data::ChatMessageSchema Deliver(std::int64_t from, std::int64_t to, data::ChatMessageType type, json::Raw payload);
  void Store(data::ChatMessageSchema& message, std::int64_t to);  // also sets the message's timestamp
  void SpendMessageAllowance(std::int64_t from, std::int64_t to);
  data::ChatPreviewSchema GetPreview(std::int64_t player, const Friendships::Relationship& relationship);
  std::vector<data::ChatMessageSchema> GetMessages(std::int64_t player, std::int64_t other, int count,
                                                   std::int64_t until);
  void SendBotReply(const BotReply& reply);

  Service& _service;
  core::Random _random;
  double _elapsedSeconds = 0;
  std::multimap<double, BotReply> _botReplies;                                // by due time
  std::map<std::pair<std::int64_t, std::int64_t>, std::size_t> _replyCounts;  // by bot and player
  std::map<std::int64_t, double> _lastReplyTimes;                             // by bot
};

}  // namespace service
