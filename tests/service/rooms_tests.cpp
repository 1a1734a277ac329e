#include <gtest/gtest.h>

#include "service/leagues/league_rules.h"
#include "service/rooms/room_of.h"
#include "service/service.h"
#include "temporary_folder.h"
#include "util/result_keys.h"

namespace service {

namespace {

namespace Keys = client::ResultKeys;

using Game = data::QuarnGame;
using State = Room::State;
using PlayerState = Room::PlayerState;
using Ending = data::PlayerGameResultType;

/// Each player moves once, by their seats. The first has won then, and the last has lost.
class ShortMatch : public Match<Game> {
 public:
  explicit ShortMatch(int seats) : _seats(seats) {}

  data::QuarnRoomGameData ShowTable(int) const override { return {}; }
  data::QuarnRoomPlayerGameData ShowSeat(int seat, int) const override {
    return {.State = seat < _next ? data::QuarnRoomPlayerGameplayState::Finisher
                                  : data::QuarnRoomPlayerGameplayState::Attacker};
  }
  std::vector<int> Acting() const override { return _result ? std::vector<int>() : std::vector{_next}; }
  double Pause() const override { return 1; }
  void Leave(int seat, bool isTimeout) override { End(seat, isTimeout ? Ending::Timeout : Ending::Surrender); }
  std::optional<std::vector<Outcome>> Result() const override { return _result; }
  data::GameOverOutcome HowItEnded() const override { return {}; }
  bool PlayFor(int seat, core::Random&) override { return Move(seat).empty(); }
  double ThinkingTime(int, core::Random& random) const override { return random.Number(1, 4); }

  std::string Move(int seat) {
    if (seat != _next) {
      return "not_your_turn";
    }
    if (++_next == _seats) {
      End(seat, Ending::Lose);
    }
    return "";
  }

 private:
  void End(int loser, Ending how) {
    _result.emplace();
    for (int seat = 0; seat < _seats; ++seat) {
      _result->push_back(seat == loser ? Outcome{how, _seats} : Outcome{seat ? Ending::Finish : Ending::Win, seat + 1});
    }
  }

  int _seats;
  int _next = 0;
  std::optional<std::vector<Outcome>> _result;
};

std::string Move(AnyMatch& match, int seat) { return dynamic_cast<ShortMatch&>(match).Move(seat); }

/// Lets one see its results.
struct Table : RoomOf<data::LobbyRoom<Game>> {
  using RoomOf::_gameOver;
  using RoomOf::RoomOf;
};

/// A service without a network, whose time passes as fast as one likes.
class RoomsTest : public testing::Test {
 protected:
  RoomsTest() { Restart(); }

  void Restart() {
    service.reset();
    service.emplace(folder);
    service->quarn.deal = [](const data::QuarnSettings& settings, core::Random&) {
      return std::make_unique<ShortMatch>(settings.Seats);
    };
    service->situation.OpponentWhims = 0;
  }

  /// A table with this many new players, at which nobody else can sit down.
  Room& Open(int seats, int bet = 500) {
    data::RoomSettingsOf<Game> settings;
    settings.Bet = bet;
    settings.IsPrivate = true;
    settings.SpecificGameSettings.Seats = seats;
    players.clear();
    for (int i = 0; i < seats; ++i) {
      players.push_back(service->accounts.Create());
    }
    room = &service->rooms.Add(std::make_unique<Table>(*service, service->quarn, settings, players[0]));
    for (std::int64_t player : players) {
      room->SitDown(player);
      room->Connect(player, true);
    }
    Pass(0.1);
    return *room;
  }

  void Begin() {
    for (std::int64_t player : players) {
      room->Ready(player);
    }
    EXPECT_EQ(room->GetState(), State::Gameplay);
  }

  void Pass(double seconds) { service->rooms.Pass(seconds); }

  PlayerState StateOf(int player) const { return room->Find(players[player])->state; }

  std::vector<std::int64_t> Chips() {
    std::vector<std::int64_t> chips;
    for (std::int64_t player : players) {
      chips.push_back(service->accounts.CountChips(player));
    }
    return chips;
  }

