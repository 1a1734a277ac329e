#include <algorithm>

#include "service.h"

namespace service {

namespace {

/// A social action that the bot `From` performs towards a player, such as a friend request.
struct BotAction {
  std::int64_t From = 0;
  std::int64_t PlayerId = 0;
  std::string What;  // one of the keys in Perform

  JSON(From, PlayerId, What)
};

/// Simulates the social life of bots. They respond to friend requests after a while, send requests to players they have
/// played with, and occasionally invite their friends to a table or send them a gift.
class SocialBots {
 public:
  explicit SocialBots(Service& service) : _service(service) {
    service.database.Run(R"(
      create table if not exists approaches (
        player integer primary key references players on delete cascade,
        time integer not null))");
  }

  void Perform(const BotAction& action) {
    Friendships& friendships = _service.friendships;
    const std::map<std::string, std::function<void()>> actions = {
        {"ask", [&] { friendships.Request(action.From, action.PlayerId); }},
        {"accept", [&] { friendships.Accept(action.From, action.PlayerId); }},
        {"reject", [&] { friendships.Reject(action.From, action.PlayerId); }},
        {"cancel", [&] { friendships.CancelRequest(action.From, action.PlayerId); }},
        {"part", [&] { friendships.Unfriend(action.From, action.PlayerId); }},
        {"invite", [&] { Invite(action.From, action.PlayerId); }},
        {"gift",
         [&] { _service.gifts.Send(action.From, action.PlayerId, GiftIds[_random.Integer(0, std::size(GiftIds))]); }}};
    actions.at(action.What)();
  }

  void Tick(double seconds) {
    _elapsedSeconds += seconds;
    if (_elapsedSeconds < _nextCheckTime) {
      return;
    }
    _nextCheckTime = _elapsedSeconds + CheckIntervalSeconds;
    std::set<std::int64_t> players;
    for (const Client* client : _service.social.Find(Hub::Everybody)) {
      players.insert(client->owner.Player);
    }
    for (std::int64_t player : players) {
      InteractWith(player);
    }
    std::erase_if(_hostedTables, [this](const auto& table) {
      const auto& [roomId, host] = table;
      return !ContinueHosting(roomId, host);
    });
  }

 private:
  static constexpr double CheckIntervalSeconds = 1;
  static constexpr const char* GiftIds[] = {"rose", "coffee", "teddy"};

  struct Host {
    std::int64_t bot;
    double waitsUntil;
  };

  void InteractWith(std::int64_t player) {
    const std::vector<Friendships::Relationship> relationships = _service.friendships.GetFriendsAndRequests(player);
    auto friendCount =
        std::ranges::count(relationships, data::FriendStatus::Friend, &Friendships::Relationship::status);
    for (const Friendships::Relationship& relationship : relationships) {
      if (!Accounts::IsBot(relationship.other)) {
        continue;
      }
      bool isOnline = _service.accounts.IsOnline(relationship.other);
      if (relationship.status == data::FriendStatus::RequestSent) {
        RespondToFriendRequest(relationship, player, isOnline);
      } else if (relationship.status == data::FriendStatus::Friend && isOnline) {
        InviteOrSendGift(relationship.other, player, friendCount);
      }
    }
    for (const Hub* hub : {&_service.quarn.tableHub, &_service.domino.tableHub}) {
      const Room* room = _service.rooms.FindByPlayer(player, *hub);
      if (room && room->HasStartedGame() && WithChance(1.0 / 120) && CanBeApproached(player)) {
        SendFriendRequest(*room, player);
      }
    }
  }

  /// If the player has more than three friends, each of them sends fewer invitations and gifts, so that the player
  /// doesn't get too many.
  void InviteOrSendGift(std::int64_t from, std::int64_t to, std::ptrdiff_t friendCount) {
    double chanceFactor = 1 / std::max(3.0, static_cast<double>(friendCount));
    if (WithChance(chanceFactor / 400)) {
      TryPerform({from, to, "invite"});
    } else if (WithChance(chanceFactor / 1200)) {
      TryPerform({from, to, "gift"});
    }
  }

