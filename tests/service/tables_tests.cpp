#include "data/player_profile.h"
#include "data/table_invites.h"
#include "service_test.h"
#include "table_player.h"
#include "util/result_keys.h"

namespace service {

namespace {

namespace Keys = client::ResultKeys;

class TablesTest : public ServiceTest {
 protected:
  /// A player who is signed in, until another one is.
  struct Person {
    std::int64_t id = 0;
    std::string token;
  };

  Person Come(const std::string& device) {
    data::TokenResponse tokens = SignIn(device);
    return {tokens.PlayerId, tokens.Token};
  }

  data::RoomConnectionData Enter(const Person& person, const std::string& call, const std::string& body = "") {
    token = person.token;
    return Get<data::RoomConnectionData>("POST /api/v1" + call, body);
  }

  template <class Game>
  TablePlayer<Game>& SitDown(const Person& person, const data::RoomConnectionData& room) {
    auto& player = scope->Make<TablePlayer<Game>>(person.id, person.token, room);
    EXPECT_EQ(Await(player.hub.Start()), "");
    return player;
  }

  std::string KeyOf(const Person& person, const std::string& call, const std::string& body = "") {
    token = person.token;
    return json::FromText<data::ErrorResponse>(Ask(call, body).body, json::RestAnswers)->Key;
  }

  std::int64_t ChipsOf(const Person& person) {
    token = person.token;
    return Get<data::CurrentPlayer>("GET /api/v1/auth/player").Chips;
  }

  static core::Task<std::string> Give(std::string token) { co_return token; }

  template <class Game>
  void PlayTogether(const std::string& settings);
};

/// One invites the other, and they play until they have results.
template <class Game>
void TablesTest::PlayTogether(const std::string& settings) {
  game = Game::Name;
  Change(R"({"roomPause":0,"opponentDelay":0,"opponentWhims":0})");
  Person ann = Come("Ann");
  Person bob = Come("Bob");
  Person eve = Come("Eve");
  auto& social = scope->Make<net::HubConnection>(
      net::HubSettings{.url = address + "/socialSocket", .getToken = [token = bob.token] { return Give(token); }});
  data::TableInviteDataOf<Game> invite;
  social.On("Social_NewTableInvite", &social, [&](const data::TableInviteDataOf<Game>& heard) { invite = heard; });
  EXPECT_EQ(Await(social.Start()), "");

  std::string wish = R"({"bet":1000,"isPrivate":true,"gameSetting":)" + settings + R"(,"invitePlayers":[)" +
                     std::to_string(bob.id) + "]}";
  data::RoomConnectionData room = Enter(ann, '/' + std::string(Game::Route) + "/lobby/createRoomAndInvitePlayer", wish);
  ASSERT_TRUE(RunUntil([&] { return invite.RoomId == room.RoomId; }));
  EXPECT_EQ(invite.FromPlayerId, ann.id);
  EXPECT_EQ(invite.RoomSettings.Bet, 1000);
  std::string enter = "/lobby/" + room.RoomId + "/enter";
  EXPECT_EQ(KeyOf(eve, "POST /api/v1" + enter), Keys::RoomUnavailable);
  EXPECT_EQ(KeyOf(eve, "GET /game/" + room.RoomId), Keys::PlayerNotInTheRoom);

  auto& first = SitDown<Game>(ann, room);
  auto& second = SitDown<Game>(bob, Enter(bob, enter));
  first.plays = second.plays = false;
  ASSERT_TRUE(RunUntil([&] { return first.last.IsCheckingPlayers() && second.last.IsCheckingPlayers(); }));
  first.plays = second.plays = true;
  core::Start(first.Call("Ready"));
  core::Start(second.Call("Ready"));
  ASSERT_TRUE(RunUntil([&] { return second.last.IsInGame(); }));
  EXPECT_EQ(KeyOf(bob, "POST /game/" + room.RoomId + "/exit"), Keys::PlayerCantExitBecauseHeIsInGame);

  second.hub.Stop();  // the seat is kept, and the table found as it is
  ASSERT_TRUE(RunUntil([&] { return !first.last.GetPlayerRoomDataById(bob.id)->IsConnected; }));
  EXPECT_EQ(Get<data::RoomConnectionData>("GET /api/v1/lobby/connectionData").RoomId, room.RoomId);
  second.updates = 0;
  EXPECT_EQ(Await(second.hub.Start()), "");

  ASSERT_TRUE(RunUntil([&] { return first.games && second.games; }, 60));
  first.plays = second.plays = false;
  EXPECT_EQ(first.missing + second.missing, 0);
  EXPECT_EQ(ChipsOf(ann) + ChipsOf(bob), 10000);
  EXPECT_EQ(ChipsOf(ann), 5000 + first.revenue);
}

TEST_F(TablesTest, OpponentsFillATable) {
  Change(R"({"roomPause":0,"opponentDelay":0,"opponentWhims":0})");
  Person ann = Come("Ann");
  const std::string settings = R"("gameSetting":{"seats":4,"deckSize":36,"mode":"Transferring","throwInMode":"All"}})";
  const std::string play = "/quarn/lobby/play";
  EXPECT_EQ(KeyOf(ann, "POST /api/v1" + play, R"({"bet":501,)" + settings), Keys::RoomUnsupportedRoomSettings);
  EXPECT_EQ(KeyOf(ann, "POST /api/v1" + play, R"({"bet":10000,)" + settings), Keys::PlayerNotEnoughChips);
  data::RoomConnectionData room = Enter(ann, play, R"({"bet":500,)" + settings);
  EXPECT_EQ(KeyOf(ann, "POST /api/v1" + play, R"({"bet":500,)" + settings), Keys::PlayerAlreadyInRoom);
  EXPECT_EQ(Get<data::Room<data::QuarnGame>>("GET /game/" + room.RoomId).SpecificRoomSettings.Bet, 500);

  auto& player = SitDown<data::QuarnGame>(ann, room);
  ASSERT_TRUE(RunUntil([&] { return player.games == 2; }, 60));
  EXPECT_EQ(player.missing, 0);
  auto stats = Get<data::PlayerProfileSchema>("GET /api/v1/player/profile?scope=stats,").Stats;
  EXPECT_GE(stats->GamesTotal, 2);

  const std::string who = R"({"playerId":)" + std::to_string(ann.id);
  EXPECT_EQ(Say("POST /control/table", who + R"(,"kick":"PlayerIsAfk"})"), "200 ");
  ASSERT_TRUE(RunUntil([&] { return player.kicked == data::KickReason::PlayerIsAfk; }));
  EXPECT_EQ(Say("GET /api/v1/lobby/connectionData"), "200 ");
}

TEST_F(TablesTest, TwoPlayersMeetAtCards) {
  PlayTogether<data::QuarnGame>(R"({"seats":2,"deckSize":36,"mode":"ThrowIn","throwInMode":"Neighbours"})");
}

}  // namespace

}  // namespace service