  template <class Game>
  Room& Join(Lobby<Game>& lobby, std::int64_t player, int bet, const char* game) {
    data::RoomSettingsOf<Game> settings;
    settings.Bet = bet;
    settings.SpecificGameSettings = *json::FromText<typename Game::Settings>(game, json::HubPayloads);
    using Table = RoomOf<data::LobbyRoom<Game>>;
    Room& table = service->rooms.Add(std::make_unique<Table>(*service, lobby, settings, 0));
    table.SitDown(player);
    table.Connect(player, true);
    return table;
  }

  /// Two who can invite each other.
  std::pair<std::int64_t, std::int64_t> MakeFriends() {
    std::int64_t one = service->accounts.Create();
    std::int64_t other = service->accounts.Create();
    service->friendships.Request(one, other);
    service->friendships.Accept(other, one);
    return {one, other};
  }

  /// Does what is asked of a player. Tells whether he is still at a table.
  bool ActFor(std::int64_t player) {
    for (const Hub* hub : {&service->quarn.tableHub, &service->domino.tableHub}) {
      if (Room* table = service->rooms.FindOf(player, *hub)) {
        PlayerState state = table->Find(player)->state;
        if (state == PlayerState::Confirmation) {
          table->Ready(player);
        } else if (state == PlayerState::RaiseBetConfirmation) {
          table->AcceptRaise(player);
        } else {
          table->PlayFor(player);
        }
        return true;
      }
    }
    return false;
  }

  template <class Action>
  static std::string Try(Action action) {
    try {
      action();
      return "";
    } catch (const Refusal& refusal) {
      return refusal.what();
    }
  }

