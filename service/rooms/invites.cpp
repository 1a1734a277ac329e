/*
 * Stores invitations to tables in the database, notifies players through the social hub and
 * answers the API calls about them. A row holds the latest invitation for one receiver, game and
 * sender, and its columns unread, is_rejected and is_over track what became of it. Send creates or
 * renews the row, Reject, Accept and End change its flags, and GetHistory and GetStatuses read
 * them. The room also keeps track of whom it has invited: Send tells it first, and
 * ReleaseSeatIfUninvited withdraws that once the player has no open invitation to it.
 */
#include "invites.h"

#include <algorithm>

#include "invite_rules.h"
#include "service/service.h"
#include "util/result_keys.h"

namespace service {

namespace Keys = client::ResultKeys;

Invites::Invites(Service& service) : _service(service) {
  // Send relies on this primary key: a second invitation from the same sender in the same game
  // conflicts with the first and updates it.
  service.database.Run(R"(
    create table if not exists invites (
      sender integer not null references players on delete cascade,
      receiver integer not null references players on delete cascade,
      game text not null,
      room text not null,
      settings text not null,
      time integer not null,
      unread integer not null default 1,
      is_rejected integer not null default 0,
      is_over integer not null default 0,
      primary key (receiver, game, sender)) without rowid)");
  // The primary key doesn't contain the room, by which Accept, End and GetStatuses search.
  service.database.Run("create index if not exists invites_by_room on invites (room)");
  service.database.Run("update invites set is_over = 1");  // rooms don't survive a restart of the service
}

void CheckCanInvite(Service& service, const Hub& tableHub, std::int64_t from, std::int64_t to) {
  if (!service.friendships.AreFriends(from, to)) {
    throw ApiError(Keys::TableInviteAllowedOnlyForFriends);
  }
  // Being connected to either the lobby or a table counts as being in that game.
  auto isConnectedTo = [to](auto& lobby) { return !lobby.hub.Find(to).empty() || !lobby.tableHub.Find(to).empty(); };
  bool isInQuarn = isConnectedTo(service.quarn);
  bool isInDomino = isConnectedTo(service.domino);
  // Compares addresses, so callers must pass the service's own hub. Any other hub than that of
  // dominoes counts as the card game.
  bool isForDomino = &tableHub == &service.domino.tableHub;
  bool isInThisGame = isForDomino ? isInDomino : isInQuarn;
  bool isInOtherGame = isForDomino ? isInQuarn : isInDomino;
  // For a domino table, a player who is only in the card game is refused. One who is in both
  // games, or in neither, can be invited.
  if (isInOtherGame && !isInThisGame) {
    throw ApiError("table_invite_player_in_other_game");  // not in ResultKeys, because clients only look up its text
  }
}

void Invites::Send(Room& room, std::int64_t from, std::int64_t to) {
  // Comes first, so that an exception from the room leaves no row behind and sends no message.
  room.Invite(from, to);
  // Renewing also undoes a rejection or an end, and replaces the room if the sender now invites to
  // another one. With one unread invitation, the next raises the count to 2.
  _service.database.Run(
      "insert into invites (sender, receiver, game, room, settings, time) values (?, ?, ?, ?, ?, ?) "
      "on conflict do update set room = excluded.room, settings = excluded.settings, time = excluded.time, "
      "unread = unread + 1, is_rejected = 0, is_over = 0",
      from, to, room.GameName(), room.id, room.GetSettingsJson().text, _service.settings.NowMilliseconds());
  // Reads the row back through GetHistory, so that the message has the same form as an entry of
  // the history.
  std::vector<HistoryItem> receivedInvites = GetHistory(room.GameName(), to).TableInvites;
  auto isFromSender = [from](const HistoryItem& item) { return item.LastInvite.FromPlayerId == from; };
  auto newInvite = std::ranges::find_if(receivedInvites, isFromSender);
  if (newInvite != receivedInvites.end()) {  // unless the sender has just deleted their account
    _service.social.Call(to, "Social_NewTableInvite", newInvite->LastInvite);
  }
}

void Invites::Reject(const std::string& room, std::int64_t from, std::int64_t to, bool isPermanent) {
  // The `or` lets a plain rejection leave is_over as it was, so it can't reopen an invitation that
  // has already ended.
  int count = _service.database.Run(
      "update invites set is_rejected = 1, unread = 0, is_over = is_over or ? "
      "where room = ? and sender = ? and receiver = ?",
      isPermanent, room, from, to);
  if (count == 0) {
    throw ApiError(Keys::RoomDoesNotExist, 404);
  }
  // After a plain rejection of an open invitation, the row still counts as open, and the seat
  // stays reserved.
  ReleaseSeatIfUninvited(room, to);
  _service.social.Call(from, "Social_TableInviteRejected", to);
}

// Call this after changing the rows, because it looks at what is left. An open invitation from
// anybody keeps the seat, even a rejected one.
void Invites::ReleaseSeatIfUninvited(const std::string& room, std::int64_t to) {
  bool isStillInvited =
      _service.database.Find<int>("select 1 from invites where room = ? and receiver = ? and not is_over", room, to)
          .has_value();
  Room* openRoom = _service.rooms.Find(room);
  if (openRoom && !isStillInvited) {
    openRoom->RemoveInvite(to);
  }
}

void Invites::Accept(const std::string& room, std::int64_t to) {
  // Names no sender, because joining settles the invitations from everybody. Clearing is_rejected
  // also takes the player out of GetStatuses, which would otherwise still report a rejection.
  _service.database.Run("update invites set is_over = 1, is_rejected = 0 where room = ? and receiver = ?", room, to);
}

void Invites::End(const std::string& room) {
  // Updates and reads in one statement, so only invitations that were still open are returned, and
  // nobody is notified twice about the same end.
  for (auto [from, to] : _service.database.Get<std::int64_t, std::int64_t>(
           "update invites set is_over = 1 where room = ? and not is_over returning sender, receiver", room)) {
    // The message only contains the sender, so clients would also end an invitation from them to the other game.
    bool isInvitedToOtherGame =
        _service.database.Find<int>("select 1 from invites where sender = ? and receiver = ? and not is_over", from, to)
            .has_value();
    // The row for this room is already over, and there is one row per game, so what the query
    // found belongs to the other game.
    if (!isInvitedToOtherGame) {
      _service.social.Call(to, "Social_TableInviteOutdated", from);
    }
  }
}

void Invites::DeleteBetween(std::int64_t one, std::int64_t other) {
  auto deleted = _service.database.Get<std::string, std::int64_t>(
      "delete from invites where (sender = ? and receiver = ?) or (sender = ? and receiver = ?) "
      "returning room, receiver",
      one, other, other, one);
  // The rows are gone by now, so an invitation that still holds a seat comes from somebody else.
  for (const auto& [room, to] : deleted) {
    ReleaseSeatIfUninvited(room, to);
  }
}

std::vector<data::PlayerInviteInfo> Invites::GetStatuses(const std::string& room) const {
  // The minimum is 1 only if every selected invitation was rejected: flags 1 and 0 give 0, which
  // is pending, while 1 and 1 give 1. Permanent rejections are still selected although they are
  // over.
  auto pendingOrRejected = _service.database.Get<std::int64_t, bool>(
      "select receiver, min(is_rejected) as has_rejected_all from invites "
      "where room = ? and (is_rejected or not is_over) group by receiver",
      room);
  std::vector<data::PlayerInviteInfo> statuses;
  for (auto [player, hasRejectedAll] : pendingOrRejected) {
    statuses.push_back(
        {player, hasRejectedAll ? data::PlayerInviteStatus::Rejected : data::PlayerInviteStatus::Pending});
  }
  return statuses;
}

// Expired invitations stay in the history, marked as outdated. The join hides those from deleted
// accounts.
Invites::History Invites::GetHistory(const std::string& game, std::int64_t to) const {
  auto rows = _service.database.Get<std::int64_t, std::string, std::string, std::int64_t, int, bool>(
      "select sender, room, settings, time, unread, is_over from invites join players on id = sender "
      "where receiver = ? and game = ? and deleted is null order by time desc",
      to, game);
  History history;
  for (const auto& [from, room, settings, time, unreadCount, isExpired] : rows) {
    HistoryItem item{.UnreadCount = unreadCount};
    Invite& invite = item.LastInvite;
    // Several friends can invite a player to the same room, so the room alone wouldn't be unique
    // in this list.
    invite.InviteId = room + '-' + std::to_string(from);
    invite.FromPlayerId = from;
    invite.ToPlayerId = to;
    invite.State = isExpired ? data::TableInviteState::Outdated : data::TableInviteState::Active;
    invite.CreateDate = time;
    invite.RoomId = room;
    invite.PlayerPublic = _service.accounts.GetPublicInfo(from);
    // Already JSON text from Send, so it is passed on without parsing.
    invite.RoomSettings.text = settings;
    history.TableInvites.push_back(std::move(item));
  }
  return history;
}

void AddInviteRoutes(Service& service) {
  Api& api = service.api;
  auto getHistory = [&](const Call& call) { return service.invites.GetHistory(std::string(call.Game()), call.player); };
  api.Add("GET /tableInvites/getTableInvites", getHistory);
  // Copies getHistory, because the local variable is gone by the time a request arrives.
  api.Add("GET /tableInvites/getUnreadInvitesCount", [getHistory](const Call& call) {
    data::UnreadInvitesCountData counts;
    for (const Invites::HistoryItem& item : getHistory(call).TableInvites) {
      // Unread invitations count even if they are outdated, whereas the flag below needs an active
      // one.
      counts.UnreadInvitesCount += item.UnreadCount;
      counts.ActiveInvitesExists |= item.LastInvite.State == data::TableInviteState::Active;
    }
    return counts;
  });
  api.Add("POST /tableInvites/readTableInvites", [&](const Call& call, const std::vector<std::int64_t>& senders) {
    for (std::int64_t sender : senders) {
      // Restricted to the game of the call, so an invitation from the same sender to the other
      // game stays unread.
      service.database.Run("update invites set unread = 0 where receiver = ? and sender = ? and game = ?", call.player,
                           sender, call.Game());
    }
  });
  // Only the exact text "True" makes the rejection permanent. Any other, even "true", is a plain
  // one.
  api.Add("POST /lobby/rejectInvite", [&](const Call& call) {
    service.invites.Reject(call.Get("roomId"), call.GetNumber("fromPlayerId"), call.player,
                           call.Get("isCompletely") == "True");
  });
}

}  // namespace service
