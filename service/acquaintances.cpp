#include <algorithm>

#include "service.h"

namespace service {

namespace {

/// Something that somebody who is made up does to a player.
struct Deed {
  std::int64_t From = 0;
  std::int64_t PlayerId = 0;
  std::string What;  // ask, accept, reject, cancel, part, invite, gift

  JSON(From, PlayerId, What)
};

/// Lets those who are made up behave like people one gets to know: after a while they answer requests, they ask whom
/// they have played with, invite their friends to a table, and send them something now and then.
class Acquaintances {
 public:
  explicit Acquaintances(Service& service) : _service(service) {
    service.database.Run(R"(
      create table if not exists approaches (
        player integer primary key references players on delete cascade,
        time integer not null))");
  }

  void Do(const Deed& deed) {
    Friendships& friendships = _service.friendships;
    const std::map<std::string, std::function<void()>> deeds = {
        {"ask", [&] { friendships.Request(deed.From, deed.PlayerId); }},
        {"accept", [&] { friendships.Accept(deed.From, deed.PlayerId); }},
        {"reject", [&] { friendships.Reject(deed.From, deed.PlayerId); }},
        {"cancel", [&] { friendships.Cancel(deed.From, deed.PlayerId); }},
        {"part", [&] { friendships.Abort(deed.From, deed.PlayerId); }},
        {"invite", [&] { Invite(deed.From, deed.PlayerId); }},
        {"gift",
         [&] { _service.gifts.Send(deed.From, deed.PlayerId, Presents[_random.Integer(0, std::size(Presents))]); }}};
    deeds.at(deed.What)();
  }

  void Pass(double seconds) {
    _time += seconds;
    if (_time < _next) {
      return;
    }
    _next = _time + SecondsBetweenLooks;
    std::set<std::int64_t> players;
    for (const Client* client : _service.social.Find(Hub::Everybody)) {
      players.insert(client->owner.Player);
    }
    for (std::int64_t player : players) {
      ThinkOf(player);
    }
    std::erase_if(_tables, [this](const auto& table) { return IsOver(table.first, table.second); });
  }

 private:
  static constexpr double SecondsBetweenLooks = 1;
  static constexpr const char* Presents[] = {"rose", "coffee", "teddy"};

  struct Host {
    std::int64_t player;
    double waitsUntil;
  };

  void ThinkOf(std::int64_t player) {
    const std::vector<Friendships::Tie> ties = _service.friendships.GetAll(player);
    // Many friends together do no more than three, or they would be a nuisance.
    auto friends = std::ranges::count(ties, data::FriendStatus::Friend, &Friendships::Tie::status);
    double share = 1 / std::max(3.0, static_cast<double>(friends));
    for (const Friendships::Tie& tie : ties) {
      if (!Accounts::IsMadeUp(tie.other) || !_service.accounts.IsOnline(tie.other)) {
        continue;
      }
      if (tie.status == data::FriendStatus::RequestSent) {
        Answer(tie, player);
      } else if (tie.status == data::FriendStatus::Friend) {
        if (Happens(share / 400)) {
          Try({tie.other, player, "invite"});
        } else if (Happens(share / 1200)) {
          Try({tie.other, player, "gift"});
        }
      }
    }
    for (const Hub* hub : {&_service.quarn.tableHub, &_service.domino.tableHub}) {
      const Room* room = _service.rooms.FindOf(player, *hub);
      if (room && room->HasPlayed() && Happens(1.0 / 120) && IsOpenForStrangers(player)) {
        AskAt(*room, player);
      }
    }
  }

  /// Each takes a time of his own, and some never want to.
  void Answer(const Friendships::Tie& tie, std::int64_t player) {
    auto character = (tie.other * 31 + player) % 10;
    double seconds = (4 + static_cast<double>(character) * 3) * _service.situation.OpponentDelay;
    auto passed = std::abs(_service.situation.Milliseconds() - tie.time);  // the clock may have been set back
    if (static_cast<double>(passed) >= seconds * 1000) {
      bool isShy = character == 9 && _service.situation.OpponentWhims > 0;
      Try({tie.other, player, isShy ? "reject" : "accept"});
    }
  }

  void AskAt(const Room& room, std::int64_t player) {
    for (const Sitter& sitter : room.Sitters()) {
      if (sitter.isMadeUp && _service.friendships.Find(player, sitter.Id()).Status == data::FriendStatus::NotFriend) {
        _service.database.Run("insert or replace into approaches values (?, ?)", player, _service.situation.Seconds());
        Try({sitter.Id(), player, "ask"});
        return;
      }
    }
  }

  /// Once in an evening, and not while the game itself is still new.
  bool IsOpenForStrangers(std::int64_t player) {
    constexpr int GamesBefore = 5;
    constexpr std::int64_t Evening = 8 * 60 * 60;
    return _service.database
        .Find<int>(
            "select 1 from players left join approaches on player = id where id = ? and won + lost + drawn >= ? "
            "and coalesce(time, 0) < ?",
            player, GamesBefore, _service.situation.Seconds() - Evening)
        .has_value();
  }

  void Invite(std::int64_t from, std::int64_t to) {
    constexpr double Patience = 60;
    if (const Room* room = _service.inviteToTable(from, to)) {
      _tables[room->id] = {from, _time + Patience};
    }
  }

  /// Who waits for nobody goes.
  bool IsOver(const std::string& id, const Host& host) {
    Room* room = _service.rooms.Find(id);
    bool isAlone = room && !room->HasPeople();
    if (isAlone && _time > host.waitsUntil && room->Find(host.player)) {
      room->Exit(host.player);
    }
    return !isAlone || _time > host.waitsUntil;
  }

  void Try(const Deed& deed) {
    try {
      Do(deed);
    } catch (const Refusal&) {  // it was not to be
    }
  }

  bool Happens(double chanceASecond) {
    return _random.Number(0, 1) < chanceASecond * SecondsBetweenLooks * _service.situation.OpponentWhims;
  }

  Service& _service;
  core::Random _random;
  double _time = 0;
  double _next = 0;
  std::map<std::string, Host> _tables;  // at which somebody waits for a friend
};

}  // namespace

void AddAcquaintances(Service& service, bool hasControl) {
  auto acquaintances = std::make_shared<Acquaintances>(service);
  service.ticks.push_back([=](double seconds) { acquaintances->Pass(seconds); });
  if (hasControl) {
    service.api.AddBeside("POST /control/acquaintance", ForAnybody,
                          [=](const Call&, const Deed& deed) { acquaintances->Do(deed); });
  }
}

}  // namespace service
