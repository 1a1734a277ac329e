/*
 * Stores private messages between two players and builds the chat lists, previews and unread
 * counts that clients show. A message goes through Deliver, which saves it with Store, lets a
 * non-friend answer, notifies the receiver after the commit and, if the receiver is a bot, queues
 * a reply. Tick later sends the queued replies through Deliver again. Messages are shared by both
 * players, while unread count, clearing time and allowance are kept separately for each side.
 * AddChatRoutes exposes all this through the API and connects Tick to the service.
 */
#include "chats.h"

#include <algorithm>
#include <limits>
#include <ranges>

#include "bot_replies.h"
#include "service.h"
#include "util/result_keys.h"

namespace service {

namespace {

namespace Keys = client::ResultKeys;

// Upper limit for the messages returned by Get and the chats returned by GetAll, whatever count
// the client asks for.
constexpr int MaxPageSize = 100;

// A conversation is stored once, under its ordered pair of ids. Messages from 7 to 3 and from 3 to
// 7 both have low = 3 and high = 7, so queries on messages must order the ids in the same way.
std::int64_t LowerId(std::int64_t one, std::int64_t other) { return std::min(one, other); }
std::int64_t HigherId(std::int64_t one, std::int64_t other) { return std::max(one, other); }

}  // namespace

Chats::Chats(Service& service) : _service(service) {
  // The primary key doubles as the storage order, so the newest messages of a chat are found
  // without sorting. It also rejects two messages with the same time in one chat, which Store
  // avoids.
  service.database.Run(R"(
    create table if not exists messages (
      low integer not null references players on delete cascade,
      high integer not null references players on delete cascade,
      time integer not null,
      sender integer not null,
      type integer not null,
      payload text not null,
      primary key (low, high, time)) without rowid)");
  // A chat has up to two rows, one from each player's point of view. A missing row means no unread
  // messages, nothing cleared and no allowance, and the readers below fall back to zeros.
  service.database.Run(R"(
    create table if not exists chats (
      player integer not null references players on delete cascade,
      other integer not null references players on delete cascade,
      unread integer not null default 0,
      cleared integer not null default 0 /* time of the last message that the player has cleared */,
      allowance integer not null default 0 /* messages that the player can still send to a non-friend */,
      primary key (player, other)) without rowid)");
  // Excludes chats with deleted players, and those in which nobody has written since the friendship ended or a friend
  // request was rejected.
  service.database.Run(R"(
    create temp view if not exists open_chats as
    select player, other, unread from chats join players on id = other where deleted is null and not exists (
      select 1 from friendships as friendship
      where friendship.player = chats.player and friendship.other = chats.other
      and status in (4 /* RequestRejected */, 5 /* FriendshipAborted */)
      and friendship.time >= (select coalesce(max(time), 0) from messages where
      low = min(chats.player, chats.other) and high = max(chats.player, chats.other))))");
}

// Doesn't check whether the sender may write to the receiver; SpendMessageAllowance does that.
// Bots reply through this method directly and so need no allowance.
data::ChatMessageSchema Chats::Deliver(std::int64_t from, std::int64_t to, data::ChatMessageType type,
                                       json::Raw payload) {
  data::ChatMessageSchema message{.FromId = from, .Type = type, .Data = std::move(payload)};
  Store(message, to);
  // Friends write without limit. Otherwise each message earns the receiver one in return: after
  // three messages from a stranger, a player can send three back, and each of those lets the
  // stranger write once more.
  if (!_service.friendships.AreFriends(from, to)) {
    AllowOneMoreMessage(to, from);  // lets the receiver reply
  }
  // Waits for the commit so that the receiver isn't told of a message that is rolled back. The
  // preview is built from the receiver's side, so its unread count includes this message.
  _service.database.AfterCommit([this, from, to] {
    Friendships::Relationship relationship{.other = from, .status = _service.friendships.GetStatus(to, from).Status};
    _service.social.Call(to, "Social_NewChatMessage", GetPreview(to, relationship));
  });
  if (Accounts::IsBot(to)) {
    // With a BotDelayFactor of 0.5, the bot answers after 0.5 to 2 seconds. The key is the due
    // time on the clock that Tick advances, and sender and receiver swap roles for the reply.
    double delaySeconds = _random.Number(1, 4) * _service.settings.BotDelayFactor;
    _botReplies.insert({_elapsedSeconds + delaySeconds, {.from = to, .to = from, .originalMessage = message}});
  }
  return message;
}

// Sets the message's Timestamp, which Deliver then returns to its caller. The transaction keeps
// the message and both players' chat rows consistent, and lets no other write come between reading
// the last timestamp and using it.
void Chats::Store(data::ChatMessageSchema& message, std::int64_t to) {
  Database& database = _service.database;
  std::int64_t from = message.FromId;
  database.Transaction([&] {
    auto lastTimestamp =
        database.Find<std::int64_t>("select time from messages where low = ? and high = ? order by time desc limit 1",
                                    LowerId(from, to), HigherId(from, to));
    std::int64_t minTimestamp = lastTimestamp.value_or(0) + 1;  // timestamps are unique within a chat
    // If the last message has time 5000 and the clock shows 5000, or 4000 after being set back,
    // the new message gets 5001. New messages therefore always sort last.
    message.Timestamp = std::max(_service.settings.NowMilliseconds(), minTimestamp);
    database.Run("insert into messages values (?, ?, ?, ?, ?, ?)", LowerId(from, to), HigherId(from, to),
                 message.Timestamp, from, static_cast<int>(message.Type), message.Data.text);
    // The sender needs a row too, so that the chat appears in open_chats and can be cleared. An
    // existing row keeps its unread count.
    database.Run("insert or ignore into chats (player, other) values (?, ?)", from, to);
    database.Run(
        "insert into chats (player, other, unread) values (?, ?, 1) on conflict do update set unread = unread + 1", to,
        from);
  });
}

// Works before the first message as well, by creating the row. GetAll leaves out such an empty
// chat unless the players have a relationship.
void Chats::AllowOneMoreMessage(std::int64_t player, std::int64_t other) {
  _service.database.Run(
      "insert into chats (player, other, allowance) values (?, ?, 1) on conflict do update set "
      "allowance = allowance + 1",
      player, other);
}

// Blocks both directions until a new allowance is granted. Pending bot replies have to go as well,
// because Deliver would send them without an allowance and grant the other player a new one.
void Chats::ForbidMessages(std::int64_t one, std::int64_t other) {
  _service.database.Run("update chats set allowance = 0 where (player = ? and other = ?) or (player = ? and other = ?)",
                        one, other, other, one);
  std::erase_if(_botReplies, [&](const auto& entry) {
    const BotReply& reply = entry.second;
    return (reply.from == one && reply.to == other) || (reply.from == other && reply.to == one);
  });
}

void Chats::SpendMessageAllowance(std::int64_t from, std::int64_t to) {
  _service.accounts.RequirePlayer(to);
  if (_service.friendships.AreFriends(from, to)) {
    return;
  }
  // Checking and decrementing in one statement keeps the allowance from dropping below zero. With
  // an allowance of 1, the first call passes and the second changes no row and throws, just as if
  // there were no row at all.
  int changedRows = _service.database.Run(
      "update chats set allowance = allowance - 1 where player = ? and other = ? and allowance > 0", from, to);
  if (changedRows == 0) {
    throw ApiError(Keys::CommunicationAllowedOnlyForFriends);
  }
}

// Returns the newest messages up to and including `until`, oldest first, without those the player
// has cleared. With messages at 10, 20, 30 and 40, cleared = 10, until = 30 and count = 2, the
// query yields 30 and 20, and the result is 20, 30.
std::vector<data::ChatMessageSchema> Chats::GetMessages(std::int64_t player, std::int64_t other, int count,
                                                        std::int64_t until) {
  // SQLite treats a negative limit as no limit, so callers must pass a count that is not negative.
  auto newestFirst = _service.database.Get<std::int64_t, std::int64_t, int, std::string>(
      "select time, sender, type, payload from messages where low = ? and high = ? and time <= ? and time > "
      "coalesce((select cleared from chats where player = ? and other = ?), 0) order by time desc limit ?",
      LowerId(player, other), HigherId(player, other), until, player, other, count);
  std::vector<data::ChatMessageSchema> messages;
  for (auto& [time, sender, typeNumber, payload] : newestFirst | std::views::reverse) {
    auto type = static_cast<data::ChatMessageType>(typeNumber);
    if (type == data::ChatMessageType::Gift) {
      auto gift = *json::FromText<data::GiftPayload>(payload, json::Plain);
      // Changes just the returned copy; the stored payload keeps its old URL.
      gift.ImageUrl = _service.gifts.GetImageUrl(gift.GiftId);  // the URL changes each time the service starts
      payload = json::ToText(gift, json::Plain);
    }
    messages.push_back({.FromId = sender, .Type = type, .Data = json::Raw{std::move(payload)}, .Timestamp = time});
  }
  return messages;
}

// Reading a chat leaves its unread count alone; clients reset it with MarkAsRead. A count of 0 or
// less still returns one message if there is any.
data::FullChatSchema Chats::Get(std::int64_t player, std::int64_t other, int count, std::int64_t until) {
  data::FullChatSchema chat;
  chat.Friend = _service.accounts.GetPublicInfo(other);
  chat.FriendStatus = _service.friendships.GetStatus(player, other).Status;
  chat.Messages = GetMessages(player, other, std::clamp(count, 1, MaxPageSize), until);
  auto found = _service.database.Get<int, int>("select unread, allowance from chats where player = ? and other = ?",
                                               player, other);
  auto [unread, allowance] = found.empty() ? std::tuple(0, 0) : found.front();
  chat.UnreadMessagesCount = unread;
  // Left unset for friends, since SpendMessageAllowance doesn't limit them.
  if (chat.FriendStatus != data::FriendStatus::Friend) {
    chat.MessagesAvailable = allowance;
  }
  return chat;
}

// Takes the relationship from the caller, so GetAll needn't look up each status again. UpdateTime
// is the later of the relationship's time and the last visible message: 500 and 800 give 800, and
// once the chat is cleared, 500 again.
data::ChatPreviewSchema Chats::GetPreview(std::int64_t player, const Friendships::Relationship& relationship) {
  std::int64_t other = relationship.other;
  data::ChatPreviewSchema preview{.PlayerId = other,
                                  .PlayerPublic = _service.accounts.GetPublicInfo(other),
                                  .FriendStatus = relationship.status,
                                  .UpdateTime = relationship.time};
  preview.UnreadMessagesCount =
      _service.database.Find<int>("select unread from chats where player = ? and other = ?", player, other).value_or(0);
  auto messages = GetMessages(player, other, 1, std::numeric_limits<std::int64_t>::max());
  if (!messages.empty()) {
    preview.LastMessage = messages.front();
    preview.UpdateTime = std::max(preview.UpdateTime, messages.front().Timestamp);
  }
  return preview;
}

// Merges friends and requests with open chats, so a friend appears even before the first message.
// Filtering by time and cutting to a page come last, because UpdateTime is known only after the
// preview is built.
data::GetChatsResponse Chats::GetAll(std::int64_t player, data::ChatsFolder folder, int count, std::int64_t until) {
  std::map<std::int64_t, Friendships::Relationship> relationships;
  for (const Friendships::Relationship& relationship : _service.friendships.GetFriendsAndRequests(player)) {
    relationships[relationship.other] = relationship;
  }
  for (auto [other] : _service.database.Get<std::int64_t>("select other from open_chats where player = ?", player)) {
    relationships.insert({other, {.other = other}});  // keeps the relationship if it is already in the map
  }
  data::GetChatsResponse response;
  for (const auto& [other, relationship] : relationships) {
    data::ChatPreviewSchema chat = GetPreview(player, relationship);
    bool isFriend = chat.FriendStatus == data::FriendStatus::Friend;
    bool isInFolder = folder == data::ChatsFolder::All || isFriend;
    bool hasRelationship = chat.FriendStatus != data::FriendStatus::NotFriend;
    bool isListed = chat.LastMessage || hasRelationship;  // a cleared chat with a stranger disappears
    if (isInFolder && isListed && chat.UpdateTime <= until) {
      response.Chats.push_back(std::move(chat));
    }
  }
  // Newest first. The player id breaks ties, so chats with equal times keep the same order from
  // one request to the next.
  std::ranges::sort(response.Chats, std::greater(),
                    [](const data::ChatPreviewSchema& chat) { return std::pair(chat.UpdateTime, chat.PlayerId); });
  // Clamps before the cast, since a negative count would otherwise become a huge size.
  auto pageSize = static_cast<std::size_t>(std::clamp(count, 0, MaxPageSize));
  response.Chats.resize(std::min(response.Chats.size(), pageSize));
  return response;
}

// Affects this player's side alone. Without a chat row, nothing happens.
void Chats::MarkAsRead(std::int64_t player, std::int64_t other) {
  _service.database.Run("update chats set unread = 0 where player = ? and other = ?", player, other);
}

// Hides messages instead of deleting them, because the other player still sees them. If the newest
// has time 800, cleared becomes 800, and the next message is visible because Store gives it at
// least 801. The allowance stays as it is.
void Chats::Clear(std::int64_t player, std::int64_t other) {
  _service.database.Run(
      "update chats set unread = 0, cleared = coalesce((select max(time) from messages where low = ? and high = ?), 0) "
      "where player = ? and other = ?",
      LowerId(player, other), HigherId(player, other), player, other);
}

// Counts chats, not messages: two received friend requests, a chat with five unread messages and
// another with one give 4.
int Chats::CountUnread(std::int64_t player) {
  auto requestCount = std::ranges::count(_service.friendships.GetFriendsAndRequests(player),
                                         data::FriendStatus::RequestReceived, &Friendships::Relationship::status);
  auto chatCount =
      _service.database.Find<int>("select count(*) from open_chats where player = ? and unread > 0", player);
  return static_cast<int>(requestCount) + chatCount.value_or(0);
}

void Chats::Tick(double seconds) {
  _elapsedSeconds += seconds;
  while (!_botReplies.empty() && _botReplies.begin()->first <= _elapsedSeconds) {
    // Removes the reply before sending it, because Deliver may add to the queue when the receiver
    // is a bot too, and a reply that throws isn't tried again.
    auto reply = _botReplies.extract(_botReplies.begin());
    SendBotReply(reply.mapped());
  }
}

// True for less than 300 seconds of Tick time after the last reply: a bot that replied at 100 has
// just replied at 399, but not at 400.
bool Chats::HasJustReplied(std::int64_t bot) const {
  constexpr double Seconds = 5 * 60;
  auto lastReply = _lastReplyTimes.find(bot);
  return lastReply != _lastReplyTimes.end() && _elapsedSeconds < lastReply->second + Seconds;
}

void Chats::SendBotReply(const BotReply& reply) {
  // Recorded before the reply is chosen, so it also counts when there is no reaction to send
  // below.
  _lastReplyTimes[reply.from] = _elapsedSeconds;
  MarkAsRead(reply.from, reply.to);
  switch (reply.originalMessage.Type) {
    case data::ChatMessageType::Text: {
      auto payload = json::FromText<data::TextPayload>(reply.originalMessage.Data.text, json::Plain);
      // Starts at 0 for a new pair of bot and player. For bot 7, the third text reply has index 7
      // + 2 = 9, which picks the first reply of a rule with three.
      std::size_t& replyCount = _replyCounts[{reply.from, reply.to}];
      std::size_t botSpecificOffset = reply.from;  // each bot begins with a different reply
      std::string text = PickReply(payload->Text, botSpecificOffset + replyCount);
      ++replyCount;
      Deliver(reply.from, reply.to, data::ChatMessageType::Text, data::TextPayload{text});
      break;
    }
    case data::ChatMessageType::Gift:
      Deliver(reply.from, reply.to, data::ChatMessageType::Text, data::TextPayload{"❤️"});
      break;
    default:
      // Other types, such as reactions, get a random free reaction. The check prevents an index
      // into an empty list, in which case the bot stays silent.
      if (!_service.freeReactions.empty()) {
        int reaction = _random.Integer(0, static_cast<int>(_service.freeReactions.size()));
        Deliver(reply.from, reply.to, data::ChatMessageType::Reaction,
                data::ReactionPayload{_service.freeReactions[reaction]});
      }
  }
}

namespace {

struct TextMessage {
  std::string Text;