  TemporaryFolder folder;
  std::optional<Service> service;
  Room* room = nullptr;
  std::vector<std::int64_t> players;
};

using Chips = std::vector<std::int64_t>;

constexpr const char* QuarnTables[] = {R"({"seats":2,"deckSize":24,"mode":"ThrowIn"})",
                                       R"({"seats":6,"deckSize":52,"mode":"Transferring","throwInMode":"All"})",
                                       R"({"seats":4,"deckSize":36,"mode":"ThrowIn","throwInMode":"Neighbours"})"};
constexpr const char* DominoTables[] = {R"({"seats":4,"mode":"Goat","targetScore":51,"teamSize":"Duo"})",
                                        R"({"seats":3,"mode":"AllFives","targetScore":100,"teamSize":"Solo"})",
                                        R"({"seats":2,"mode":"Classic","targetScore":50,"teamSize":"Solo"})"};

TEST_F(RoomsTest, PlayersGetReadyPlayAndPlayAgain) {
  Open(3);
  for (int game = 0; game < 2; ++game) {
    EXPECT_EQ(room->GetState(), State::Checking);
    EXPECT_EQ(StateOf(0), PlayerState::Confirmation);
    Begin();
    EXPECT_EQ(Chips()[0], game ? 4834 : 4500);
    for (std::int64_t player : players) {
      Pass(5);
      room->Play(player, Move);
    }
    Pass(1);
    EXPECT_EQ(room->Find(players[0])->revenue, 334);
    EXPECT_EQ(room->Find(players[1])->place, 2);
    Pass(10);
    Pass(0.1);
  }
  EXPECT_EQ(Chips(), (::service::Chips{5668, 5332, 4000}));
  auto counts = service->database.Get<int, int>("select won, lost from players where id = ?", players[2]);
  EXPECT_EQ(counts.front(), std::tuple(0, 2));
}

TEST_F(RoomsTest, TheOthersSeeAtOnceWhoHasRisen) {
  AddLeagues(*service);
  service->leagues.Pass();  // which begins a season
  Open(2);
  service->leagues.Score(players[0], AllLeagues()[0].breakthroughScore - 1);
  Begin();
  for (std::int64_t player : players) {
    Pass(5);
    room->Play(player, Move);
  }
  const std::string& league = AllLeagues()[1].id;
  EXPECT_EQ(room->Find(players[0])->card.LeagueId, league);
  EXPECT_EQ(dynamic_cast<Table&>(*room)._gameOver->PlayerResults->front().LeagueId, league);
}

TEST_F(RoomsTest, TheStakesAreRaisedIfAllAgree) {
  struct Case {
    std::vector<bool> answers;  // of the other two
    std::int64_t chips;
  };
  for (const Case& each : {Case{{true, true}, 4000}, Case{{true, false}, 4500}, Case{{false, true}, 4500}}) {
    Open(3);
    EXPECT_EQ(room->BetToRaise(), 1000);
    room->Ready(players[1]);
    room->InitiateRaise(players[0]);
    EXPECT_EQ(StateOf(1), PlayerState::RaiseBetConfirmationButReady);
    EXPECT_EQ(StateOf(2), PlayerState::RaiseBetConfirmation);
    EXPECT_EQ(Try([&] { room->InitiateRaise(players[2]); }), Keys::RoomRaiseBetAlreadyInitiated);
    EXPECT_EQ(Try([&] { room->AcceptRaise(players[0]); }), Keys::PlayerStateIsNotRaiseBetConfirmation);
    for (int i = 0; i < 2; ++i) {
      EXPECT_EQ(room->GetState(), State::Checking);
      each.answers[i] ? room->AcceptRaise(players[i + 1]) : room->DeclineRaise(players[i + 1]);
    }
    EXPECT_EQ(room->GetState(), State::Gameplay);
    EXPECT_EQ(Chips(), ::service::Chips(3, each.chips));
  }
}

/// At a table for anybody, too. Whoever is invited may have to find the invitation first.
TEST_F(RoomsTest, NobodyElseTakesThePlaceOfAFriendWhoIsInvited) {
  auto [host, guest] = MakeFriends();
  Room& table = Join(service->domino, host, 500, DominoTables[0]);
  table.LetChooseGuests();
  for (int i = 0; i < 3; ++i) {
    Pass(6);
  }
  EXPECT_EQ(table.Sitters().size(), 1);
  table.Invite(host, guest);
  for (int i = 0; i < 8; ++i) {
    Pass(10);
  }
  EXPECT_EQ(table.Sitters().size(), 3);
  table.SitDown(guest);
  EXPECT_EQ(table.Find(guest)->seat, 2) << "to play with his friend, not against him";

  table.Exit(guest);
  table.Invite(host, guest);
  Pass(95);
  Pass(5);
  EXPECT_EQ(table.Sitters().size(), 4);
  EXPECT_FALSE(table.Find(guest));
}

TEST_F(RoomsTest, NobodySleepsWhilePlaying) {
  AddSocial(*service);
  service->situation.OpponentWhims = 1;
  std::int64_t sleeper = 1;
  while (service->accounts.IsOnline(sleeper)) {
    ++sleeper;
  }
  std::int64_t host = service->accounts.Create();
  Room& table = Join(service->domino, host, 100, DominoTables[0]);
  table.SitDown(sleeper);
  EXPECT_TRUE(service->accounts.IsOnline(sleeper));
  table.Exit(sleeper);
  EXPECT_FALSE(service->accounts.IsOnline(sleeper));
}

TEST_F(RoomsTest, NobodyIsInvitedToStrangers) {
  auto [host, guest] = MakeFriends();
  Room& table = Join(service->domino, host, 500, DominoTables[0]);
  service->rooms.LetSomebodyCome(table);
  service->invites.Send(table, host, guest);
  table.Exit(host);
  EXPECT_EQ(service->invites.GetHistory("Domino", guest).TableInvites.at(0).LastInvite.State,
            data::TableInviteState::Outdated);
}

TEST_F(RoomsTest, WhoCannotPlayHasToGo) {
  Open(3);
  room->Ready(players[0]);
  room->Connect(players[1], false);
  Pass(17);
  EXPECT_EQ(room->Sitters().size(), 3u) << "as friends have more time";
  Pass(30);
  EXPECT_EQ(room->GetState(), State::Waiting);
  EXPECT_EQ(room->Sitters().size(), 1u);
  Pass(40);
  EXPECT_TRUE(room->Find(players[0]));
  room->Connect(players[0], false);
  Pass(20);
  EXPECT_TRUE(room->Find(players[0]));
  Pass(20);
  EXPECT_FALSE(service->rooms.FindOf(players[0], service->quarn.tableHub));

  Open(2, 5000);
  Begin();
  room->Surrender(players[1]);
  EXPECT_EQ(Chips(), (::service::Chips{10000, 0}));
  Pass(20);
  EXPECT_TRUE(room->Find(players[0]));
  EXPECT_FALSE(room->Find(players[1]));

  Open(2);
  service->accounts.Pay(players[0], data::Currency::Chips, -4600, "");
  room->Ready(players[0]);
  room->Ready(players[1]);
  EXPECT_FALSE(room->Find(players[0]));
  EXPECT_EQ(room->GetState(), State::Waiting);

  service->situation.Works.emplace();
  Pass(0.1);
  EXPECT_FALSE(service->rooms.FindOf(players[1], service->quarn.tableHub));
}

/// Two people at a table, one of whom acts at once.
class SlowPlayerTest : public RoomsTest {
 protected:
  template <class Game>
  void Begin(Lobby<Game>& lobby, const char* game) {
    AddRooms(*service);
    service->situation.Seed = 7;
    players = {service->accounts.Create(), service->accounts.Create()};
    room = &Join(lobby, players[0], 500, game);
    room->SitDown(players[1]);
    room->Connect(players[1], true);
    Pass(0.1);
    RoomsTest::Begin();
  }

