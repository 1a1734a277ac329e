#include "global_chat.h"

#include "service.h"
#include "small_talk.h"
#include "util/result_keys.h"

namespace service {

namespace {

namespace Keys = client::ResultKeys;

constexpr const char* Topic = "GlobalChat";
constexpr std::size_t MostToRemember = 6;  // of what was said last, as nobody says it again
constexpr int GamesRequired = 3;
constexpr int SecondsBetweenMessages = 5;

data::GlobalChatMessageType TypeOf(const data::GlobalChatMessagePayload& payload) {
  return payload.index() == 0 ? data::GlobalChatMessageType::Text : data::GlobalChatMessageType::Reaction;
}

}  // namespace

GlobalChat::GlobalChat(Service& service) : _service(service) {
  service.database.Run(R"(
    create table if not exists global_messages (
      id integer primary key autoincrement,
      player integer not null references players on delete cascade,
      time integer not null,
      payload text not null,
      is_hidden integer not null default 0))");
  service.database.Run(R"(
    create table if not exists global_bans (
      player integer primary key references players on delete cascade,
      until integer))");
  if (!service.database.Find<int>("select id from global_messages limit 1")) {
    constexpr int Remarks = 14;
    for (int i = Remarks; i > 0; --i) {
      Chat(service.situation.Milliseconds() - i * 60'000LL);
    }
  }
}

void GlobalChat::Join(Client& client) {
  client.topic = Topic;
  client.peer->Call("GlobalChat_FullState", GetState(client.owner.Player));
}

void GlobalChat::Say(std::int64_t player, data::GlobalChatMessagePayload payload) {
  data::GlobalChatFullState state = GetState(player);
  if (!state.IsChatAvailable || state.CooldownEndTimestamp) {
    throw Refusal(Keys::AccessDenied);
  }
  Add(player, std::move(payload), _service.situation.Milliseconds());
}

void GlobalChat::Moderate(const Moderation& order) {
  Hub& hub = _service.social;
  if (order.Hides) {
    _service.database.Run("update global_messages set is_hidden = 1 where player = ?", order.PlayerId);
    for (const data::GlobalChatClientMessage& message : GetMessages()) {
      if (message.PlayerId == order.PlayerId) {
        hub.Call(Hub::OfTopic(Topic), "GlobalChat_MessageUpdated",
                 data::GlobalChatUpdatedClientMessage{message.Id, message.Payload, message.Timestamp, true});
      }
    }
  }
  if (order.Ban == 0) {
    _service.database.Run("delete from global_bans where player = ?", order.PlayerId);
    hub.Call(order.PlayerId, "GlobalChat_PlayerUnbanned", 0);
  } else if (order.Ban) {
    data::PlayerBannedNotification ban{.IsPermanent = *order.Ban < 0};
    if (!ban.IsPermanent) {
      ban.BanEndTimestamp = _service.situation.Milliseconds() + *order.Ban * 1000LL;
    }
    _service.database.Run("insert or replace into global_bans values (?, ?)", order.PlayerId, ban.BanEndTimestamp);
    hub.Call(order.PlayerId, "GlobalChat_PlayerBanned", ban);
  }
}

void GlobalChat::Tick(double seconds) {
  _silence -= seconds;
  if (_silence > 0 || _service.situation.OpponentWhims <= 0 || _service.social.Find(Hub::OfTopic(Topic)).empty()) {
    return;
  }
  _silence = _random.Number(8, 40) / _service.situation.OpponentWhims;
  Chat(_service.situation.Milliseconds());
}

/// Somebody who is made up says something.
void GlobalChat::Chat(std::int64_t time) {
  std::int64_t player = _random.Integer(1, Accounts::MadeUpPlayers + 1);
  if (!_service.smiles.empty() && _random.Integer(0, 5) == 0) {
    int smile = _random.Integer(0, static_cast<int>(_service.smiles.size()));
    Add(player, data::GlobalChatMessageReactionPayload{_service.smiles[smile]}, time);
  } else {
    std::string name = _service.accounts.GetCard(player).Name;
    std::string text;
    do {
      text = SaySomething(name, _random);
    } while (std::ranges::find(_remarks, text) != _remarks.end());
    _remarks.push_back(text);
    if (_remarks.size() > MostToRemember) {
      _remarks.pop_front();
    }
    Add(player, data::GlobalChatMessageTextPayload{text}, time);
  }
}

void GlobalChat::Add(std::int64_t player, data::GlobalChatMessagePayload payload, std::int64_t time) {
  Database& database = _service.database;
  database.Run("insert into global_messages (player, time, payload) values (?, ?, ?)", player, time,
               json::ToText(payload, json::Plain));
  std::int64_t id = database.LastId();
  database.Run("delete from global_messages where id <= ?", id - data::GlobalChatFullState::MaxMessagesCount);
  data::GlobalChatClientMessage message{.Id = std::to_string(id),
                                        .PlayerId = player,
                                        .Type = TypeOf(payload),
                                        .Payload = std::move(payload),
                                        .Timestamp = time,
                                        .PlayerPublic = _service.accounts.GetCard(player)};
  _service.social.Call(Hub::OfTopic(Topic), "GlobalChat_NewMessage", message);
}

std::vector<data::GlobalChatClientMessage> GlobalChat::GetMessages() const {
  std::vector<data::GlobalChatClientMessage> messages;
  for (auto& [id, player, time, text, isHidden] :
       _service.database.Get<std::int64_t, std::int64_t, std::int64_t, std::string, int>(
           "select id, player, time, payload, is_hidden from global_messages order by id")) {
    auto payload = *json::FromText<data::GlobalChatMessagePayload>(text, json::Plain);
    auto& message = messages.emplace_back();
    message.Id = std::to_string(id);
    message.PlayerId = player;
    message.Type = TypeOf(payload);
    message.Payload = std::move(payload);
    message.Timestamp = time;
    message.PlayerPublic = _service.accounts.GetCard(player);
    message.IsHidden = isHidden;
  }
  return messages;
}

data::GlobalChatFullState GlobalChat::GetState(std::int64_t player) const {
  Database& database = _service.database;
  std::int64_t now = _service.situation.Milliseconds();
  data::GlobalChatFullState state{.Messages = GetMessages()};
  auto bans = database.Get<std::optional<std::int64_t>>("select until from global_bans where player = ?", player);
  if (!bans.empty()) {
    state.BanEndTimestamp = std::get<0>(bans.front());
    state.IsBanned = state.BanEndTimestamp.value_or(now + 1) > now;
  }
  state.HasBindings =
      database.Find<int>("select 1 from identities where player = ? and provider != 'fingerprint' limit 1", player)
          .has_value();
  state.GamesPlayed = database.Find<int>("select won + lost + drawn from players where id = ?", player).value_or(0);
  state.GamesRequired = GamesRequired;
  state.CooldownBetweenMessagesSeconds = SecondsBetweenMessages;
  auto last =
      database.Find<std::int64_t>("select time from global_messages where player = ? order by id desc limit 1", player);
  if (last && std::abs(now - *last) < SecondsBetweenMessages * 1000) {  // the clock may have been set back
    state.CooldownEndTimestamp = *last + SecondsBetweenMessages * 1000;
  }
  state.IsChatAvailable = !state.IsBanned && state.HasBindings && state.GamesPlayed >= GamesRequired;
  return state;
}

void AddGlobalChat(Service& service) {
  GlobalChat& chat = service.globalChat;
  service.social.On("ConnectToGlobalChat", [&](Client& client) { chat.Join(client); });
  service.social.On("DisconnectFromGlobalChat", [](Client& client) { client.topic.clear(); });
  service.social.On("SendTextMessageToGlobalChat", [&](Client& client, const std::string& text) {
    constexpr std::size_t LongestText = 40'000;  // in bytes: there may be 1,000 letters, and an emoji can have forty
    if (text.empty() || text.size() > LongestText) {
      throw Refusal(text.empty() ? Keys::SocialMessageEmpty : Keys::SocialMessageTooLong);
    }
    chat.Say(client.owner.Player, data::GlobalChatMessageTextPayload{text});
  });
  service.social.On("SendReactionMessageToGlobalChat", [&](Client& client, const std::string& smile) {
    if (!service.owns(client.owner.Player, smile)) {
      throw Refusal(Keys::CollectionsPlayerDoesNotOwnsItem);
    }
    chat.Say(client.owner.Player, data::GlobalChatMessageReactionPayload{smile});
  });
  service.ticks.push_back([&](double seconds) { chat.Tick(seconds); });
}

}  // namespace service