  JSON(Text)
};

// Here the friend's id comes in the body, while clearChat and the send routes read friendId from
// the query.
struct ReadChatRequest {
  std::int64_t FriendId = 0;

  JSON(FriendId)
};

/// Returns the timestamp of the last item on the previous page, or the highest possible value for the first page. The
/// next page repeats that item, so that no other one with the same timestamp is lost. Clients skip repeated items.
std::int64_t GetUntilTimestamp(const Call& call) {
  return call.FindNumber("lastMessageTimestamp").value_or(std::numeric_limits<std::int64_t>::max());
}

}  // namespace

// The handlers keep references to the service and its chats after this function returns, so the
// service must outlive them. The routes use the default options and thus need an access token,
// which makes call.player a real player.
void AddChatRoutes(Service& service) {
  Api& api = service.api;
  Chats& chats = service.chats;
  api.Add("GET /chats/getChats", [&](const Call& call) {
    // A missing or unknown folder means All.
    auto folder = call.Get("folder") == "Friends" ? data::ChatsFolder::Friends : data::ChatsFolder::All;
    return chats.GetAll(call.player, folder, static_cast<int>(call.GetNumber("chatsCount")), GetUntilTimestamp(call));
  });
  api.Add("GET /chats/getChat", [&](const Call& call) {
    return chats.Get(call.player, call.GetNumber("friendId"), static_cast<int>(call.GetNumber("messagesCount")),
                     GetUntilTimestamp(call));
  });
  api.Add("GET /chats/getUnreadChatsCount", [&](const Call& call) {
    return data::GetUnreadChatsCountResponse{.UnreadChatsCount = chats.CountUnread(call.player)};
  });
  api.Add("POST /chats/sendTextMessage", [&](const Call& call, const TextMessage& message) {
    // Also true for an empty text. The check doesn't trim the message, so surrounding spaces are
    // sent along.
    if (message.Text.find_first_not_of(" \t\r\n") == std::string::npos) {
      throw ApiError(Keys::SocialMessageEmpty);
    }
    // Counts bytes, not letters: 100 Cyrillic letters take 200 bytes in UTF-8.
    if (message.Text.size() > Chats::MaxTextBytes) {
      throw ApiError(Keys::SocialMessageTooLong);
    }
    return chats.Send(call.player, call.GetNumber("friendId"), data::ChatMessageType::Text,
                      data::TextPayload{message.Text});
  });
  api.Add("POST /chats/sendReaction", [&](const Call& call) {
    std::string reaction = call.Get("itemId");
    // The client chooses the item id freely, and Deliver would store any id, so the right to use
    // it is checked here.
    if (!service.canUseItem(call.player, reaction)) {
      throw ApiError(Keys::CollectionsPlayerDoesNotOwnsItem);
    }
    return chats.Send(call.player, call.GetNumber("friendId"), data::ChatMessageType::Reaction,
                      data::ReactionPayload{reaction});
  });
  api.Add("POST /chats/readChat",
          [&](const Call& call, const ReadChatRequest& request) { chats.MarkAsRead(call.player, request.FriendId); });
  api.Add("POST /chats/clearChat", [&](const Call& call) { chats.Clear(call.player, call.GetNumber("friendId")); });
  // Drives the clock for bot replies; while Tick isn't called, they stay in the queue.
  service.tickHandlers.push_back([&](double seconds) { chats.Tick(seconds); });
}

}  // namespace service
