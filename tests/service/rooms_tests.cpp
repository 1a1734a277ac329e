/*
 * Checks tables from opening to payout: seats, bets, raises, turns, invitations, bots, replays and
 * recovery from failures. RoomsTest runs a Service on a temporary folder, and its time moves when
 * AdvanceSeconds ticks the rooms. A typical test opens a table, which a tick brings to the ready
 * check, then lets all players confirm, plays and compares chips. The fixture gives quarn tables a
 * ShortMatch, whose winner and loser are known in advance, and some tests replace it. The members
 * room and players describe the current table, and OpenTable replaces both.
 */
#include <gtest/gtest.h>

#include <ranges>

#include "engine/core/file.h"
#include "service/games/quarn_match.h"
#include "service/leagues/league_rules.h"
#include "service/rooms/game_room.h"
#include "service/service.h"
#include "service/tournaments/tournament_room.h"
#include "temporary_folder.h"
#include "util/result_keys.h"

namespace service {

namespace {

namespace Keys = client::ResultKeys;

using Game = data::QuarnGame;
using State = Room::State;
using PlayerState = Room::PlayerState;
using Ending = data::PlayerGameResultType;

/// A match in which each player moves once, in the order of their seats. The first player wins, the last one loses.
class ShortMatch : public Match<Game> {
 public:
  explicit ShortMatch(int seats) : _seats(seats) {}

  data::QuarnRoomGameData GetTableView(int) const override { return {}; }
  // Seats below _next have had their move and are out, so the table sees them as finished while
  // the others still play.
  data::QuarnRoomPlayerGameData GetSeatView(int seat, int) const override {
    return {.State = seat < _next ? data::QuarnRoomPlayerGameplayState::Finisher
                                  : data::QuarnRoomPlayerGameplayState::Attacker};
  }
  // One seat is active at a time, and none once there is a result.
  std::vector<int> ActiveSeats() const override { return _result ? std::vector<int>() : std::vector{_next}; }
  double PauseSeconds() const override { return 1; }
  // One player leaving ends the match for all, with that player as the loser.
  void Leave(int seat, bool isTimeout) override { End(seat, isTimeout ? Ending::Timeout : Ending::Surrender); }
  std::optional<std::vector<Outcome>> Result() const override { return _result; }
  data::GameOverOutcome EndReason() const override { return {}; }
  bool PlayFor(int seat, core::Random&) override { return Move(seat).empty(); }
  double ThinkingTime(int, core::Random& random) const override { return random.Number(1, 4); }

  // Returns an error key, or an empty text if the move was valid. With three seats, the move of
  // seat 2 raises _next to 3, which ends the match with seat 2 as the loser.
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
  // Fills in the outcomes of all seats at once. If seat 2 of three loses, seat 0 wins in place 1,
  // seat 1 finishes in place 2 and the loser gets place 3.
  void End(int loser, Ending ending) {
    _result.emplace();
    for (int seat = 0; seat < _seats; ++seat) {
      _result->push_back(seat == loser ? Outcome{ending, _seats}
                                       : Outcome{seat ? Ending::Finish : Ending::Win, seat + 1});
    }
  }

  int _seats;
  int _next = 0;
  // Stays empty while the match is running, which is how the table can tell that it goes on.
  std::optional<std::vector<Outcome>> _result;
};

// Has the form that Room::Play takes as an action. The cast throws if the table plays anything
// other than a ShortMatch.
std::string Move(AnyMatch& match, int seat) { return dynamic_cast<ShortMatch&>(match).Move(seat); }

/// Makes protected members accessible.
struct TestGameRoom : GameRoom<data::LobbyRoom<Game>> {
  using GameRoom::_gameOver;
  using GameRoom::GameRoom;
};

/// Runs a service without a network. The tests control its time.
class RoomsTest : public testing::Test {
 protected:
  RoomsTest() { RestartService(); }

  // The folder outlives the service, so the new one finds the database of the old one, as after a
  // crash or a restart. Settings and makeMatch belong to the service and have to be set again each
  // time. Pointers to rooms of the old service are no longer valid.
  void RestartService() {
    service.reset();
    service.emplace(folder);
    service->quarn.makeMatch = [](const data::QuarnSettings& settings, core::Random&) {
      return std::make_unique<ShortMatch>(settings.Seats);
    };
    service->settings.BotActivity = 0;
  }

  /// Opens a private table with `seats` new players.
  Room& OpenTable(int seats, int bet = 500) {
    // The table is private and owned by the first player. New accounts start with 5000 chips, so
    // the default bet leaves each of them 4500.
    data::RoomSettingsOf<Game> settings;
    settings.Bet = bet;
    settings.IsPrivate = true;
    settings.SpecificGameSettings.Seats = seats;
    players.clear();
    for (int i = 0; i < seats; ++i) {
      players.push_back(service->accounts.Create());
    }
    // The service owns the table and room merely points to it. After a step that may remove the
    // table, look it up by player or by id instead.
    room = &service->rooms.Add(std::make_unique<TestGameRoom>(*service, service->quarn, settings, players[0]));
    for (std::int64_t player : players) {
      room->SitDown(player);
      room->SetConnected(player, true);
    }
    // The table leaves the waiting state in a tick, not when the last player sits down.
    AdvanceSeconds(0.1);
    return *room;
  }

  // Needs a table that is checking whether all are ready. The last confirmation takes the bets and
  // starts the game at once, without a tick.
  void StartGame() {
    for (std::int64_t player : players) {
      room->ConfirmReady(player);
    }
    EXPECT_EQ(room->GetState(), State::Gameplay);
  }

  // This is one tick of the given length, not many short ones. Where the table has to take two
  // steps in a row, tests call it twice, such as with 10 and then 0.1.
  void AdvanceSeconds(double seconds) { service->rooms.Tick(seconds); }

  // Takes an index into players, not an id.
  PlayerState StateOf(int player) const { return room->Find(players[player])->state; }