  /// Some bots respond sooner than others, and some always reject. A bot that is asleep responds only to requests that
  /// it must have seen before.
  void RespondToFriendRequest(const Friendships::Relationship& relationship, std::int64_t player, bool isOnline) {
    constexpr double SecondsOfSleep = 8 * 60 * 60;
    auto personality = (relationship.other * 31 + player) % 10;
    double delaySeconds =
        isOnline ? (4 + static_cast<double>(personality) * 3) * _service.settings.BotDelayFactor : SecondsOfSleep;
    auto elapsedMilliseconds =
        std::abs(_service.settings.NowMilliseconds() - relationship.time);  // the clock may have been set back
    if (static_cast<double>(elapsedMilliseconds) >= delaySeconds * 1000) {
      bool isShy = personality == 9 && _service.settings.BotActivity > 0;
      TryPerform({relationship.other, player, isShy ? "reject" : "accept"});
    }
  }

  void SendFriendRequest(const Room& room, std::int64_t player) {
    for (const RoomPlayer& roomPlayer : room.Players()) {
      if (roomPlayer.isBot &&
          _service.friendships.GetStatus(player, roomPlayer.Id()).Status == data::FriendStatus::NotFriend) {
        _service.database.Run("insert or replace into approaches values (?, ?)", player,
                              _service.settings.NowSeconds());
        TryPerform({roomPlayer.Id(), player, "ask"});
        return;
      }
    }
  }

  /// Returns true if the player isn't new to the game and no bot has contacted them in the last eight hours.
  bool CanBeApproached(std::int64_t player) {
    constexpr int MinGames = 5;
    constexpr std::int64_t CooldownSeconds = 8 * 60 * 60;
    auto found = _service.database.Find<int>(
        "select 1 from players left join approaches on player = id where id = ? and won + lost + drawn >= ? "
        "and coalesce(time, 0) < ?",
        player, MinGames, _service.settings.NowSeconds() - CooldownSeconds);
    return found.has_value();
  }

  void Invite(std::int64_t from, std::int64_t to) {
    constexpr double InviteTimeoutSeconds = 60;
    if (const Room* room = _service.inviteToTable(from, to)) {
      _hostedTables[room->id] = {from, _elapsedSeconds + InviteTimeoutSeconds};
    }
  }

  /// Makes the bot leave its table if the invited player doesn't join in time. Returns true if the bot is still
  /// waiting.
  bool ContinueHosting(const std::string& roomId, const Host& host) {
    Room* room = _service.rooms.Find(roomId);
    bool isAlone = room && !room->HasHumans();
    if (!isAlone) {
      return false;
    }
    if (_elapsedSeconds <= host.waitsUntil) {
      return true;
    }
    if (room->Find(host.bot)) {
      room->Exit(host.bot);
    }
    return false;
  }

  void TryPerform(const BotAction& action) {
    try {
      Perform(action);
    } catch (const ApiError&) {  // not possible at the moment
    }
  }

  bool WithChance(double chancePerSecond) {
    return _random.Number(0, 1) < chancePerSecond * CheckIntervalSeconds * _service.settings.BotActivity;
  }

  Service& _service;
  core::Random _random;
  double _elapsedSeconds = 0;
  double _nextCheckTime = 0;
  std::map<std::string, Host> _hostedTables;  // where a bot waits for a friend, by room id
};

}  // namespace

void AddSocialBots(Service& service, bool hasControlRoutes) {
  auto socialBots = std::make_shared<SocialBots>(service);
  service.tickHandlers.push_back([=](double seconds) { socialBots->Tick(seconds); });
  if (hasControlRoutes) {
    service.api.AddAtRoot("POST /control/acquaintance", PublicRoute,
                          [=](const Call&, const BotAction& action) { socialBots->Perform(action); });
  }
}

}  // namespace service