  /// Plays to the end of the game. Gives how many turns the first player had.
  int Play(const std::function<bool(int turn)>& isThere) {
    int turns = 0;
    for (bool hadTurn = false; !room->Find(players[0])->place; Pass(0.5)) {
      bool hasTurn = room->Find(players[0])->timer.has_value();
      turns += hasTurn && !hadTurn;
      hadTurn = hasTurn;
      for (int i = 0; i < 2; ++i) {
        const Sitter& sitter = *room->Find(players[i]);
        if (sitter.timer && !sitter.helpTime && (i == 1 || isThere(turns))) {
          room->PlayFor(players[i]);
        }
      }
    }
    return turns;
  }
};

TEST_F(SlowPlayerTest, TwoMissedTurnsInARowLoseTheGame) {
  Begin(service->domino, DominoTables[2]);
  EXPECT_GT(Play([](int turn) { return turn % 2 == 0; }), 5);
  Pass(20);
  Pass(0.1);
  RoomsTest::Begin();
  EXPECT_EQ(Play([](int) { return false; }), 2);
  EXPECT_EQ(room->Find(players[0])->revenue, -500);
}

TEST_F(SlowPlayerTest, NobodyHasToPassWhoCanDoNothingElse) {
  service->situation.TurnTime = 3000;
  Begin(service->quarn, QuarnTables[0]);
  Play([](int) { return true; });  // but for such turns
  EXPECT_LT(room->Time(), 600);
}

TEST_F(RoomsTest, WhatIsNotAllowedChangesNothing) {
  Open(3);
  std::int64_t stranger = service->accounts.Create();
  auto check = [&](const char* key, auto action) {
    int changes = room->CountChanges();
    EXPECT_EQ(Try(action), key);
    EXPECT_EQ(room->CountChanges(), changes) << key;
  };
  check(Keys::RoomIsFilled, [&] { room->SitDown(stranger); });
  check(Keys::PlayerAlreadyInThisRoom, [&] { room->SitDown(players[0]); });
  check(Keys::PlayerNotInThisRoom, [&] { room->Ready(stranger); });
  check(Keys::RoomStateIsNotWaiting, [&] { room->ChangeSeat(players[0], 1); });
  check(Keys::PlayerNotRoomOwner, [&] { room->SetPrivacy(players[1], false); });
  check(Keys::RoomAlreadyHasSamePrivacyState, [&] { room->SetPrivacy(players[0], true); });
  check(Keys::RoomStateIsNotGameplay, [&] { room->Play(players[0], Move); });
  check(Keys::RoomStateIsNotGameplay, [&] { room->Surrender(players[0]); });
  check(Keys::PlayerStateIsNotRaiseBetConfirmation, [&] { room->AcceptRaise(players[0]); });
  service->accounts.Pay(players[0], data::Currency::Chips, -4100, "");
  check(Keys::PlayerNotEnoughChips, [&] { room->InitiateRaise(players[0]); });
  service->accounts.Pay(players[0], data::Currency::Chips, 4100, "");

  Begin();
  check("not_your_turn", [&] { room->Play(players[1], Move); });
  check(Keys::PlayerStateIsNotConfirmation, [&] { room->Ready(players[1]); });
  check(Keys::PlayerCantExitBecauseHeIsInGame, [&] { room->Exit(players[0]); });
  room->Play(players[0], Move);
  check(Keys::PlayerCantSurrenderBecauseHeAlreadyFinished, [&] { room->Surrender(players[0]); });
  room->Exit(players[0]);
  check(Keys::PlayerNotInThisRoom, [&] { room->Ready(players[0]); });
  room->Surrender(players[2]);
  EXPECT_EQ(Chips(), (::service::Chips{5334, 5166, 4500}));

  Pass(20);
  Pass(0.1);
  check(Keys::RoomSeatIsNotEmpty, [&] { room->ChangeSeat(players[2], 1); });
  check(Keys::RoomSeatIndexOutOfRange, [&] { room->ChangeSeat(players[2], 3); });
  room->ChangeSeat(players[2], 0);
  EXPECT_EQ(room->Owner(), players[1]);
  room->SetPrivacy(players[1], false);
  check(Keys::RoomCannotBeMadePrivate, [&] { room->SetPrivacy(players[1], true); });
}

TEST_F(RoomsTest, AKilledServiceGivesTheStakesBack) {
  Open(3);
  Begin();
  EXPECT_EQ(Chips()[0], 4500);
  Restart();
  EXPECT_EQ(Chips(), (::service::Chips{5000, 5000, 5000}));
  Restart();
  EXPECT_EQ(Chips(), (::service::Chips{5000, 5000, 5000}));
}

/// Everybody plays with everybody, at all kinds of tables.
TEST_F(RoomsTest, ChipsNeitherAppearNorVanish) {
  constexpr int Tables = 40;
  constexpr int Games = 1000;
  AddRooms(*service);
  service->situation.OpponentDelay = service->situation.RoomPause = 0;
  service->situation.OpponentWhims = 1;
  std::int64_t bought = 0;
  service->accounts.WalletChanged = [&](std::int64_t, const data::ResourceUpdateMessage& message) {
    bought += message.Reason == data::ResourcesUpdateReason::ShopPurchase ? message.UpdatedResources[0].ChangeValue : 0;
  };
  auto count = [&] {
    return *service->database.Find<std::int64_t>(
        "select (select sum(chips) from players) + (select coalesce(sum(amount), 0) from stakes)");
  };
  auto countGames = [&] { return *service->database.Find<int>("select sum(won + lost + drawn) from players"); };

  std::int64_t before = count();
  int end = countGames() + Games;
  core::Random random(1);
  std::vector<std::int64_t> people;
  while (countGames() < end) {
    while (people.size() < Tables) {
      people.push_back(service->accounts.Create());
      before += 5000;
      int number = random.Integer(0, 6);
      int bet = random.Integer(0, 2) ? 500 : 5000;
      number < 3 ? Join(service->quarn, people.back(), bet, QuarnTables[number])
                 : Join(service->domino, people.back(), bet, DominoTables[number - 3]);
    }
    Pass(0.1);
    std::erase_if(people, [&](std::int64_t player) { return !ActFor(player); });
    ASSERT_EQ(count() - bought, before);
  }
}

TEST(Pots, AreSharedByPlaces) {
  struct Case {
    std::vector<Outcome> outcomes;
    std::vector<std::int64_t> shares;
  };
  const Case cases[] = {
      {{{Ending::Lose, 2}, {Ending::Win, 1}}, {0, 200}},
      {{{Ending::Win, 1}, {Ending::Finish, 2}, {Ending::Lose, 4}, {Ending::Finish, 3}}, {151, 133, 0, 116}},
      {{{Ending::Win, 1}, {Ending::Lose, 2}, {Ending::Win, 1}, {Ending::Lose, 2}}, {200, 0, 200, 0}},
      {{{Ending::Win, 1}, {Ending::Lose, 2}, {Ending::Lose, 3}}, {300, 0, 0}},
      {{{Ending::Surrender, 4}, {Ending::Win, 1}, {Ending::BetReturn, 3}, {Ending::Win, 1}}, {0, 150, 100, 150}},
      {{{Ending::Draw, 1}, {Ending::Draw, 1}}, {100, 100}},
      {{{Ending::Win, 1}, {Ending::Draw, 2}, {Ending::Draw, 2}}, {100, 100, 100}},
  };
  for (const Case& each : cases) {
    EXPECT_EQ(Share(each.outcomes, 100), each.shares);
  }
}

}  // namespace

}  // namespace service