  std::vector<std::int64_t> GetChips() {
    std::vector<std::int64_t> chips;
    for (std::int64_t player : players) {
      chips.push_back(service->accounts.CountChips(player));
    }
    return chips;
  }

  // The template parameter hides the alias Game from above. Unlike OpenTable, this seats one
  // player at a table without an owner, and leaves the members room and players alone, so callers
  // set them if they need them.
  template <class Game>
  Room& OpenTableWith(Lobby<Game>& lobby, std::int64_t player, int bet, const char* game) {
    data::RoomSettingsOf<Game> settings;
    settings.Bet = bet;
    settings.SpecificGameSettings = *json::FromText<typename Game::Settings>(game, json::HubPayloads);
    using Table = GameRoom<data::LobbyRoom<Game>>;
    Room& table = service->rooms.Add(std::make_unique<Table>(*service, lobby, settings, 0));
    table.SitDown(player);
    table.SetConnected(player, true);
    return table;
  }

  /// Creates two players who can invite each other.
  std::pair<std::int64_t, std::int64_t> MakeFriends() {
    std::int64_t one = service->accounts.Create();
    std::int64_t other = service->accounts.Create();
    // Whoever acts comes first in both calls: one asks, then other accepts.
    service->friendships.Request(one, other);
    service->friendships.Accept(other, one);
    return {one, other};
  }

  // Turns on bot activity and tries the ids from 1 upward until it finds a bot that is not online.
  // The setting stays on for the rest of the test.
  std::int64_t FindOfflineBot() {
    AddSocialRoutes(*service);
    service->settings.BotActivity = 1;
    std::int64_t bot = 1;
    while (service->accounts.IsOnline(bot)) {
      ++bot;
    }
    return bot;
  }

  /// Does what the table expects the player to do. Returns false if the player is not at a table.
  bool ActFor(std::int64_t player) {
    // A player is looked up per hub, so the tables of both games have to be searched.
    for (const Hub* hub : {&service->quarn.tableHub, &service->domino.tableHub}) {
      if (Room* table = service->rooms.FindByPlayer(player, *hub)) {
        PlayerState state = table->Find(player)->state;
        if (state == PlayerState::Confirmation) {
          table->ConfirmReady(player);
        } else if (state == PlayerState::RaiseBetConfirmation) {
          table->AcceptRaise(player);
        } else {
          // This is also reached when it is not the player's turn, so the result of PlayFor is
          // ignored.
          table->PlayFor(player);
        }
        return true;
      }
    }
    return false;
  }

  // Gives the key of an ApiError, or an empty text if the action succeeded. Other exceptions pass
  // through and fail the test.
  template <class Action>
  static std::string GetErrorKey(Action action) {
    try {
      action();
      return "";
    } catch (const ApiError& error) {
      return error.what();
    }
  }

