#pragma once

#include <map>

#include "data/chats.h"
#include "engine/core/random.h"
#include "engine/json/json.h"
#include "friendships.h"

namespace service {

struct Service;

/// The private chats. Friends may write as much as they like, others as often as a gift or a message of the other one
/// has allowed. Those who are made up answer.
class Chats {
 public:
  explicit Chats(Service& service);

  /// Keeps a message and tells the other player: Add(from, to, data::ChatMessageType::Gift, payload)
  template <class Payload>
  data::ChatMessageSchema Add(std::int64_t from, std::int64_t to, data::ChatMessageType type, const Payload& payload) {
    return Add(from, to, type, json::Raw{json::ToText(payload, json::Plain)});
  }

  /// What a player says. Refuses it where that is not allowed.
  template <class Payload>
  data::ChatMessageSchema Say(std::int64_t from, std::int64_t to, data::ChatMessageType type, const Payload& payload) {
    TakeAllowance(from, to);
    return Add(from, to, type, payload);
  }

  /// Lets a player say something more to one who is no friend.
  void Allow(std::int64_t player, std::int64_t other);

  /// They have parted: what they have said as friends allows nothing any more.
  void ForgetAllowances(std::int64_t one, std::int64_t other);

  /// The newest that are not newer than `until`, the oldest first.
  data::FullChatSchema Get(std::int64_t player, std::int64_t other, int count, std::int64_t until);

  /// The newest first.
  data::GetChatsResponse GetAll(std::int64_t player, data::ChatsFolder folder, int count, std::int64_t until);

  void Read(std::int64_t player, std::int64_t other);
  void Clear(std::int64_t player, std::int64_t other);
  int CountUnread(std::int64_t player);

  /// Lets those answer who are made up.
  void Tick(double seconds);

 private:
  struct Answer {
    std::int64_t from;
    std::int64_t to;
    data::ChatMessageSchema question;
  };

  data::ChatMessageSchema Add(std::int64_t from, std::int64_t to, data::ChatMessageType type, json::Raw payload);
  void TakeAllowance(std::int64_t player, std::int64_t other);
  data::ChatPreviewSchema GetPreview(std::int64_t player, const Friendships::Tie& tie);
  std::vector<data::ChatMessageSchema> GetMessages(std::int64_t player, std::int64_t other, int count,
                                                   std::int64_t until);
  void GiveAnswer(const Answer& answer);

  Service& _service;
  core::Random _random;
  double _time = 0;
  std::multimap<double, Answer> _answers;                                       // by their time
  std::map<std::pair<std::int64_t, std::int64_t>, std::size_t> _textsAnswered;  // by who has answered whom
};

}  // namespace service
