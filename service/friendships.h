#pragma once

#include <map>

#include "data/friends.h"
#include "data/player.h"

namespace service {

struct Service;

/// Who is a friend of whom, and who would like to be one. Each step is told to the other side.
class Friendships {
 public:
  explicit Friendships(Service& service);

  static constexpr int CooldownSeconds = 60;  // after a no, until one may ask again

  // What a player does to another one. Refuses what makes no sense between these two.
  void Request(std::int64_t from, std::int64_t to);
  void Accept(std::int64_t player, std::int64_t from);
  void Reject(std::int64_t player, std::int64_t from);
  data::FriendshipStatusResponse Abort(std::int64_t player, std::int64_t other);

  /// Who has been accepted meanwhile stays a friend.
  data::FriendshipStatusResponse Cancel(std::int64_t player, std::int64_t to);

  bool AreFriends(std::int64_t player, std::int64_t other) const;

  /// What the other one is to the player, and how long the player has to wait with a request.
  data::FriendshipStatusResponse Find(std::int64_t player, std::int64_t other) const;

  struct Tie {
    std::int64_t other = 0;
    data::FriendStatus status = data::FriendStatus::NotFriend;
    std::int64_t time = 0;  // since when, in milliseconds
  };

  /// All who are friends of a player, or may become that: the newest first.
  std::vector<Tie> GetAll(std::int64_t player) const;

  struct Page {
    int count = 0;
    std::optional<std::int64_t> before;  // the time of the last friend of the page before
    std::optional<std::int64_t> since;   // when that was asked for
  };

  /// The newest friends first. On later pages there are also those who have come online meanwhile.
  data::GetFriendsResponse GetFriends(std::int64_t player, const Page& page) const;

  void OnCameOnline(std::int64_t player);

 private:
  void Set(std::int64_t player, std::int64_t other, data::FriendStatus status, int cooldown = 0);
  void Befriend(std::int64_t player, std::int64_t other);
  void Require(std::int64_t player, std::int64_t other, data::FriendStatus status) const;
  data::FriendshipData DescribeTo(std::int64_t player, std::int64_t other) const;
  data::PlayerFriendPublic GetCard(std::int64_t player, std::int64_t time) const;

  Service& _service;
  std::map<std::int64_t, std::int64_t> _cameOnline;  // the last time
};

}  // namespace service
