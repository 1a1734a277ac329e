#include "friendships.h"

#include <algorithm>
#include <limits>

#include "service.h"
#include "util/result_keys.h"

namespace service {

namespace {

namespace Keys = client::ResultKeys;
using enum data::FriendStatus;

const char* ReasonAgainst(data::FriendStatus status) {
  switch (status) {
    case Friend:
      return Keys::SocialFriendshipAlreadyFriends;
    case RequestSent:
      return Keys::SocialFriendshipPlayerIsProposer;
    case RequestReceived:
      return Keys::SocialFriendshipPlayerIsNotProposer;
    default:
      return Keys::SocialFriendshipDoesNotExist;
  }
}

}  // namespace

/// Each player has a row for the other one, as both see it in their own way.
Friendships::Friendships(Service& service) : _service(service) {
  service.database.Run(R"(
    create table if not exists friendships (
      player integer not null references players on delete cascade,
      other integer not null references players on delete cascade,
      status integer not null,
      time integer not null,
      may_ask integer not null default 0,
      primary key (player, other)) without rowid)");
  service.database.Run("create index if not exists friendships_by_time on friendships (player, status, time)");
}

/// Who asks somebody who has just asked him says yes.
void Friendships::Request(std::int64_t from, std::int64_t to) {
  data::FriendshipStatusResponse now = Find(from, to);
  if (from == to) {
    throw Refusal(Keys::PlayerDoesNotExist);
  }
  if (now.Status == RequestReceived) {
    Befriend(from, to);
    _service.social.Call(to, "Social_FriendshipAccepted", DescribeTo(to, from));
    _service.social.Call(from, "Social_FriendshipAccepted", DescribeTo(from, to));
    return;
  }
  if (now.Status == Friend || now.Status == RequestSent || now.Cooldown) {
    throw Refusal(now.Status == Friend        ? Keys::SocialFriendshipAlreadyFriends
                  : now.Status == RequestSent ? Keys::SocialFriendshipRequestAlreadySent
                                              : Keys::SocialFriendshipRequestCooldown);
  }
  _service.database.AtOnce([&] {
    Set(from, to, RequestSent);
    Set(to, from, RequestReceived);
  });
  _service.social.Call(to, "Social_FriendshipProposed", DescribeTo(to, from));
}

void Friendships::Accept(std::int64_t player, std::int64_t from) {
  Require(player, from, RequestReceived);
  Befriend(player, from);
  _service.social.Call(from, "Social_FriendshipAccepted", DescribeTo(from, player));
}

void Friendships::Befriend(std::int64_t player, std::int64_t other) {
  _service.database.AtOnce([&] {
    Set(player, other, Friend);
    Set(other, player, Friend);
  });
}

void Friendships::Reject(std::int64_t player, std::int64_t from) {
  Require(player, from, RequestReceived);
  _service.database.AtOnce([&] {
    Set(player, from, FriendshipAborted);
    Set(from, player, RequestRejected, CooldownSeconds);
  });
  _service.social.Call(from, "Social_FriendshipRejected", DescribeTo(from, player));
}

data::FriendshipStatusResponse Friendships::Abort(std::int64_t player, std::int64_t other) {
  Require(player, other, Friend);
  _service.database.AtOnce([&] {
    Set(player, other, FriendshipAborted, CooldownSeconds);
    Set(other, player, FriendshipAborted, CooldownSeconds);
    _service.chats.ForgetAllowances(player, other);
  });
  _service.social.Call(other, "Social_FriendshipAborted",
                       data::FriendshipAbortedData{.PlayerId = player, .CooldownSeconds = CooldownSeconds});
  return Find(player, other);
}

data::FriendshipStatusResponse Friendships::Cancel(std::int64_t player, std::int64_t to) {
  if (AreFriends(player, to)) {
    return {.Status = RequestSent};  // by which the client knows that nothing was cancelled
  }
  Require(player, to, RequestSent);
  _service.database.AtOnce([&] {
    Set(player, to, RequestCanceled);
    Set(to, player, RequestCanceled);
  });
  _service.social.Call(to, "Social_FriendshipRequestCanceled",
                       data::FriendshipRequestCancelledData{.PlayerId = player});
  return Find(player, to);
}

bool Friendships::AreFriends(std::int64_t player, std::int64_t other) const {
  return Find(player, other).Status == Friend;
}

data::FriendshipStatusResponse Friendships::Find(std::int64_t player, std::int64_t other) const {
  _service.accounts.GetCard(other);  // refuses if there is none
  auto found = _service.database.Get<int, std::int64_t>(
      "select status, may_ask from friendships where player = ? and other = ?", player, other);
  if (found.empty()) {
    return {.Status = NotFriend};
  }
  auto [status, mayAsk] = found.front();
  std::int64_t left = mayAsk - _service.situation.Milliseconds();
  return {.Status = static_cast<data::FriendStatus>(status),
          .Cooldown = left > 0 ? std::optional(static_cast<float>(left) / 1000) : std::nullopt};
}

std::vector<Friendships::Tie> Friendships::GetAll(std::int64_t player) const {
  std::vector<Tie> ties;
  for (auto [other, status, time] : _service.database.Get<std::int64_t, int, std::int64_t>(
           "select other, friendships.status, time from friendships join players on id = other "
           "where player = ? and friendships.status in (0, 2, 3) and deleted is null order by time desc",
           player)) {
    ties.push_back({other, static_cast<data::FriendStatus>(status), time});
  }
  return ties;
}

data::GetFriendsResponse Friendships::GetFriends(std::int64_t player, const Page& page) const {
  constexpr int MostAtOnce = 100;
  data::GetFriendsResponse answer;
  for (auto [other, time] : _service.database.Get<std::int64_t, std::int64_t>(
           "select other, time from friendships join players on id = other "
           "where player = ? and friendships.status = 0 and deleted is null and time < ? order by time desc limit ?",
           player, page.before.value_or(std::numeric_limits<std::int64_t>::max()),
           std::clamp(page.count, 1, MostAtOnce))) {
    answer.Friends.push_back(GetCard(other, time));
    answer.LastFriendTimestamp = time;
  }
  for (auto [other, time] : _cameOnline) {
    if (page.since && time > *page.since && AreFriends(player, other) &&
        std::ranges::find(answer.Friends, other, &data::PlayerFriendPublic::Id) == answer.Friends.end()) {
      answer.Friends.push_back(GetCard(other, time));
    }
  }
  if (!answer.Friends.empty() && !answer.LastFriendTimestamp) {
    answer.LastFriendTimestamp = page.before;
  }
  return answer;
}

void Friendships::OnCameOnline(std::int64_t player) { _cameOnline[player] = _service.situation.Milliseconds(); }

/// Each has a time of its own, by which pages are told apart.
void Friendships::Set(std::int64_t player, std::int64_t other, data::FriendStatus status, int cooldown) {
  std::int64_t now = _service.situation.Milliseconds();
  std::int64_t last =
      _service.database.Find<std::int64_t>("select max(time) from friendships where player = ?", player).value_or(0);
  _service.database.Run("insert or replace into friendships values (?, ?, ?, ?, ?)", player, other,
                        static_cast<int>(status), std::max(now, last + 1), cooldown ? now + cooldown * 1000 : 0);
}

void Friendships::Require(std::int64_t player, std::int64_t other, data::FriendStatus status) const {
  if (data::FriendStatus now = Find(player, other).Status; now != status) {
    throw Refusal(ReasonAgainst(now));
  }
}

data::FriendshipData Friendships::DescribeTo(std::int64_t player, std::int64_t other) const {
  return {.FriendPublicData = _service.accounts.GetCard(other),
          .CooldownSeconds = static_cast<int>(Find(player, other).Cooldown.value_or(0))};
}

data::PlayerFriendPublic Friendships::GetCard(std::int64_t player, std::int64_t time) const {
  data::PlayerFriendPublic card;
  static_cast<data::PlayerPublic&>(card) = _service.accounts.GetCard(player);
  card.FriendshipCreatedTimestamp = time;
  return card;
}

void AddFriendships(Service& service) {
  Api& api = service.api;
  Friendships& friendships = service.friendships;
  api.Add("GET /friends/getFriends", [&](const Call& call) {
    auto numberIfAny = [&](const char* name) {
      return call.Get(name).empty() ? std::nullopt : std::optional(call.GetNumber(name));
    };
    return friendships.GetFriends(call.player, {.count = static_cast<int>(call.GetNumber("friendsCount")),
                                                .before = numberIfAny("lastFriendTimestamp"),
                                                .since = numberIfAny("lastRequestTimestamp")});
  });
  api.Add("POST /friends/requestFriendship",
          [&](const Call& call) { friendships.Request(call.player, call.GetNumber("toPlayerId")); });
  api.Add("POST /friends/acceptFriendship",
          [&](const Call& call) { friendships.Accept(call.player, call.GetNumber("playerId")); });
  api.Add("POST /friends/rejectFriendship",
          [&](const Call& call) { friendships.Reject(call.player, call.GetNumber("playerId")); });
  api.Add("POST /friends/abortFriendship",
          [&](const Call& call) { return friendships.Abort(call.player, call.GetNumber("friendId")); });
  api.Add("POST /friends/cancelFriendRequest",
          [&](const Call& call) { return friendships.Cancel(call.player, call.GetNumber("friendId")); });
}

}  // namespace service
