/*
 * Runs one chat that all players share, with its messages and bans in the database. Messages from
 * players and bots all end in Add, which stores them, drops the oldest and sends them to the
 * clients that have the chat open. GetState works out whether a player may write: Join shows the
 * result to the client, and Send applies it again to each message. Bots fill an empty chat at the
 * start, and Tick lets them go on talking while somebody reads.
 */
#include "global_chat.h"

#include "bot_replies.h"
#include "service.h"
#include "util/result_keys.h"

namespace service {

namespace {

namespace Keys = client::ResultKeys;

// A client reads the chat as long as its topic has this value. Join sets it, and
// DisconnectFromGlobalChat clears it.
constexpr const char* Topic = "GlobalChat";
constexpr int MinGames = 3;
constexpr int CooldownSeconds = 5;  // between two messages from the same player

// Relies on text being the first alternative of the payload variant. If the order there changes,
// this must change as well.
data::GlobalChatMessageType TypeOf(const data::GlobalChatMessagePayload& payload) {
  return payload.index() == 0 ? data::GlobalChatMessageType::Text : data::GlobalChatMessageType::Reaction;
}

}  // namespace

GlobalChat::GlobalChat(Service& service) : _service(service) {
  // With autoincrement, SQLite never reuses an id, even after rows are deleted. Add relies on that
  // when it trims the table, and GetMessages when it sorts by id.
  service.database.Run(R"(
    create table if not exists global_messages (
      id integer primary key autoincrement,
      player integer not null references players on delete cascade,
      time integer not null,
      payload text not null,
      is_hidden integer not null default 0))");
  // A player has at most one row. No row means no ban, and a row with an empty `until` means a
  // permanent one.
  service.database.Run(R"(
    create table if not exists global_bans (
      player integer primary key references players on delete cascade,
      until integer))");
  // Only an empty chat gets these messages. They run from 14 minutes ago to one minute ago, oldest
  // first, so that the order of ids matches the order of times. Sending them already uses the
  // accounts, the social hub and the free reactions, so the service must have set those up before
  // this constructor runs.
  if (!service.database.Find<int>("select id from global_messages limit 1")) {
    constexpr int InitialMessages = 14;
    constexpr std::int64_t MillisecondsPerMinute = 60'000;
    for (int minutesAgo = InitialMessages; minutesAgo > 0; --minutesAgo) {
      SendBotMessage(PickBot(), service.settings.NowMilliseconds() - minutesAgo * MillisecondsPerMinute);
    }
  }
}

// Can be called again for a client that has already joined; it then just gets a fresh state.
void GlobalChat::Join(Client& client) {
  client.topic = Topic;
  client.peer->Call("GlobalChat_FullState", GetState(client.owner.Player));
}

// Another counted game can unlock the chat, for example when a player goes from two games to
// three. A player can have several clients, and only those with the chat open are updated.
void GlobalChat::OnGameCounted(std::int64_t player) {
  for (Client* client : _service.social.Find(player)) {
    if (client->topic == Topic) {
      Join(*client);  // sends the new state
    }
  }
}

// Works out the state anew, so it doesn't matter what the client believes. The cooldown is checked
// separately, because IsChatAvailable doesn't include it. Bots go straight to Add and skip both
// checks.
void GlobalChat::Send(std::int64_t player, data::GlobalChatMessagePayload payload) {
  data::GlobalChatFullState state = GetState(player);
  if (!state.IsChatAvailable || state.CooldownEndTimestamp) {
    throw ApiError(Keys::AccessDenied);
  }
  Add(player, std::move(payload), _service.settings.NowMilliseconds());
}

void GlobalChat::Moderate(const Moderation& action) {
  if (action.HidesMessages) {
    HideMessages(action.PlayerId);
  }
  // An empty Ban leaves the player's ban as it is, and comparing it with 0 gives false. The test
  // below asks whether there is a value, not whether it differs from zero. So 0 lifts the ban,
  // 3600 bans for an hour, and -1 bans for good.
  bool liftsBan = action.Ban == 0;
  if (liftsBan) {
    LiftBan(action.PlayerId);
  } else if (action.Ban) {
    Ban(action.PlayerId, /*seconds=*/action.Ban.value());
  }
}

// Hides what has been written so far; later messages are visible again. The rows stay in the table
// with a flag, and readers get one update for each message of that player.
void GlobalChat::HideMessages(std::int64_t player) {
  _service.database.Run("update global_messages set is_hidden = 1 where player = ?", player);
  for (const data::GlobalChatClientMessage& message : GetMessages()) {
    if (message.PlayerId == player) {
      data::GlobalChatUpdatedClientMessage update{
          .Id = message.Id, .Payload = message.Payload, .Timestamp = message.Timestamp, .IsHidden = true};
      _service.social.Call(Hub::SubscribedTo(Topic), "GlobalChat_MessageUpdated", update);
    }
  }
}

void GlobalChat::Ban(std::int64_t player, int seconds) {
  // A negative duration means for good. The end then stays unset and is stored as null, which
  // GetState reads as permanent.
  data::PlayerBannedNotification ban{.IsPermanent = seconds < 0};
  if (!ban.IsPermanent) {
    // The 64-bit factor prevents an overflow: a ban of 30 days has 2,592,000,000 milliseconds.
    ban.BanEndTimestamp = _service.settings.NowMilliseconds() + seconds * 1000LL;
  }
  // Replaces an earlier ban, even if that one would have lasted longer.
  _service.database.Run("insert or replace into global_bans values (?, ?)", player, ban.BanEndTimestamp);
  _service.social.Call(player, "GlobalChat_PlayerBanned", ban);
}

void GlobalChat::LiftBan(std::int64_t player) {
  _service.database.Run("delete from global_bans where player = ?", player);
  _service.social.Call(player, "GlobalChat_PlayerUnbanned", Hub::NoData);
}

// Counts down to the next bot message. If nobody is reading or the chosen bot is offline, the
// countdown stays at or below zero, so the next call tries again at once. A bot activity of 2
// halves the pause to between 4 and 20 seconds; zero or less returns early, before the division.
void GlobalChat::Tick(double seconds) {
  double botActivity = _service.settings.BotActivity;
  _secondsToBotMessage -= seconds;
  if (_secondsToBotMessage > 0 || botActivity <= 0) {
    return;
  }
  bool hasReaders = !_service.social.Find(Hub::SubscribedTo(Topic)).empty();
  std::int64_t bot = PickBot();
  if (hasReaders && _service.accounts.IsOnline(bot)) {  // otherwise, the next call tries another one
    _secondsToBotMessage = _random.Number(8, 40) / botActivity;
    SendBotMessage(bot, _service.settings.NowMilliseconds());
  }
}

// The upper bound is excluded, so this gives ids from 1 to BotCount.
std::int64_t GlobalChat::PickBot() { return _random.Integer(1, Accounts::BotCount + 1); }

void GlobalChat::SendBotMessage(std::int64_t bot, std::int64_t time) {
  // One message in five is a reaction, provided that there are free ones to choose from.
  bool isReaction = !_service.freeReactions.empty() && _random.Integer(0, 5) == 0;
  if (isReaction) {
    int reaction = _random.Integer(0, static_cast<int>(_service.freeReactions.size()));
    Add(bot, data::GlobalChatMessageReactionPayload{_service.freeReactions[reaction]}, time);
  } else {
    std::string botName = _service.accounts.GetPublicInfo(bot).Name;
    Add(bot, data::GlobalChatMessageTextPayload{PickNewRemark(botName)}, time);
  }
}

// The recent remarks are shared by all bots, so one bot doesn't repeat what another has just said.
// Reactions aren't remembered. The loop only ends if the bot has a remark that isn't among the
// last six.
std::string GlobalChat::PickNewRemark(const std::string& botName) {
  constexpr std::size_t MaxRecentRemarks = 6;  // each bot has more to choose from, so a new one is always left
  std::string remark;
  do {
    remark = PickRemark(botName, _random);
  } while (std::ranges::find(_recentRemarks, remark) != _recentRemarks.end());
  _recentRemarks.push_back(remark);
  if (_recentRemarks.size() > MaxRecentRemarks) {
    _recentRemarks.pop_front();
  }
  return remark;
}

// Checks nothing, so callers must have made sure that the player may write.
void GlobalChat::Add(std::int64_t player, data::GlobalChatMessagePayload payload, std::int64_t time) {
  Database& database = _service.database;
  database.Run("insert into global_messages (player, time, payload) values (?, ?, ?)", player, time,
               json::ToText(payload, json::Plain));
  std::int64_t id = database.LastId();
  // Trims by id, not by count. With a maximum of 100 and a new id of 250, everything up to 150
  // goes and 151 to 250 stay.
  database.Run("delete from global_messages where id <= ?", id - data::GlobalChatFullState::MaxMessagesCount);
  // The fields are initialized in this order, so the type is read from the payload before the
  // payload is moved away.
  data::GlobalChatClientMessage message{.Id = std::to_string(id),
                                        .PlayerId = player,
                                        .Type = TypeOf(payload),
                                        .Payload = std::move(payload),
                                        .Timestamp = time,
                                        .PlayerPublic = _service.accounts.GetPublicInfo(player)};
  _service.social.Call(Hub::SubscribedTo(Topic), "GlobalChat_NewMessage", message);
}

// Returns hidden messages too, marked as such.
std::vector<data::GlobalChatClientMessage> GlobalChat::GetMessages() const {
  auto rows = _service.database.Get<std::int64_t, std::int64_t, std::int64_t, std::string, bool>(
      "select id, player, time, payload, is_hidden from global_messages order by id");
  std::vector<data::GlobalChatClientMessage> messages;
  std::int64_t now = _service.settings.NowMilliseconds();
  for (const auto& [id, player, time, text, isHidden] : rows) {
    // Expects each row to hold what Add wrote. If the payload's format changes, rows stored
    // earlier must still be readable, because a failed parse isn't handled here.
    auto payload = *json::FromText<data::GlobalChatMessagePayload>(text, json::Plain);
    auto& message = messages.emplace_back();
    message.Id = std::to_string(id);
    message.PlayerId = player;
    message.Type = TypeOf(payload);
    message.Payload = std::move(payload);
    // Clients start a cooldown at their last message, which would be in the future if the clock was set back.
    message.Timestamp = std::min(time, now);
    // Looked up now rather than stored with the message, so old messages show the author's current
    // details.
    message.PlayerPublic = _service.accounts.GetPublicInfo(player);
    message.IsHidden = isHidden;
  }
  return messages;
}

data::GlobalChatFullState GlobalChat::GetState(std::int64_t player) const {
  Database& database = _service.database;
  std::int64_t now = _service.settings.NowMilliseconds();
  data::GlobalChatFullState state{.Messages = GetMessages()};
  // Fetches rows instead of a single value, to tell a permanent ban, which is a row with null,
  // from no ban at all.
  auto bans = database.Get<std::optional<std::int64_t>>("select until from global_bans where player = ?", player);
  if (!bans.empty()) {
    auto [banEnd] = bans.front();
    state.BanEndTimestamp = banEnd;
    bool isPermanent = !banEnd.has_value();
    // A ban that has run out keeps its row, but no longer counts. The first test also protects the
    // second from reading an empty end.
    state.IsBanned = isPermanent || *banEnd > now;
  }
  // New players sign in with the fingerprint of their device, so that doesn't count as a linked account.
  state.HasBindings =
      database.Find<int>("select 1 from identities where player = ? and provider != 'fingerprint' limit 1", player)
          .has_value();
  state.GamesPlayed = database.Find<int>("select won + lost + drawn from players where id = ?", player).value_or(0);
  state.GamesRequired = MinGames;
  state.CooldownBetweenMessagesSeconds = CooldownSeconds;
  auto lastMessageTime =
      database.Find<std::int64_t>("select time from global_messages where player = ? order by id desc limit 1", player);
  // Compare the absolute difference, because the clock may have been set back since the last message.
  if (lastMessageTime && std::abs(now - *lastMessageTime) < CooldownSeconds * 1000) {
    // After a message two seconds ago, the end is three seconds ahead. Otherwise the field stays
    // unset, which Send takes as permission.
    state.CooldownEndTimestamp = *lastMessageTime + CooldownSeconds * 1000;
  }
  state.IsChatAvailable = !state.IsBanned && state.HasBindings && state.GamesPlayed >= MinGames;
  return state;
}

// Connects the chat to the hub's methods and to the service's clock. The handlers refer to
// service.globalChat, which must outlive them.
void AddGlobalChatMethods(Service& service) {
  GlobalChat& chat = service.globalChat;
  service.social.On("ConnectToGlobalChat", [&](Client& client) { chat.Join(client); });
  service.social.On("DisconnectFromGlobalChat", [](Client& client) { client.topic.clear(); });
  service.social.On("SendTextMessageToGlobalChat", [&](Client& client, const std::string& text) {
    if (text.empty()) {
      throw ApiError(Keys::SocialMessageEmpty);
    }
    // The limit is in bytes, so in UTF-8 a letter with an accent uses up more than one.
    if (text.size() > Chats::MaxTextBytes) {
      throw ApiError(Keys::SocialMessageTooLong);
    }
    chat.Send(client.owner.Player, data::GlobalChatMessageTextPayload{text});
  });
  service.social.On("SendReactionMessageToGlobalChat", [&](Client& client, const std::string& reaction) {
    // Ownership is checked here, because Send doesn't look at what the payload contains.
    if (!service.canUseItem(client.owner.Player, reaction)) {
      throw ApiError(Keys::CollectionsPlayerDoesNotOwnsItem);
    }
    chat.Send(client.owner.Player, data::GlobalChatMessageReactionPayload{reaction});
  });
  service.tickHandlers.push_back([&](double seconds) { chat.Tick(seconds); });
}

}  // namespace service
