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

  /// One asks, and the other says yes.
  void Befriend(const Person& one, const Person& other) {
    token = one.token;
    EXPECT_EQ(Say("POST /api/v1/friends/requestFriendship?toPlayerId=" + std::to_string(other.id)), "200 ");
    token = other.token;
    EXPECT_EQ(Say("POST /api/v1/friends/acceptFriendship?playerId=" + std::to_string(one.id)), "200 ");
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
  const std::string create = '/' + std::string(Game::Route) + "/lobby/createRoomAndInvitePlayer";
  EXPECT_EQ(KeyOf(ann, "POST /api/v1" + create, wish), Keys::TableInviteAllowedOnlyForFriends);
  Befriend(ann, bob);
  data::RoomConnectionData room = Enter(ann, create, wish);
  ASSERT_TRUE(RunUntil([&] { return invite.RoomId == room.RoomId; }));
  EXPECT_EQ(invite.FromPlayerId, ann.id);
  EXPECT_EQ(invite.RoomSettings.Bet, 1000);
  std::string enter = "/lobby/" + room.RoomId + "/enter";
  EXPECT_EQ(KeyOf(eve, "POST /api/v1" + enter), Keys::RoomUnavailable);
  EXPECT_EQ(KeyOf(eve, "GET /game/" + room.RoomId), Keys::PlayerNotInTheRoom);

  auto& first = SitDown<Game>(ann, room);
  auto& second = SitDown<Game>(bob, Enter(bob, enter));
  EXPECT_EQ(KeyOf(eve, "POST /api/v1" + enter), Keys::RoomIsFilled);
  first.plays = second.plays = false;
  ASSERT_TRUE(RunUntil([&] { return first.last.IsCheckingPlayers() && second.last.IsCheckingPlayers(); }));
  first.plays = second.plays = true;
  first.lastGame = second.lastGame = 1;  // lest chips are at stake again when they are counted
  Start(first.Call("Ready"));
  Start(second.Call("Ready"));
  ASSERT_TRUE(RunUntil([&] { return second.last.IsInGame(); }));
  EXPECT_EQ(KeyOf(bob, "POST /game/" + room.RoomId + "/exit"), Keys::PlayerCantExitBecauseHeIsInGame);

  EXPECT_EQ(Await(first.Call("SendSmile", "smile-unicorn"))->ErrorKey, Keys::CollectionsPlayerDoesNotOwnsItem);
  EXPECT_TRUE(Await(first.Call("SendSmile", "smile-laugh"))->Success);
  ASSERT_TRUE(RunUntil([&] { return !second.reactions.empty(); }));
  EXPECT_EQ(second.reactions[0].SenderPlayerId, ann.id);
  EXPECT_TRUE(first.reactions.empty());

  if constexpr (std::is_same_v<Game, data::QuarnGame>) {
    for (int i = 0; i < 2; ++i) {  // which is paid once
      EXPECT_TRUE(Await(first.Call("PurchaseReleaseVisibility"))->Success);
    }
    ASSERT_TRUE(RunUntil([&] { return first.last.GameData->ReleaseVisibility; }));
    EXPECT_FALSE(second.last.GameData->ReleaseVisibility);
    token = ann.token;
    EXPECT_EQ(Get<data::CurrentPlayer>("GET /api/v1/auth/player").Tickets, 5);
    token = bob.token;
  }

  second.hub.Stop();  // the seat is kept, and the table found as it is
  ASSERT_TRUE(RunUntil([&] { return !first.last.GetPlayerRoomDataById(bob.id)->IsConnected; }));
  EXPECT_EQ(Get<data::RoomConnectionData>("GET /api/v1/lobby/connectionData").RoomId, room.RoomId);
  second.updates = 0;
  EXPECT_EQ(Await(second.hub.Start()), "");

  ASSERT_TRUE(RunUntil([&] { return first.games && second.games; }, 60));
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

TEST_F(TablesTest, WhoPlaysMeetsPeopleFirst) {
  Change(R"({"opponentDelay":0,"opponentWhims":0})");
  const std::string play = "/quarn/lobby/play";
  const std::string wish = R"({"bet":5000,"gameSetting":{"seats":3,"deckSize":24}})";
  Person eve = Come("Eve");
  EXPECT_EQ(Say("POST /control/pay", R"({"playerId":)" + std::to_string(eve.id) + R"(,"amount":-1})"), "200 ");
  Person ann = Come("Ann");
  data::RoomConnectionData room = Enter(ann, play, wish);
  const std::string enter = "POST /api/v1/lobby/" + room.RoomId + "/enter";
  ASSERT_TRUE(RunUntil([&] { return KeyOf(eve, enter) == Keys::RoomIsFilled; })) << "with those who are made up";
  EXPECT_NE(Enter(Come("Dan"), play, wish).RoomId, room.RoomId) << "as her client is not there";

  auto& player = SitDown<data::QuarnGame>(ann, room);
  player.plays = false;
  ASSERT_TRUE(RunUntil([&] { return player.last.IsCheckingPlayers(); }));
  const int updates = player.updates;
  EXPECT_EQ(KeyOf(eve, "POST /api/v1" + play, wish), Keys::PlayerNotEnoughChips);
  EXPECT_TRUE(Await(player.Call("SetApplicationFocus", true))->Success);
  EXPECT_EQ(player.updates, updates) << "as nobody leaves for who can't pay";
  Person bob = Come("Bob");
  EXPECT_EQ(Enter(bob, play, wish).RoomId, room.RoomId);
  EXPECT_EQ(Enter(Come("Cat"), play, wish).RoomId, room.RoomId) << "in the same moment";
  ASSERT_TRUE(RunUntil([&] { return player.last.GetPlayerRoomDataById(bob.id); }));
}

TEST_F(TablesTest, InvitationsAreAnsweredOrOver) {
  using Game = data::QuarnGame;
  Change(R"({"opponentDelay":0,"opponentWhims":0})");
  Person bob = Come("Bob");
  std::vector<std::string> heard;
  auto listen = [&](const Person& person, const char* event) {
    auto& social = scope->Make<net::HubConnection>(
        net::HubSettings{.url = address + "/socialSocket", .getToken = [token = person.token] { return Give(token); }});
    social.On(event, &social, [&, event](std::int64_t id) { heard.push_back(event + std::to_string(id)); });
    EXPECT_EQ(Await(social.Start()), "");
  };
  listen(bob, "Social_TableInviteOutdated");
  Person ann = Come("Ann");
  listen(ann, "Social_TableInviteRejected");
  Befriend(ann, bob);
  const std::string invited = std::to_string(bob.id);
  data::RoomConnectionData room = Enter(
      ann, "/quarn/lobby/createRoomAndInvitePlayer",
      R"({"bet":500,"isPrivate":true,"gameSetting":{"seats":3,"deckSize":36},"invitePlayers":[)" + invited + "]}");

  auto getInvite = [&] {
    token = bob.token;
    auto invites = Get<data::GetTableInvitesResponse<Game>>("GET /api/v1/tableInvites/getTableInvites").TableInvites;
    EXPECT_EQ(invites.size(), 1u);
    return invites.at(0);
  };
  auto getAnswer = [&] {
    token = ann.token;
    return Get<std::vector<data::PlayerInviteInfo>>("GET /game/" + room.RoomId + "/getPlayerInvites").at(0).Status;
  };
  EXPECT_EQ(getInvite().UnreadCount, 1);
  EXPECT_EQ(getInvite().LastInvite->PlayerPublic.Id, ann.id);
  EXPECT_EQ(Say("POST /api/v1/tableInvites/readTableInvites", '[' + std::to_string(ann.id) + ']'), "200 ");
  auto counts = Get<data::UnreadInvitesCountData>("GET /api/v1/tableInvites/getUnreadInvitesCount");
  EXPECT_EQ(counts.UnreadInvitesCount, 0);
  EXPECT_TRUE(counts.ActiveInvitesExists);
  EXPECT_EQ(getAnswer(), data::PlayerInviteStatus::Pending);

  token = bob.token;
  EXPECT_EQ(Say("POST /api/v1/lobby/rejectInvite?roomId=" + room.RoomId + "&fromPlayerId=1&isCompletely=True"), "200 ");
  ASSERT_TRUE(RunUntil([&] { return heard.size() == 1; }));
  EXPECT_EQ(getInvite().LastInvite->State, data::TableInviteState::Outdated);
  EXPECT_EQ(getAnswer(), data::PlayerInviteStatus::Rejected);
  EXPECT_EQ(KeyOf(bob, "POST /api/v1/lobby/" + room.RoomId + "/enter"), Keys::RoomUnavailable);

  auto& player = SitDown<Game>(ann, room);
  player.plays = false;
  auto invite = [&](std::int64_t id) { return Await(player.Call("SendInvite", id))->ErrorKey; };
  auto& otherGame =
      scope->Make<net::HubConnection>(net::HubSettings{.url = address + '/' + data::DominoGame::Route + "/lobbySocket",
                                                       .getToken = [token = bob.token] { return Give(token); }});
  EXPECT_EQ(Await(otherGame.Start()), "");
  EXPECT_EQ(invite(bob.id), "table_invite_player_in_other_game") << "as he would never hear of it";
  otherGame.Stop();
  ASSERT_TRUE(RunUntil([&] { return invite(bob.id).empty(); }));
  EXPECT_EQ(invite(ann.id), Keys::TableInvitePlayerAlreadyInRoom);
  EXPECT_EQ(invite(999999), Keys::PlayerDoesNotExist);
  EXPECT_EQ(getInvite().LastInvite->State, data::TableInviteState::Active);
  EXPECT_EQ(invite(42), Keys::TableInviteAllowedOnlyForFriends);
  token = ann.token;
  EXPECT_EQ(Say("POST /api/v1/friends/requestFriendship?toPlayerId=42"), "200 ");
  ASSERT_TRUE(RunUntil([&] { return invite(42).empty(); })) << "who is made up, accepts and comes";
  ASSERT_TRUE(RunUntil([&] { return player.last.GetPlayerRoomDataById(42); }));
  token = ann.token;
  EXPECT_EQ(Say("POST /game/" + room.RoomId + "/exit"), "200 ");
  ASSERT_TRUE(RunUntil([&] { return heard.size() == 2; }));
  EXPECT_EQ(heard, (std::vector{"Social_TableInviteRejected" + invited,
                                "Social_TableInviteOutdated" + std::to_string(ann.id)}));
}

/// Even if the friend who gets it sits at two.
TEST_F(TablesTest, AGiftIsSeenAtTheTableWhereItIsGiven) {
  Change(R"({"opponentDelay":0,"opponentWhims":0})");
  std::vector<std::int64_t> givers;
  for (const char* name : {"Ann", "Bob"}) {
    Person person = Come(name);
    const std::string self = R"({"playerId":)" + std::to_string(person.id);
    EXPECT_EQ(Say("POST /control/pay", self + R"(,"currency":"Tickets","amount":20})"), "200 ");
    EXPECT_EQ(Say("POST /control/acquaintance", self + R"(,"from":42,"what":"ask"})"), "200 ");
    EXPECT_EQ(Say("POST /api/v1/friends/acceptFriendship?playerId=42"), "200 ");
    auto& player = SitDown<data::QuarnGame>(
        person, Enter(person, "/quarn/lobby/createRoomAndInvitePlayer",
                      R"({"bet":500,"isPrivate":true,"gameSetting":{"seats":3,"deckSize":36},"invitePlayers":[42]})"));
    player.hub.On("Game_Gift", &player, [&](const data::GameGift& gift) { givers.push_back(gift.FromPlayerId); });
    ASSERT_TRUE(RunUntil([&] { return player.last.GetPlayerRoomDataById(42); }));
  }
  for (const char* name : {"Ann", "Bob"}) {
    const std::int64_t giver = Come(name).id;
    EXPECT_EQ(Say("POST /api/v1/gifts/send?toPlayerId=42&giftId=rose"), "200 ");
    EXPECT_TRUE(RunUntil([&] { return std::ranges::find(givers, giver) != givers.end(); })) << name;
  }
}

TEST_F(TablesTest, TwoPlayersMeetAtCards) {
  PlayTogether<data::QuarnGame>(R"({"seats":2,"deckSize":36,"mode":"ThrowIn","throwInMode":"Neighbours"})");
}

TEST_F(TablesTest, TwoPlayersMeetAtDomino) {
  PlayTogether<data::DominoGame>(R"({"seats":2,"mode":"AllFives","targetScore":100,"teamSize":"Solo"})");
}

}  // namespace

}  // namespace service