  // Declared before the service so that it is destroyed after it. The service still writes to the
  // folder while it shuts down.
  TemporaryFolder folder;
  std::optional<Service> service;
  Room* room = nullptr;
  std::vector<std::int64_t> players;
};

using Chips = std::vector<std::int64_t>;

// The settings are JSON as clients write them. Tests pick a table by its index, so the number of
// seats at each position matters.
constexpr const char* QuarnTables[] = {R"({"seats":2,"deckSize":24,"mode":"ThrowIn"})",
                                       R"({"seats":6,"deckSize":52,"mode":"Transferring","throwInMode":"All"})",
                                       R"({"seats":4,"deckSize":36,"mode":"ThrowIn","throwInMode":"Neighbours"})"};
constexpr const char* DominoTables[] = {R"({"seats":4,"mode":"Goat","targetScore":51,"teamSize":"Duo"})",
                                        R"({"seats":3,"mode":"AllFives","targetScore":100,"teamSize":"Solo"})",
                                        R"({"seats":2,"mode":"Classic","targetScore":50,"teamSize":"Solo"})"};

TEST_F(RoomsTest, PlayersGetReadyPlayAndPlayAgain) {
  OpenTable(3);
  for (int game = 0; game < 2; ++game) {
    EXPECT_EQ(room->GetState(), State::Checking);
    EXPECT_EQ(StateOf(0), PlayerState::Confirmation);
    StartGame();
    // The winner gains 334 chips per game, so the second bet leaves 5000 + 334 - 500 = 4834.
    EXPECT_EQ(GetChips()[0], game ? 4834 : 4500);
    for (std::int64_t player : players) {
      // Lets the pause after the previous move pass, so that the next player has the turn.
      AdvanceSeconds(5);
      room->Play(player, Move);
    }
    AdvanceSeconds(1);
    EXPECT_EQ(room->Find(players[0])->revenue, 334);
    EXPECT_EQ(room->Find(players[1])->place, 2);
    // The first tick ends the display of the results, and the second starts the next ready check.
    AdvanceSeconds(10);
    AdvanceSeconds(0.1);
  }
  // Two games change the chips by 2 x 334, 2 x 166 and 2 x -500. The sum remains 15000.
  EXPECT_EQ(GetChips(), (::service::Chips{5668, 5332, 4000}));
  auto counts = service->database.Get<int, int>("select won, lost from players where id = ?", players[2]);
  EXPECT_EQ(counts.front(), std::tuple(0, 2));
}

TEST_F(RoomsTest, PlayersWhoLeaveWhenTheyAreOutDoNotLookDisconnected) {
  OpenTable(3);
  StartGame();
  AdvanceSeconds(5);
  room->Play(players[0], Move);
  room->Exit(players[0]);
  // The player still has an entry after leaving, and it must not show a lost connection to the
  // others.
  EXPECT_TRUE(room->Players()[0].isConnected);
}

TEST_F(RoomsTest, PromotionsAreVisibleImmediately) {
  AddLeagueRoutes(*service);
  service->leagues.Tick();  // starts a season
  OpenTable(2);
  // One point is missing to the next league, so winning a single game is enough for the promotion.
  service->leagues.AddPoints(players[0], AllLeagues()[0].breakthroughScore - 1);
  StartGame();
  for (std::int64_t player : players) {
    AdvanceSeconds(5);
    room->Play(player, Move);
  }
  const std::string& league = AllLeagues()[1].id;
  EXPECT_EQ(room->Find(players[0])->publicInfo.LeagueId, league);
  // The message about the end of the game has to name the new league too, not just the player's
  // public data.
  EXPECT_EQ(dynamic_cast<TestGameRoom&>(*room)._gameOver->PlayerResults->front().LeagueId, league);
}

TEST_F(RoomsTest, TheBetIsRaisedIfAllAgree) {
  struct Case {
    std::vector<bool> answers;  // from the other two players
    std::int64_t chips;
  };
  // The bet would rise from 500 to 1000. Only if both others agree do all pay 1000 and keep 4000.
  // A single refusal leaves the bet at 500, and nobody has to leave.
  for (const Case& each : {Case{{true, true}, 4000}, Case{{true, false}, 4500}, Case{{false, true}, 4500}}) {
    OpenTable(3);
    EXPECT_EQ(room->NextHigherBet(), 1000);
    // Being ready before the raise must not be forgotten, which is why this player gets a state of
    // their own below.
    room->ConfirmReady(players[1]);
    room->InitiateRaise(players[0]);
    EXPECT_EQ(StateOf(1), PlayerState::RaiseBetConfirmationButReady);
    EXPECT_EQ(StateOf(2), PlayerState::RaiseBetConfirmation);
    EXPECT_EQ(GetErrorKey([&] { room->InitiateRaise(players[2]); }), Keys::RoomRaiseBetAlreadyInitiated);
    // The player who asked for the raise has agreed to it already and gives no answer.
    EXPECT_EQ(GetErrorKey([&] { room->AcceptRaise(players[0]); }), Keys::PlayerStateIsNotRaiseBetConfirmation);
    for (int i = 0; i < 2; ++i) {
      // The first answer does not start the game, even if it is a refusal. The second one does,
      // without further confirmations.
      EXPECT_EQ(room->GetState(), State::Checking);
      each.answers[i] ? room->AcceptRaise(players[i + 1]) : room->DeclineRaise(players[i + 1]);
    }
    EXPECT_EQ(room->GetState(), State::Gameplay);
    EXPECT_EQ(GetChips(), ::service::Chips(3, each.chips));
  }
}

TEST_F(RoomsTest, AHigherBetIsOnlyForThePlayersWhoAcceptedIt) {
  OpenTable(3);
  room->InitiateRaise(players[0]);
  room->AcceptRaise(players[1]);
  // This leaves 400 chips, less than the original bet. The table therefore cannot start, and waits
  // again with a bet of 500.
  service->accounts.AdjustBalance(players[1], data::Currency::Chips, -4600, "");  // a bet at another table
  room->AcceptRaise(players[2]);
  EXPECT_EQ(room->GetState(), State::Waiting);
  EXPECT_EQ(room->Bet(), 500);

  OpenTable(2);
  room->InitiateRaise(players[0]);
  // This leaves 500 chips, too few for the higher bet but enough for the original one. The game
  // starts with that, which takes the last chips of the first player.
  service->accounts.AdjustBalance(players[0], data::Currency::Chips, -4500, "");  // a gift
  room->AcceptRaise(players[1]);
  EXPECT_EQ(room->GetState(), State::Gameplay);
  EXPECT_EQ(GetChips(), (::service::Chips{0, 4500}));
}

/// This also applies to public tables, because the friend may take a while to see the invitation.
TEST_F(RoomsTest, AnInvitedFriendsSeatIsReserved) {
  auto [host, guest] = MakeFriends();
  Room& table = OpenTableWith(service->domino, host, 500, DominoTables[0]);
  table.ReserveSeatsForFriends();
  // For 18 seconds nobody else may take a seat.
  for (int i = 0; i < 3; ++i) {
    AdvanceSeconds(6);
  }
  EXPECT_EQ(table.Players().size(), 1);
  table.Invite(host, guest);
  // Within 80 seconds the other seats are filled, but one of the four stays free for the guest.
  for (int i = 0; i < 8; ++i) {
    AdvanceSeconds(10);
  }
  EXPECT_EQ(table.Players().size(), 3);
  table.SitDown(guest);
  // Seats 0 and 2 are opposite each other and form a team, so the free seat must not be just any.
  EXPECT_EQ(table.Find(guest)->seat, 2) << "the guest must be on the same team as their friend";

  table.Exit(guest);
  table.Invite(host, guest);
  // 100 seconds after the second invitation, the seat is no longer kept and someone else has taken
  // it.
  AdvanceSeconds(95);
  AdvanceSeconds(5);
  EXPECT_EQ(table.Players().size(), 4);
  EXPECT_FALSE(table.Find(guest));
}

/// The inviter may be a bot, or may have come after others.
TEST_F(RoomsTest, InvitedFriendsAreOnTheSameTeam) {
  constexpr std::int64_t Bots[] = {1, 2, 3};
  auto [host, guest] = MakeFriends();
  // The guest also needs to be a friend of the first bot, which is the inviter in the first case.
  service->friendships.Request(guest, Bots[0]);
  service->friendships.Accept(Bots[0], guest);
  // The last player in each list is the inviter, so the cases cover one who came first, third and
  // second.
  const std::vector<std::int64_t> cases[] = {{Bots[0]}, {Bots[1], Bots[2], host}, {service->accounts.Create(), host}};
  for (const std::vector<std::int64_t>& firstPlayers : cases) {
    Room& table = OpenTableWith(service->domino, firstPlayers.front(), 100, DominoTables[0]);
    for (std::int64_t player : firstPlayers | std::views::drop(1)) {
      table.SitDown(player);
    }
    std::int64_t inviter = firstPlayers.back();
    table.Invite(inviter, guest);
    table.SitDown(guest);
    // Teams are the even and the odd seats. The message gives the index of the failing case.
    EXPECT_EQ(table.Find(guest)->seat % 2, table.Find(inviter)->seat % 2) << &firstPlayers - cases;
  }
}

TEST_F(RoomsTest, BotsStayOnlineWhilePlaying) {
  std::int64_t offlineBot = FindOfflineBot();
  std::int64_t host = service->accounts.Create();
  Room& table = OpenTableWith(service->domino, host, 100, DominoTables[0]);
  table.SitDown(offlineBot);
  // Sitting at a table makes the bot count as online, and leaving it ends that.
  EXPECT_TRUE(service->accounts.IsOnline(offlineBot));
  table.Exit(offlineBot);
  EXPECT_FALSE(service->accounts.IsOnline(offlineBot));
}

TEST_F(RoomsTest, NoSeatIsReservedForABotThatIsOffline) {
  std::int64_t offlineBot = FindOfflineBot();
  std::int64_t host = service->accounts.Create();
  service->friendships.Request(host, offlineBot);
  service->friendships.Accept(offlineBot, host);
  Room& table = OpenTableWith(service->quarn, host, 500, QuarnTables[0]);
  service->invites.Send(table, host, offlineBot);
  AdvanceSeconds(0.1);
  AdvanceSeconds(3);
  // The table has two seats, so it could not be full if one were kept for the absent friend.
  EXPECT_TRUE(table.IsFull());
}

TEST_F(RoomsTest, BotsAtExpensiveTablesAreOnlineAndSitNowhereElse) {
  AddSocialRoutes(*service);
  service->settings.BotActivity = 1;
  data::RoomSettingsOf<Game> settings;
  settings.Bet = 500'000;
  settings.SpecificGameSettings.Seats = 2;
  // Few bots may be able to afford this bet, so twenty tables show whether one of them gets seated
  // twice.
  for (int i = 0; i < 20; ++i) {
    Room& table = service->rooms.Add(std::make_unique<TestGameRoom>(*service, service->quarn, settings, 0));
    service->rooms.AddBot(table);
    std::int64_t bot = table.Players().at(0).Id();
    EXPECT_TRUE(service->accounts.IsOnline(bot));
    // Searches the tables of all games, and should find just the one opened in this pass.
    auto tables = service->rooms.FindAll<Room>([bot](const Room& other) { return other.Find(bot) != nullptr; });
    EXPECT_EQ(tables.size(), 1u);
  }
}

TEST_F(RoomsTest, FriendsCanAffordAnyBet) {
  constexpr int HighestBet = 500'000;
  constexpr std::int64_t Friend = 42;
  AddSocialRoutes(*service);
  std::int64_t host = service->accounts.Create();
  // The host needs chips for this bet, but the friend gets none here and must still be able to sit
  // down.
  service->accounts.AdjustBalance(host, data::Currency::Chips, HighestBet, "");
  service->friendships.Request(host, Friend);
  service->friendships.Accept(Friend, host);
  Room& table = OpenTableWith(service->quarn, host, HighestBet, QuarnTables[0]);
  service->invites.Send(table, host, Friend);
  AdvanceSeconds(0.1);
  AdvanceSeconds(3);
  EXPECT_TRUE(table.Find(Friend));
}

TEST_F(RoomsTest, InvitationsExpireWhenTheHostLeaves) {
  auto [host, guest] = MakeFriends();
  Room& table = OpenTableWith(service->domino, host, 500, DominoTables[0]);
  // Keeps the table from being empty when the host leaves.
  service->rooms.AddBot(table);
  service->invites.Send(table, host, guest);
  table.Exit(host);
  // The invitation stays in the guest's history, but is marked as outdated.
  EXPECT_EQ(service->invites.GetHistory("Domino", guest).TableInvites.at(0).LastInvite.State,
            data::TableInviteState::Outdated);
}

TEST_F(RoomsTest, APlayerWhoHasJustDeletedTheirAccountInvitesNobody) {
  auto [host, guest] = MakeFriends();
  Room& table = OpenTableWith(service->domino, host, 500, DominoTables[0]);
  // Marks the account as deleted while its player still sits at the table. Sending must then do
  // nothing, and not fail either.
  service->database.Run("update players set deleted = 1 where id = ?", host);
  service->invites.Send(table, host, guest);
  EXPECT_TRUE(service->invites.GetHistory("Domino", guest).TableInvites.empty());
}

TEST_F(RoomsTest, InvitationsEndWithTheFriendship) {
  auto [host, guest] = MakeFriends();
  Room& table = OpenTableWith(service->domino, host, 500, DominoTables[0]);
  service->invites.Send(table, host, guest);
  // The guest ends the friendship here, and both the invitation and the reserved seat have to go
  // with it.
  service->friendships.Unfriend(guest, host);
  EXPECT_TRUE(service->invites.GetHistory("Domino", guest).TableInvites.empty());
  EXPECT_FALSE(table.IsInvited(guest));
}

TEST_F(RoomsTest, APlayerCanRejectOneFriendAndAcceptAnother) {
  auto [host, guest] = MakeFriends();
  std::int64_t otherFriend = service->accounts.Create();
  service->friendships.Request(otherFriend, guest);
  service->friendships.Accept(guest, otherFriend);
  Room& table = OpenTableWith(service->domino, host, 500, DominoTables[0]);
  table.SitDown(otherFriend);
  service->invites.Send(table, host, guest);
  service->invites.Send(table, otherFriend, guest);
  service->invites.Reject(table.id, host, guest, /*isPermanent=*/true);
  // Rejecting the host must not cancel the invitation of the other friend. The guest stops being
  // invited when both are rejected.
  EXPECT_TRUE(table.IsInvited(guest));
  service->invites.Reject(table.id, otherFriend, guest, /*isPermanent=*/true);
  EXPECT_FALSE(table.IsInvited(guest));
}

TEST_F(RoomsTest, AFriendWhoCameAfterAllCanBeInvitedAgain) {
  auto [host, guest] = MakeFriends();
  Room& table = OpenTableWith(service->domino, host, 500, DominoTables[0]);
  // The second pass sends a new invitation to the same table, so it also shows that the first
  // rejection left nothing behind.
  for (bool isPermanent : {false, true}) {
    service->invites.Send(table, host, guest);
    service->invites.Reject(table.id, host, guest, isPermanent);
    EXPECT_EQ(service->invites.GetStatuses(table.id).at(0).Status, data::PlayerInviteStatus::Rejected);
    table.SitDown(guest);
    table.Exit(guest);
    EXPECT_TRUE(service->invites.GetStatuses(table.id).empty()) << "clients can't invite players with a status";
  }
}

TEST_F(RoomsTest, PlayersWhoCannotPlayAreRemoved) {
  OpenTable(3);
  room->ConfirmReady(players[0]);
  // The first player is ready, the second has lost the connection and the third does nothing.
  // After 17 seconds all are still there, but after 47 only the first remains.
  room->SetConnected(players[1], false);
  AdvanceSeconds(17);
  EXPECT_EQ(room->Players().size(), 3u) << "friends get more time";
  AdvanceSeconds(30);
  EXPECT_EQ(room->GetState(), State::Waiting);
  EXPECT_EQ(room->Players().size(), 1u);
  // A connected player may wait for others as long as they like. Without a connection, they are
  // removed between 20 and 40 seconds later.
  AdvanceSeconds(40);
  EXPECT_TRUE(room->Find(players[0]));
  room->SetConnected(players[0], false);
  AdvanceSeconds(20);
  EXPECT_TRUE(room->Find(players[0]));
  AdvanceSeconds(20);
  // Asks by player because the table may be gone along with its last player, and room with it.
  EXPECT_FALSE(service->rooms.FindByPlayer(players[0], service->quarn.tableHub));

  // The bet takes all chips, so the loser has nothing left for another game and is removed after
  // the results.
  OpenTable(2, 5000);
  StartGame();
  room->Surrender(players[1]);
  EXPECT_EQ(GetChips(), (::service::Chips{10000, 0}));
  AdvanceSeconds(20);
  EXPECT_TRUE(room->Find(players[0]));
  EXPECT_FALSE(room->Find(players[1]));

  OpenTable(2);
  // 400 chips remain, less than the bet of 500. This is noticed when all have confirmed, so the
  // game does not start.
  service->accounts.AdjustBalance(players[0], data::Currency::Chips, -4600, "");
  room->ConfirmReady(players[0]);
  room->ConfirmReady(players[1]);
  EXPECT_FALSE(room->Find(players[0]));
  EXPECT_EQ(room->GetState(), State::Waiting);

  // During maintenance, a table without a running game is closed in the next tick.
  service->settings.Maintenance.emplace();
  AdvanceSeconds(0.1);
  EXPECT_FALSE(service->rooms.FindByPlayer(players[1], service->quarn.tableHub));
}

TEST_F(RoomsTest, NobodyGetsReadyForAnAbsentPlayer) {
  OpenTable(2);
  StartGame();
  room->SetConnected(players[1], false);
  // It is now the absent player's turn, which runs out.
  room->Play(players[0], Move);
  AdvanceSeconds(40);  // the absent player loses
  ASSERT_TRUE(room->Find(players[1])->place);
  AdvanceSeconds(10);
  // The table must wait for a player here. Checking would mean that the absent one still counts as
  // a participant.
  EXPECT_EQ(room->GetState(), State::Waiting);
}

TEST_F(RoomsTest, BotsDoNotWaitForEverAtATableThatAHumanHasLeft) {
  std::int64_t player = service->accounts.Create();
  Room& table = OpenTableWith(service->quarn, player, 500, QuarnTables[1]);
  // A copy, because the table and its id are destroyed by the tick below.
  const std::string id = table.id;
  service->rooms.AddBot(table);
  table.Exit(player);
  AdvanceSeconds(0.1);
  EXPECT_FALSE(service->rooms.Find(id));
}

/// Two humans at a table. The second one always moves immediately.
class SlowPlayerTest : public RoomsTest {
 protected:
  template <class Game>
  void StartGame(Lobby<Game>& lobby, const char* game) {
    AddRoomRoutes(*service);
    // A fixed seed makes the cards and the choices of the players repeatable.
    service->settings.Seed = 7;
    players = {service->accounts.Create(), service->accounts.Create()};
    room = &OpenTableWith(lobby, players[0], 500, game);
    room->SitDown(players[1]);
    room->SetConnected(players[1], true);
    AdvanceSeconds(0.1);
    // The method above hides the one of the base class, so that has to be named.
    RoomsTest::StartGame();
  }

