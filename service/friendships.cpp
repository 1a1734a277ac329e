/*
 * Keeps friendships and requests as a pair of rows per two players, and moves them between
 * statuses. Each action first checks the acting player's own row, then writes both rows in one
 * transaction, and only then notifies the other player, so that nobody hears of a change that
 * wasn't stored. SetStatus does all the writing, and the timestamps it picks are what GetFriends
 * uses as page cursors. The times when players came online are kept in memory only, and let later
 * pages repeat friends who have just appeared.
 */
#include "friendships.h"

#include <algorithm>
#include <limits>

#include "service.h"
#include "util/result_keys.h"

namespace service {

namespace {

namespace Keys = client::ResultKeys;
using enum data::FriendStatus;

/// Returns the error key for an action that the current status doesn't allow.
const char* GetStatusError(data::FriendStatus status) {
  // The argument is the status that was found, not the one that was needed. For example, a player
  // who tries to accept their own request has RequestSent and is told that they are the proposer.
  // Rejected, canceled and aborted relationships all count as nonexistent.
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

/// Each relationship is stored in two rows: one from each player's point of view.
Friendships::Friendships(Service& service) : _service(service) {
  // SetStatus inserts by position, so the order of the columns matters. The primary key makes each
  // new status replace the old row, including its cooldown.
  service.database.Run(R"(
    create table if not exists friendships (
      player integer not null references players on delete cascade,
      other integer not null references players on delete cascade,
      status integer not null,
      time integer not null,
      may_ask integer not null default 0 /* end of the cooldown for requests */,
      primary key (player, other)) without rowid)");
  // Matches the filter and order of GetFriends, so that a page can be read without sorting all
  // friends.
  service.database.Run("create index if not exists friendships_by_time on friendships (player, status, time)");
}

/// Sends a friend request. If the other player has already sent one, accepts that instead.
void Friendships::Request(std::int64_t from, std::int64_t to) {
  data::FriendshipStatusResponse friendship = GetStatus(from, to);
  // Without this check, both SetStatus calls below would write the same row, and the player would
  // have a request from themselves.
  if (from == to) {
    throw ApiError(Keys::PlayerDoesNotExist);
  }
  if (friendship.Status == RequestReceived) {
    Befriend(from, to);
    // The first argument is the player who receives the message, the second the one it describes.
    _service.social.Call(to, "Social_FriendshipAccepted", GetFriendshipData(to, from));
    // The response looks as if a request had been sent, so `from` must hear of the friendship, too.
    _service.social.Call(from, "Social_FriendshipAccepted", GetFriendshipData(from, to));
    return;
  }
  if (friendship.Status == Friend) {
    throw ApiError(Keys::SocialFriendshipAlreadyFriends);
  }
  if (friendship.Status == RequestSent) {
    throw ApiError(Keys::SocialFriendshipRequestAlreadySent);
  }
  // This is the cooldown in the row of `from` only. After a rejection, the player who rejected can
  // therefore send a request at once, while the rejected one has to wait.
  if (friendship.Cooldown) {
    throw ApiError(Keys::SocialFriendshipRequestCooldown);
  }
  // Replacing both rows also clears a cooldown that `to` may still have had.
  _service.database.Transaction([&] {
    SetStatus(from, to, RequestSent);
    SetStatus(to, from, RequestReceived);
  });
  _service.social.Call(to, "Social_FriendshipProposed", GetFriendshipData(to, from));
}

void Friendships::Accept(std::int64_t player, std::int64_t from) {
  RequireStatus(player, from, RequestReceived);
  Befriend(player, from);
  _service.social.Call(from, "Social_FriendshipAccepted", GetFriendshipData(from, player));
}

// Each row gets its own timestamp from SetStatus, so the two players may see slightly different
// times for the same friendship.
void Friendships::Befriend(std::int64_t player, std::int64_t other) {
  _service.database.Transaction([&] {
    SetStatus(player, other, Friend);
    SetStatus(other, player, Friend);
  });
}

void Friendships::Reject(std::int64_t player, std::int64_t from) {
  RequireStatus(player, from, RequestReceived);
  _service.database.Transaction([&] {
    SetStatus(player, from, FriendshipAborted);  // the player's client also shows this status after a rejection
    // Must be stored before the notification below, which reads the remaining cooldown from this
    // row.
    SetStatus(from, player, RequestRejected, CooldownSeconds);
  });
  _service.social.Call(from, "Social_FriendshipRejected", GetFriendshipData(from, player));
}

data::FriendshipStatusResponse Friendships::Unfriend(std::int64_t player, std::int64_t other) {
  RequireStatus(player, other, Friend);
  // Chats and invites are updated inside the transaction, so if either call throws, the players
  // stay friends.
  _service.database.Transaction([&] {
    SetStatus(player, other, FriendshipAborted, CooldownSeconds);
    SetStatus(other, player, FriendshipAborted, CooldownSeconds);
    _service.chats.ForbidMessages(player, other);
    _service.invites.DeleteBetween(player, other);
  });
  _service.social.Call(other, "Social_FriendshipAborted",
                       data::FriendshipAbortedData{.PlayerId = player, .CooldownSeconds = CooldownSeconds});
  return GetStatus(player, other);
}

data::FriendshipStatusResponse Friendships::CancelRequest(std::int64_t player, std::int64_t to) {
  // Checked before RequireStatus, which would throw for a request that has been accepted.
  bool isAlreadyAccepted = AreFriends(player, to);
  if (isAlreadyAccepted) {
    return {.Status = RequestSent};  // clients treat this status as a failure to cancel the request
  }
  // Only the sender's row has this status, so the recipient can't cancel a request and has to
  // reject it.
  RequireStatus(player, to, RequestSent);
  _service.database.Transaction([&] {
    // No cooldown is set, so the player can send a new request immediately.
    SetStatus(player, to, RequestCanceled);
    SetStatus(to, player, RequestCanceled);
  });
  _service.social.Call(to, "Social_FriendshipRequestCanceled",
                       data::FriendshipRequestCancelledData{.PlayerId = player});
  return GetStatus(player, to);
}

bool Friendships::AreFriends(std::int64_t player, std::int64_t other) const {
  return GetStatus(player, other).Status == Friend;
}

data::FriendshipStatusResponse Friendships::GetStatus(std::int64_t player, std::int64_t other) const {
  _service.accounts.RequirePlayer(other);
  auto found = _service.database.Get<int, std::int64_t>(
      "select status, may_ask as cooldown_end from friendships where player = ? and other = ?", player, other);
  // No row means that the two never had a relationship. An ended one keeps its row with the final
  // status.
  if (found.empty()) {
    return {.Status = NotFriend};
  }
  auto [status, cooldownEnd] = found.front();
  data::FriendshipStatusResponse response{.Status = static_cast<data::FriendStatus>(status)};
  std::int64_t remainingMilliseconds = cooldownEnd - _service.settings.NowMilliseconds();
  // A cooldown never has more than 60,000 ms left. If the clock is set back by an hour, a fresh
  // one would seem to have 3,660,000 ms left, so it is ignored instead of locking the player out.
  // Without a cooldown, `may_ask` is 0 and the difference is negative.
  bool wasClockSetBack = remainingMilliseconds > CooldownSeconds * 1000;
  if (remainingMilliseconds > 0 && !wasClockSetBack) {
    response.Cooldown = static_cast<float>(remainingMilliseconds) / 1000;
  }
  return response;
}

// Players marked as deleted are left out, although their rows still exist.
std::vector<Friendships::Relationship> Friendships::GetFriendsAndRequests(std::int64_t player) const {
  auto rows = _service.database.Get<std::int64_t, int, std::int64_t>(
      "select other, friendships.status, time from friendships join players on id = other "
      "where player = ? and friendships.status in (?, ?, ?) and deleted is null order by time desc",
      player, static_cast<int>(Friend), static_cast<int>(RequestSent), static_cast<int>(RequestReceived));
  std::vector<Relationship> relationships;
  for (auto [other, status, time] : rows) {
    relationships.push_back({other, static_cast<data::FriendStatus>(status), time});
  }
  return relationships;
}

data::GetFriendsResponse Friendships::GetFriends(std::int64_t player, const Page& page) const {
  // The lower bound of 1 matters too, because SQLite treats a negative limit as no limit.
  constexpr int MaxPageSize = 100;
  // The cursor is exclusive. With friends at times 50, 40 and 30 and a page size of 2, the first
  // page ends at 40 and the next one asks for times below 40. Two friends with the same time could
  // be split by a page boundary and one would be lost, which SetStatus prevents.
  auto rows = _service.database.Get<std::int64_t, std::int64_t>(
      "select other, time from friendships join players on id = other "
      "where player = ? and friendships.status = ? and deleted is null and time < ? order by time desc limit ?",
      player, static_cast<int>(Friend), page.lastFriendTimestamp.value_or(std::numeric_limits<std::int64_t>::max()),
      std::clamp(page.count, 1, MaxPageSize));
  data::GetFriendsResponse response;
  std::optional<std::int64_t> nextPageCursor = page.lastFriendTimestamp;  // stays if only newly online friends follow
  for (auto [other, time] : rows) {
    response.Friends.push_back(GetFriendInfo(other, time));
    nextPageCursor = time;
  }
  // Runs after the loop, so that these friends don't affect the cursor. They can be older than the
  // whole page, and moving the cursor to them would skip everyone in between.
  if (page.previousPageTime) {
    AddNewlyOnlineFriends(/*since=*/*page.previousPageTime, player, response.Friends);
  }
  // A missing cursor tells the client that the list has ended. A short page still gets one, so the
  // last request usually returns an empty page.
  bool canHaveNextPage = !response.Friends.empty();
  if (canHaveNextPage) {
    response.LastFriendTimestamp = nextPageCursor;
  }
  return response;
}

/// Adds the player's friends who have come online since `since`, unless they are already in `friends`.
void Friendships::AddNewlyOnlineFriends(std::int64_t since, std::int64_t player,
                                        std::vector<data::PlayerFriendPublic>& friends) const {
  // The list also contains pending requests, hence the check for Friend below. Players without an
  // entry in `_lastOnlineTimes` haven't come online since the program started.
  for (const Relationship& relationship : GetFriendsAndRequests(player)) {
    auto lastOnline = _lastOnlineTimes.find(relationship.other);
    bool isNewlyOnline = lastOnline != _lastOnlineTimes.end() && lastOnline->second > since;
    if (isNewlyOnline && relationship.status == Friend &&
        std::ranges::find(friends, relationship.other, &data::PlayerFriendPublic::Id) == friends.end()) {
      friends.push_back(GetFriendInfo(relationship.other, relationship.time));
    }
  }
}

void Friendships::OnPlayerOnline(std::int64_t player) {
  _lastOnlineTimes[player] = _service.settings.NowMilliseconds();
}

/// Stores the new status with a timestamp that no other friend of the player has, because the list of friends is
/// paginated by timestamp.
void Friendships::SetStatus(std::int64_t player, std::int64_t other, data::FriendStatus status, int cooldownSeconds) {
  std::int64_t now = _service.settings.NowMilliseconds();
  // For a player without rows, max() returns a single null, which is read as 0.
  std::int64_t lastChange =
      _service.database.Find<std::int64_t>("select max(time) from friendships where player = ?", player).value_or(0);
  // Counted from the real time, not from the adjusted timestamp below. At 1,000,000 ms, a cooldown
  // of 60 seconds ends at 1,060,000.
  std::int64_t cooldownEnd = cooldownSeconds > 0 ? now + cooldownSeconds * 1000 : 0;
  // If the player's latest change was at 1000 and the clock also shows 1000, or less after being
  // set back, the new row gets 1001. New changes therefore also stay at the top of the list.
  _service.database.Run("insert or replace into friendships values (?, ?, ?, ?, ?)", player, other,
                        static_cast<int>(status), std::max(now, lastChange + 1), cooldownEnd);
}

// The error depends on the status that `player` sees, so the same action can fail differently for
// the two players.
void Friendships::RequireStatus(std::int64_t player, std::int64_t other, data::FriendStatus status) const {
  data::FriendStatus actualStatus = GetStatus(player, other).Status;
  if (actualStatus != status) {
    throw ApiError(GetStatusError(actualStatus));
  }
}

// Combines the public data of `other` with the cooldown of `player`. Fractions of a second are cut
// off, so 59.998 seconds left are sent as 59.
data::FriendshipData Friendships::GetFriendshipData(std::int64_t player, std::int64_t other) const {
  return {.FriendPublicData = _service.accounts.GetPublicInfo(other),
          .CooldownSeconds = static_cast<int>(GetStatus(player, other).Cooldown.value_or(0))};
}

// Here `player` is the friend to show, while the time comes from the row of the list's owner.
data::PlayerFriendPublic Friendships::GetFriendInfo(std::int64_t player, std::int64_t friendshipTime) const {
  data::PlayerFriendPublic friendInfo;
  // Fills only the inherited part; the friendship time is added separately.
  static_cast<data::PlayerPublic&>(friendInfo) = _service.accounts.GetPublicInfo(player);
  friendInfo.FriendshipCreatedTimestamp = friendshipTime;
  return friendInfo;
}

// The handlers keep references to the service's Friendships, so the service must outlive its
// routes. The acting player is always `call.player`; requests only name the other one.
void AddFriendshipRoutes(Service& service) {
  Api& api = service.api;
  Friendships& friendships = service.friendships;
  api.Add("GET /friends/getFriends", [&](const Call& call) {
    // Parameters that are absent stay empty, which selects the first page.
    return friendships.GetFriends(call.player, {.count = static_cast<int>(call.GetNumber("friendsCount")),
                                                .lastFriendTimestamp = call.FindNumber("lastFriendTimestamp"),
                                                .previousPageTime = call.FindNumber("lastRequestTimestamp")});
  });
  api.Add("POST /friends/requestFriendship",
          [&](const Call& call) { friendships.Request(call.player, call.GetNumber("toPlayerId")); });
  api.Add("POST /friends/acceptFriendship",
          [&](const Call& call) { friendships.Accept(call.player, call.GetNumber("playerId")); });
  api.Add("POST /friends/rejectFriendship",
          [&](const Call& call) { friendships.Reject(call.player, call.GetNumber("playerId")); });
  api.Add("POST /friends/abortFriendship",
          [&](const Call& call) { return friendships.Unfriend(call.player, call.GetNumber("friendId")); });
  api.Add("POST /friends/cancelFriendRequest",
          [&](const Call& call) { return friendships.CancelRequest(call.player, call.GetNumber("friendId")); });
}

}  // namespace service