  /// Plays to the end of the game. Returns how many turns the first player had.
  int Play(const std::function<bool(int turn)>& isPlayerPresent) {
    int turns = 0;
    // The game is over for the first player once they have a place. Steps of half a second are
    // short enough to notice each turn.
    for (bool hadTurn = false; !room->Find(players[0])->place; AdvanceSeconds(0.5)) {
      bool hasTurn = room->Find(players[0])->timer.has_value();
      // A turn counts when the timer appears, not while it runs, so turns are numbered from 1.
      turns += hasTurn && !hadTurn;
      hadTurn = hasTurn;
      for (int i = 0; i < 2; ++i) {
        const RoomPlayer& roomPlayer = *room->Find(players[i]);
        // Turns with an autoPlayTime are left to the table, which acts by itself. The second
        // player acts on all others, the first one just when the callback says so.
        if (roomPlayer.timer && !roomPlayer.autoPlayTime && (i == 1 || isPlayerPresent(turns))) {
          room->PlayFor(players[i]);
        }
      }
    }
    return turns;
  }
};

TEST_F(SlowPlayerTest, TwoMissedTurnsInARowLoseTheGame) {
  StartGame(service->domino, DominoTables[2]);
  // Missing turns 1, 3 and 5 never makes two in a row, so the game must last beyond the fifth
  // turn.
  EXPECT_GT(Play([](int turn) { return turn % 2 == 0; }), 5);
  AdvanceSeconds(20);
  AdvanceSeconds(0.1);
  RoomsTest::StartGame();
  // Without any move, the second missed turn is the last one and costs the whole bet.
  EXPECT_EQ(Play([](int) { return false; }), 2);
  EXPECT_EQ(room->Find(players[0])->revenue, -500);
}

TEST_F(SlowPlayerTest, ForcedPassesAreAutomatic) {
  // A turn may take so long that waiting for even a single one would exceed the limit of 600
  // below.
  service->settings.TurnTime = 3000;
  StartGame(service->quarn, QuarnTables[0]);
  Play([](int) { return true; });  // plays all turns except forced passes
  EXPECT_LT(room->Time(), 600);
}

/// The game only waits until the player has missed two turns and lost.
TEST_F(SlowPlayerTest, NobodyWaitsForCardsThatAnAbsentPlayerMayThrowIn) {
  StartGame(service->quarn, R"({"seats":2,"deckSize":36})");
  room->SetConnected(players[0], false);
  Play([](int) { return false; });
  // Two missed turns take twice the turn time. Another wait for the absent player would push the
  // total past the tolerance of 10.
  EXPECT_NEAR(room->Time(), 2 * service->settings.TurnTime, 10);
}

/// The connection may also break in the middle of a turn, and return in time.
TEST_F(RoomsTest, OnlyAbsentPlayersPassAutomatically) {
  struct OptionalMatch : ShortMatch {
    using ShortMatch::ShortMatch;
    // Lets the table pass for a player on each turn, so that the connection alone decides whether
    // it does.
    bool CanPass(int) const override { return true; }
  };
  service->quarn.makeMatch = [](const data::QuarnSettings& settings, core::Random&) {
    return std::make_unique<OptionalMatch>(settings.Seats);
  };
  for (bool returns : {false, true}) {
    OpenTable(2);
    StartGame();
    room->SetConnected(players[0], false);
    // In the second pass the connection is back before time moves, so the player keeps the turn
    // and its timer.
    room->SetConnected(players[0], returns);
    AdvanceSeconds(5);
    EXPECT_EQ(room->Find(players[0])->timer.has_value(), returns);
  }
}

TEST_F(RoomsTest, RejectedActionsChangeNothing) {
  OpenTable(3);
  std::int64_t stranger = service->accounts.Create();
  // The number of updates must be the same afterwards, so a rejected action neither changes the
  // table nor sends anything to clients.
  auto expectError = [&](const char* key, auto action) {
    int changes = room->UpdateNumber();
    EXPECT_EQ(GetErrorKey(action), key);
    EXPECT_EQ(room->UpdateNumber(), changes) << key;
  };
  expectError(Keys::RoomIsFilled, [&] { room->SitDown(stranger); });
  expectError(Keys::PlayerAlreadyInThisRoom, [&] { room->SitDown(players[0]); });
  expectError(Keys::PlayerNotInThisRoom, [&] { room->ConfirmReady(stranger); });
  expectError(Keys::RoomStateIsNotWaiting, [&] { room->ChangeSeat(players[0], 1); });
  expectError(Keys::PlayerNotRoomOwner, [&] { room->SetPrivacy(players[1], false); });
  expectError(Keys::RoomAlreadyHasSamePrivacyState, [&] { room->SetPrivacy(players[0], true); });
  expectError(Keys::RoomStateIsNotGameplay, [&] { room->Play(players[0], Move); });
  expectError(Keys::RoomStateIsNotGameplay, [&] { room->Surrender(players[0]); });
  expectError(Keys::PlayerStateIsNotRaiseBetConfirmation, [&] { room->AcceptRaise(players[0]); });
  // 900 chips cover the bet of 500, but not the raise to 1000.
  service->accounts.AdjustBalance(players[0], data::Currency::Chips, -4100, "");
  expectError(Keys::PlayerNotEnoughChips, [&] { room->InitiateRaise(players[0]); });
  service->accounts.AdjustBalance(players[0], data::Currency::Chips, 4100, "");

  StartGame();
  expectError("not_your_turn", [&] { room->Play(players[1], Move); });
  expectError(Keys::PlayerStateIsNotConfirmation, [&] { room->ConfirmReady(players[1]); });
  expectError(Keys::PlayerCantExitBecauseHeIsInGame, [&] { room->Exit(players[0]); });
  room->Play(players[0], Move);
  expectError(Keys::PlayerCantSurrenderBecauseHeAlreadyFinished, [&] { room->Surrender(players[0]); });
  // A player who is out may leave before the game is over, unlike at the start of it.
  room->Exit(players[0]);
  expectError(Keys::PlayerNotInThisRoom, [&] { room->ConfirmReady(players[0]); });
  room->Surrender(players[2]);
  // The first player is still paid after leaving. The pot of 1500 is split into 834, 666 and
  // nothing.
  EXPECT_EQ(GetChips(), (::service::Chips{5334, 5166, 4500}));

  AdvanceSeconds(20);
  AdvanceSeconds(0.1);
  // Seat 1 is taken and seat 3 does not exist at a table for three. Seat 0 is free because the
  // first player left.
  expectError(Keys::RoomSeatIsNotEmpty, [&] { room->ChangeSeat(players[2], 1); });
  expectError(Keys::RoomSeatIndexOutOfRange, [&] { room->ChangeSeat(players[2], 3); });
  room->ChangeSeat(players[2], 0);
  // The first player owned the table. Ownership goes to the second one, not to whoever takes the
  // old owner's seat.
  EXPECT_EQ(room->Owner(), players[1]);
  // Privacy can be given up, but not taken back.
  room->SetPrivacy(players[1], false);
  expectError(Keys::RoomCannotBeMadePrivate, [&] { room->SetPrivacy(players[1], true); });
}

/// The first player has no cards left, but the opponent can still beat the last card with theirs.
TEST_F(RoomsTest, ADrawWinsNoStageOfASeries) {
  service->quarn.makeMatch = [](const data::QuarnSettings& settings, core::Random&) {
    // The deck has just the seven and the eight of hearts. The eight beats the seven, after which
    // neither player has a card left.
    std::vector<int> deck;
    for (data::CardValue value : {data::CardValue::Seven, data::CardValue::Eight}) {
      deck.push_back(AsInt(data::Card{data::CardSuit::Hearts, value}));
    }
    return std::make_unique<QuarnMatch>(settings, deck);
  };
  std::int64_t player = service->accounts.Create();
  service->tournaments.StartSeries(player, "prague", 100);
  // The table gets the state of the series from before the game, while the last line asks for it
  // again to see whether it has changed.
  Tournaments::Series series = service->tournaments.GetSeries(player, "prague");
  TournamentRoom& table = service->rooms.Add(std::make_unique<TournamentRoom>(*service, series));
  table.SitDown(player, series);
  service->rooms.AddBot(table);
  players = {player, table.Players().back().Id()};
  room = &table;
  AdvanceSeconds(0.1);
  StartGame();
  for (std::int64_t each : players) {
    EXPECT_TRUE(table.PlayFor(each));
  }
  AdvanceSeconds(10);
  // A win would have moved the series on, so the stage has to be 1 after the draw.
  EXPECT_EQ(service->tournaments.GetSeries(player, "prague").progress.SeriesStage, 1);
}

/// Their bet is still in the pot, but they will get it back.
TEST_F(RoomsTest, PlayersWhoAreOutFirstAreNotBankrupt) {
  AddOfferRoutes(*service);
  OpenTable(3);
  // 900 chips minus the bet of 500 leave 400, which would otherwise be little enough for the
  // bankrupt offer.
  service->accounts.AdjustBalance(players[0], data::Currency::Chips, -4100, "");
  StartGame();
  room->Play(players[0], Move);
  room->Exit(players[0]);
  // The request goes straight to the API without a network, so it needs its own session for the
  // player.
  net::HttpHeaders headers{{"Authorization", "Bearer " + service->sessions.Start(players[0]).Token}};
  EXPECT_EQ(service->api.Handle({"/api/v1/offers/lobby/getOffer?offerName=bankrupt", "GET", headers, {{}}}).status,
            400);
}

TEST_F(RoomsTest, BetsAreRefundedAfterACrash) {
  OpenTable(3);
  StartGame();
  EXPECT_EQ(GetChips()[0], 4500);
  // The bets are stored in the database as stakes, from which the new service pays them back.
  RestartService();
  EXPECT_EQ(GetChips(), (::service::Chips{5000, 5000, 5000}));
  // A second restart must not pay the same stakes again.
  RestartService();
  EXPECT_EQ(GetChips(), (::service::Chips{5000, 5000, 5000}));
}

/// The player is out first and leaves. The service ends with their client, while the bots still play.
TEST_F(RoomsTest, AGameWithoutHumansIsPaidOutAndRecorded) {
  AddRoomRoutes(*service);
  // Bots and pauses take no time, so short ticks are enough to play the game.
  service->settings.BotDelayFactor = service->settings.PauseFactor = 0;
  service->settings.Seed = 7;  // the human isn't the last
  std::int64_t player = service->accounts.Create();
  room = &OpenTableWith(service->quarn, player, 500, QuarnTables[2]);
  while (!room->IsFull()) {
    service->rooms.AddBot(*room);
  }
  AdvanceSeconds(0.1);
  room->ConfirmReady(player);
  // Leaving fails as long as the player is in the game. The loop plays on until the player is out
  // and has left.
  while (GetErrorKey([&] { room->Exit(player); }) == Keys::PlayerCantExitBecauseHeIsInGame) {
    AdvanceSeconds(0.1);
    room->PlayFor(player);
  }
  // No replay exists yet, which proves that the bots are still playing.
  ASSERT_FALSE(std::filesystem::exists(folder / "replays"));
  // Destroying the old service finishes the game, which writes the replay and pays the player who
  // left.
  RestartService();
  EXPECT_TRUE(std::filesystem::exists(folder / "replays"));
  EXPECT_GT(service->accounts.CountChips(player), 5000);
}

/// After the last client has exited, the service runs only for these players.
TEST_F(RoomsTest, AbsentPlayersLoseWithinMinutes) {
  AddRoomRoutes(*service);
  for (int i = 0; i < 6; ++i) {
    std::int64_t player = service->accounts.Create();
    room = i < 3 ? &OpenTableWith(service->quarn, player, 500, QuarnTables[i])
                 : &OpenTableWith(service->domino, player, 500, DominoTables[i - 3]);
    // Nobody calls AddBot here, so the table has to fill its free seats as time passes.
    while (room->GetState() != State::Checking) {
      AdvanceSeconds(1);
    }
    // Sitting at a table is not enough to keep the service running. The game must have started.
    EXPECT_FALSE(service->rooms.HasPlayingHumans());
    room->ConfirmReady(player);
    while (room->GetState() != State::Gameplay) {
      AdvanceSeconds(1);
    }
    room->SetConnected(player, false);
    int seconds = 0;
    // The limit makes the test fail instead of running forever if the player never loses.
    for (; service->rooms.HasPlayingHumans() && seconds < 300; ++seconds) {
      AdvanceSeconds(1);
    }
    // The player gets some time to return, but is out within five minutes and loses exactly the
    // bet of 500.
    EXPECT_GT(seconds, 30);
    EXPECT_LT(seconds, 300);
    EXPECT_EQ(service->accounts.CountChips(player), 4500);
  }
}

TEST_F(RoomsTest, ATableRecoversWhenTheDiskIsNoLongerFull) {
  OpenTable(2);
  StartGame();
  // The trigger makes the database refuse to remove stakes, so ending the game fails like on a
  // full disk, and the exception reaches the caller.
  service->database.Run("create temp trigger full before delete on stakes begin select raise(abort, 'full'); end");
  EXPECT_THROW(room->Surrender(players[1]), std::runtime_error);
  service->database.Run("drop trigger full");
  AdvanceSeconds(20);
  AdvanceSeconds(0.1);

  // This time storing the new bets fails, when the last player confirms.
  service->database.Run("create temp trigger full before insert on stakes begin select raise(abort, 'full'); end");
  room->ConfirmReady(players[0]);
  EXPECT_THROW(room->ConfirmReady(players[1]), std::runtime_error);
  service->database.Run("drop trigger full");
  AdvanceSeconds(0.1);
  // All have to confirm again, because the failed start did not count.
  StartGame();
  // Both paid 500 once, for the last game. The first game returned its bets instead of paying a
  // winner, and the failed start took nothing.
  EXPECT_EQ(GetChips(), (::service::Chips{4500, 4500}));
}

TEST_F(RoomsTest, AGameEndsEvenIfItsReplayCannotBeSaved) {
  AddRoomRoutes(*service);
  // A file in place of the folder blocks the creation of replays in it.
  core::WriteFile(folder / "replays", "no folder");  // makes saving fail, as on a full disk
  std::int64_t player = service->accounts.Create();
  room = &OpenTableWith(service->quarn, player, 500, QuarnTables[0]);
  service->rooms.AddBot(*room);
  players = {player, room->Players().back().Id()};
  AdvanceSeconds(0.1);
  StartGame();
  EXPECT_NO_THROW(room->Surrender(player));

  std::filesystem::remove(folder / "replays");
  AdvanceSeconds(20);
  AdvanceSeconds(0.1);
  StartGame();
  room->Surrender(player);
  std::filesystem::directory_iterator file(folder / "replays");
  auto replay = json::FromText<data::QuarnGameReplayData>(*core::ReadFile(file->path()), json::Plain);
  // Two updates belong to the second game alone.
  EXPECT_EQ(replay->RoomUpdates.size(), 2) << "the next replay must not contain the game that could not be saved";
}

/// All players play against each other, at all kinds of tables.
TEST_F(RoomsTest, ChipsNeitherAppearNorVanish) {
  constexpr int Tables = 40;
  constexpr int Games = 1000;
  AddRoomRoutes(*service);
  service->settings.BotDelayFactor = service->settings.PauseFactor = 0;
  service->settings.BotActivity = 1;
  std::int64_t purchasedChips = 0;
  // Purchases create chips legitimately, so they are added up here and subtracted from the total
  // below.
  service->accounts.OnWalletChanged = [&](std::int64_t, const data::ResourceUpdateMessage& message) {
    purchasedChips +=
        message.Reason == data::ResourcesUpdateReason::ShopPurchase ? message.UpdatedResources[0].ChangeValue : 0;
  };
  // Bets leave the players' accounts during a game, so the stakes have to be included. They are
  // missing, not zero, when no game is running, hence the coalesce.
  auto countAllChips = [&] {
    return *service->database.Find<std::int64_t>(
        "select (select sum(chips) from players) + (select coalesce(sum(amount), 0) from stakes)");
  };
  // Adds up the results of all players, so a game of four counts four times. The goal of 1000 is
  // therefore reached after fewer games.
  auto countGames = [&] { return *service->database.Find<int>("select sum(won + lost + drawn) from players"); };

  std::int64_t expectedChips = countAllChips();
  int targetGameCount = countGames() + Games;
  // The fixed seed repeats the same choice of tables and bets.
  core::Random random(1);
  std::vector<std::int64_t> people;
  while (countGames() < targetGameCount) {
    while (people.size() < Tables) {
      people.push_back(service->accounts.Create());
      expectedChips += 5000;
      int number = random.Integer(0, 6);
      int bet = random.Integer(0, 2) ? 500 : 5000;
      // Numbers below 3 pick a quarn table and the others a domino table, so 4 stands for
      // DominoTables[1].
      number < 3 ? OpenTableWith(service->quarn, people.back(), bet, QuarnTables[number])
                 : OpenTableWith(service->domino, people.back(), bet, DominoTables[number - 3]);
    }
    AdvanceSeconds(0.1);
    // Acts once for each person and drops those who are no longer at a table. The next pass
    // replaces them with new accounts.
    std::erase_if(people, [&](std::int64_t player) { return !ActFor(player); });
    // Checked after each tick, so a failure points to the step in which chips appeared or
    // vanished.
    ASSERT_EQ(countAllChips() - purchasedChips, expectedChips);
  }
  service.reset();  // finishes the last games, while purchasedChips still exists
}

TEST(ReplayRecorder, ShowsTheTrumpEvenWithoutAStock) {
  TemporaryFolder folder;
  data::QuarnSettings settings;
  settings.Seats = 4;
  // Four players with six cards each use up all 24 cards, so no stock is left to show the trump.
  settings.DeckSize = 24;
  core::Random random(1);
  QuarnMatch match(settings, random);
  std::vector<RoomPlayer> roomPlayers(4);
  for (int seat = 0; seat < 4; ++seat) {
    // The recorder gets the players apart from the match, so each one needs the seat that it has
    // there.
    roomPlayers[seat].seat = seat;
  }
  ReplayRecorder recorder(folder / "replays", settings);
  recorder.Record(match, roomPlayers, /*milliseconds=*/1);
  recorder.Save();
  auto replay = json::FromText<data::QuarnGameReplayData>(*core::ReadFile(folder / "replays/1.json"), json::Plain);
  // The trump read from the saved file has to be the one that the match itself shows.
  EXPECT_EQ(replay->TrumpCard(), match.GetTableView(0).TrumpCard);
}

TEST(Pots, AreSharedByPlaces) {
  struct Case {
    std::vector<Outcome> outcomes;
    std::vector<std::int64_t> payouts;
  };
  // Each player bets 100. With four players, the loser's 100 is shared 3:2:1 as 50, 33 and 16, and
  // the odd chip goes to the winner: 151, 133 and 116. Equal winners share equally, and a returned
  // bet is exactly 100, which leaves one lost bet for the two winners in that case. Players who
  // draw keep their bets.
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
    // The payouts are in the order of the seats, not of the places.
    EXPECT_EQ(SplitPot(each.outcomes, 100), each.payouts);
  }
}

}  // namespace

}  // namespace service
