/*
 * Plays whole tables against the service to check rooms, invitations, matchmaking, bots, gifts and
 * balances. A player signs in, gets a room by an HTTP call and sits down through a TablePlayer,
 * whose hub then receives the updates. HTTP calls speak for the player whose token was set last,
 * and most helpers change it, so a test must set it again before calling as someone else. Effects
 * that arrive over a hub come on their own time, so tests wait for them with RunUntil.
 */
#include "data/global_chat.h"
#include "data/player_profile.h"
#include "data/table_invites.h"
#include "service_test.h"
#include "table_player.h"
#include "test_system.h"
#include "util/result_keys.h"

namespace service {

namespace {

namespace Keys = client::ResultKeys;

class TablesTest : public ServiceTest {
 protected:
  // Keeps the token beside the id, so that a test can switch between several signed-in players.
  struct Person {
    std::int64_t id = 0;
    std::string token;
  };

  // The same device name leads to the same player, so a test can sign in again to get back to
  // someone.
  Person SignInPlayer(const std::string& device) {
    data::TokenResponse tokens = SignIn(device);
    return {tokens.PlayerId, tokens.Token};
  }

  // Adds the /api/v1 prefix itself, unlike GetErrorKey, which takes the full call with its method.
  // Afterwards the person's token stays set.
  data::RoomConnectionData EnterRoom(const Person& person, const std::string& call, const std::string& body = "") {
    token = person.token;
    return Get<data::RoomConnectionData>("POST /api/v1" + call, body);
  }

  // The scope makes the player and keeps it, so the reference stays usable for as long as the
  // scope lives.
  template <class Game>
  TablePlayer<Game>& SitDown(const Person& person, const data::RoomConnectionData& room, bool isPlaying = true) {
    auto& player = scope->Make<TablePlayer<Game>>(person.id, person.token, room);
    // Set before the hub starts; otherwise a player who should hold still could answer the first
    // update.
    player.isPlaying = isPlaying;
    // Start returns an error text, which is empty on success.
    EXPECT_EQ(Await(player.hub.Start()), "");
    return player;
  }

  // Meant for calls that are expected to fail: it takes the body for an error response and returns
  // its key.
  std::string GetErrorKey(const Person& person, const std::string& call, const std::string& body = "") {
    token = person.token;
    return json::FromText<data::ErrorResponse>(Fetch(call, body).body, json::RestResponses)->Key;
  }

  std::int64_t ChipsOf(const Person& person) {
    token = person.token;
    return Get<data::CurrentPlayer>("GET /api/v1/auth/player").Chips;
  }

  // Friendship needs both sides, the request under one token and the acceptance under the other.
  // It leaves the token of the second person set.
  void Befriend(const Person& one, const Person& other) {
    token = one.token;
    EXPECT_EQ(FetchText("POST /api/v1/friends/requestFriendship?toPlayerId=" + std::to_string(other.id)), "200 ");
    token = other.token;
    EXPECT_EQ(FetchText("POST /api/v1/friends/acceptFriendship?playerId=" + std::to_string(one.id)), "200 ");
  }

  static core::Task<std::string> ReturnToken(std::string token) { co_return token; }

  template <class Game>
  void PlayTogether(const std::string& settings);
};

/// One player invites the other, and they play until the game is over.
template <class Game>
void TablesTest::PlayTogether(const std::string& settings) {
  // Chooses the game that the following requests are about, which matters for calls whose path
  // does not name one.
  game = Game::Name;
  // Without pauses and delays, a whole game fits into the time limit of the last wait below.
  ConfigureService(R"({"roomPause":0,"opponentDelay":0,"opponentWhims":0})");
  Person ann = SignInPlayer("Ann");
  Person bob = SignInPlayer("Bob");
  Person eve = SignInPlayer("Eve");
  auto& social = scope->Make<net::HubConnection>(net::HubSettings{
      .url = address + "/socialSocket", .getToken = [token = bob.token] { return ReturnToken(token); }});
  data::TableInviteDataOf<Game> invite;
  // Registered before the connection starts, so the invitation can't arrive unheard.
  social.On("Social_NewTableInvite", &social,
            [&](const data::TableInviteDataOf<Game>& newInvite) { invite = newInvite; });
  EXPECT_EQ(Await(social.Start()), "");

  std::string request = R"({"bet":1000,"isPrivate":true,"gameSetting":)" + settings + R"(,"invitePlayers":[)" +
                        std::to_string(bob.id) + "]}";
  const std::string create = '/' + std::string(Game::Route) + "/lobby/createRoomAndInvitePlayer";
  // The request itself is fine: the same text succeeds once Ann and Bob are friends.
  EXPECT_EQ(GetErrorKey(ann, "POST /api/v1" + create, request), Keys::TableInviteAllowedOnlyForFriends);
  Befriend(ann, bob);
  data::RoomConnectionData room = EnterRoom(ann, create, request);
  // The room comes as the HTTP answer but the invitation over Bob's hub, so it may arrive later.
  ASSERT_TRUE(RunUntil([&] { return invite.RoomId == room.RoomId; }));
  EXPECT_EQ(invite.FromPlayerId, ann.id);
  EXPECT_EQ(invite.RoomSettings.Bet, 1000);
  std::string enter = "/lobby/" + room.RoomId + "/enter";
  // Eve has no invitation to this private room. While a seat is free she is told that it is
  // unavailable; after Bob sits down the answer changes to a filled room.
  EXPECT_EQ(GetErrorKey(eve, "POST /api/v1" + enter), Keys::RoomUnavailable);
  EXPECT_EQ(GetErrorKey(eve, "GET /game/" + room.RoomId), Keys::PlayerNotInTheRoom);

  // Both hold still at first, so the room stays in the check of players until the test has seen
  // it.
  auto& first = SitDown<Game>(ann, room, /*isPlaying=*/false);
  auto& second = SitDown<Game>(bob, EnterRoom(bob, enter), /*isPlaying=*/false);
  EXPECT_EQ(GetErrorKey(eve, "POST /api/v1" + enter), Keys::RoomIsFilled);
  ASSERT_TRUE(RunUntil([&] { return first.lastUpdate.IsCheckingPlayers() && second.lastUpdate.IsCheckingPlayers(); }));
  // Set before the calls to Ready, so that the updates they cause are already answered. The test
  // sends Ready itself because changing the flag starts nothing.
  first.isPlaying = second.isPlaying = true;
  first.gameLimit = second.gameLimit = 1;  // only one game, so that no other bet changes the balances
  Start(first.Call("Ready"));
  Start(second.Call("Ready"));
  ASSERT_TRUE(RunUntil([&] { return second.lastUpdate.IsInGame(); }));
  EXPECT_EQ(GetErrorKey(bob, "POST /game/" + room.RoomId + "/exit"), Keys::PlayerCantExitBecauseHeIsInGame);

  EXPECT_EQ(Await(first.Call("SendSmile", "smile-unicorn"))->ErrorKey, Keys::CollectionsPlayerDoesNotOwnsItem);
  EXPECT_TRUE(Await(first.Call("SendSmile", "smile-laugh"))->Success);
  ASSERT_TRUE(RunUntil([&] { return !second.reactions.empty(); }));
  EXPECT_EQ(second.reactions[0].SenderPlayerId, ann.id);
  // Checked after Bob has received the reaction: it goes to the others at the table, not back to
  // its sender.
  EXPECT_TRUE(first.reactions.empty());

  // The branch is compiled for the card game alone, since it reads a field of that game's data.
  if constexpr (std::is_same_v<Game, data::QuarnGame>) {
    for (int i = 0; i < 2; ++i) {  // the second purchase is free
      EXPECT_TRUE(Await(first.Call("PurchaseReleaseVisibility"))->Success);
    }
    ASSERT_TRUE(RunUntil([&] { return first.lastUpdate.GameData->ReleaseVisibility; }));
    // What Ann bought shows in her updates, not in Bob's.
    EXPECT_FALSE(second.lastUpdate.GameData->ReleaseVisibility);
    token = ann.token;
    EXPECT_EQ(Get<data::CurrentPlayer>("GET /api/v1/auth/player").Tickets, 5);
    // The request for connectionData below must be made as Bob. In the other game his token is
    // still set from the refused exit.
    token = bob.token;
  }

  second.hub.Stop();  // the player keeps the seat and can return
  ASSERT_TRUE(RunUntil([&] { return !first.lastUpdate.GetPlayerRoomDataById(bob.id)->IsConnected; }));
  EXPECT_EQ(Get<data::RoomConnectionData>("GET /api/v1/lobby/connectionData").RoomId, room.RoomId);
  // Updates sent while Bob was away are no fault of the connection. With the count at zero, the
  // first one after his return is not compared with the last before he left, and the check for
  // gaps stays at 0.
  second.updateCount = 0;
  EXPECT_EQ(Await(second.hub.Start()), "");

  ASSERT_TRUE(RunUntil([&] { return first.finishedGameCount && second.finishedGameCount; }, 60));
  EXPECT_EQ(first.missedUpdateCount + second.missedUpdateCount, 0);
  // Both begin with 5000 chips, so the game may only move chips between them. If Ann's revenue is
  // 1000, she must have 6000 and Bob 4000.
  EXPECT_EQ(ChipsOf(ann) + ChipsOf(bob), 10000);
  EXPECT_EQ(ChipsOf(ann), 5000 + first.revenue);
}

TEST_F(TablesTest, BotsFillATable) {
  ConfigureService(R"({"roomPause":0,"opponentDelay":0,"opponentWhims":0})");
  Person ann = SignInPlayer("Ann");
  // The last brace closes the object that each request below opens before its bet.
  const std::string settings = R"("gameSetting":{"seats":4,"deckSize":36,"mode":"Transferring","throwInMode":"All"}})";
  const std::string play = "/quarn/lobby/play";
  // The bet of 501 is refused although 500 is accepted below, so bets are not free to choose. An
  // absurd number of seats gets the same answer.
  EXPECT_EQ(GetErrorKey(ann, "POST /api/v1" + play, R"({"bet":501,)" + settings), Keys::RoomUnsupportedRoomSettings);
  EXPECT_EQ(GetErrorKey(ann, "POST /api/v1" + play, R"({"bet":500,"gameSetting":{"seats":2000000000,"deckSize":36}})"),
            Keys::RoomUnsupportedRoomSettings);
  // This bet is a supported one but exceeds the 5000 chips of a new player, hence the different
  // key.
  EXPECT_EQ(GetErrorKey(ann, "POST /api/v1" + play, R"({"bet":10000,)" + settings), Keys::PlayerNotEnoughChips);
  data::RoomConnectionData room = EnterRoom(ann, play, R"({"bet":500,)" + settings);
  // Ann counts as being in the room as soon as she has been given it, even before her hub
  // connects.
  EXPECT_EQ(GetErrorKey(ann, "POST /api/v1" + play, R"({"bet":500,)" + settings), Keys::PlayerAlreadyInRoom);
  EXPECT_EQ(Get<data::Room<data::QuarnGame>>("GET /game/" + room.RoomId).SpecificRoomSettings.Bet, 500);

  auto& player = SitDown<data::QuarnGame>(ann, room);
  // Nobody else has signed in, so two finished games at a table for four show that bots took the
  // other seats and stayed for a second game.
  ASSERT_TRUE(RunUntil([&] { return player.finishedGameCount == 2; }, 60));
  EXPECT_EQ(player.missedUpdateCount, 0);
  auto stats = Get<data::PlayerProfileSchema>("GET /api/v1/player/profile?scope=stats,").Stats;
  // The player has no game limit, so another game may have ended before this request.
  EXPECT_GE(stats->GamesTotal, 2);

  const std::string playerPrefix = R"({"playerId":)" + std::to_string(ann.id);
  EXPECT_EQ(FetchText("POST /control/table", playerPrefix + R"(,"kick":"PlayerIsAfk"})"), "200 ");
  ASSERT_TRUE(RunUntil([&] { return player.kicked == data::KickReason::PlayerIsAfk; }));
  // The empty body means that the kicked player has no room to return to.
  EXPECT_EQ(FetchText("GET /api/v1/lobby/connectionData"), "200 ");
}

TEST_F(TablesTest, PlayersAreMatchedWithHumansFirst) {
  ConfigureService(R"({"opponentDelay":0,"opponentWhims":0})");
  const std::string play = "/quarn/lobby/play";
  const std::string request = R"({"bet":5000,"gameSetting":{"seats":3,"deckSize":24}})";
  Person eve = SignInPlayer("Eve");
  // The negative amount takes one chip away, which leaves Eve with 4999, just short of the bet of
  // 5000.
  EXPECT_EQ(FetchText("POST /control/pay", R"({"playerId":)" + std::to_string(eve.id) + R"(,"amount":-1})"), "200 ");
  Person ann = SignInPlayer("Ann");
  data::RoomConnectionData room = EnterRoom(ann, play, request);
  const std::string enter = "POST /api/v1/lobby/" + room.RoomId + "/enter";
  // Asks repeatedly, since the bots take their seats some time after Ann gets the room.
  ASSERT_TRUE(RunUntil([&] { return GetErrorKey(eve, enter) == Keys::RoomIsFilled; })) << "bots must fill the room";
  EXPECT_NE(EnterRoom(SignInPlayer("Dan"), play, request).RoomId, room.RoomId)
      << "Ann's client has not connected to the room";

  auto& player = SitDown<data::QuarnGame>(ann, room, /*isPlaying=*/false);
  auto isReady = [](const auto& other) { return data::IsReady(other.State); };
  // Ann holds still and sends no Ready, so the two who are ready are the bots on the other two of
  // the three seats.
  ASSERT_TRUE(RunUntil([&] { return std::ranges::count_if(player.lastUpdate.Players, isReady) == 2; }));
  const int updates = player.updateCount;
  EXPECT_EQ(GetErrorKey(eve, "POST /api/v1" + play, request), Keys::PlayerNotEnoughChips);
  // Awaiting an answer over Ann's own hub gives an update caused by Eve's request the chance to
  // arrive before the count is compared.
  EXPECT_TRUE(Await(player.Call("SetApplicationFocus", true))->Success);
  EXPECT_EQ(player.updateCount, updates) << "no bot may leave for a player who can't pay";
  Person bob = SignInPlayer("Bob");
  // Bob and Cat can both pay, so each takes the seat of one bot. Neither has connected when Cat
  // asks, so Bob's seat must be held for him.
  EXPECT_EQ(EnterRoom(bob, play, request).RoomId, room.RoomId);
  EXPECT_EQ(EnterRoom(SignInPlayer("Cat"), play, request).RoomId, room.RoomId)
      << "players who join at the same moment must get into the same room";
  ASSERT_TRUE(RunUntil([&] { return player.lastUpdate.GetPlayerRoomDataById(bob.id); }));
}

TEST_F(TablesTest, InvitationsAreAnsweredOrExpire) {
  using Game = data::QuarnGame;
  ConfigureService(R"({"opponentDelay":0,"opponentWhims":0})");
  Person bob = SignInPlayer("Bob");
  // Collects the events of both listeners in the order of arrival, each as its name followed by
  // the id it carries.
  std::vector<std::string> events;
  auto listen = [&](const Person& person, const char* event) {
    auto& social = scope->Make<net::HubConnection>(net::HubSettings{
        .url = address + "/socialSocket", .getToken = [token = person.token] { return ReturnToken(token); }});
    // The event name is captured by value because the parameter is gone by the time a message
    // comes; the list is shared by reference.
    social.On(event, &social, [&, event](std::int64_t id) { events.push_back(event + std::to_string(id)); });
    EXPECT_EQ(Await(social.Start()), "");
  };
  listen(bob, "Social_TableInviteOutdated");
  Person ann = SignInPlayer("Ann");
  listen(ann, "Social_TableInviteRejected");
  Befriend(ann, bob);
  const std::string bobId = std::to_string(bob.id);
  data::RoomConnectionData room = EnterRoom(
      ann, "/quarn/lobby/createRoomAndInvitePlayer",
      R"({"bet":500,"isPrivate":true,"gameSetting":{"seats":3,"deckSize":36},"invitePlayers":[)" + bobId + "]}");

  // Expects one entry in Bob's list even after a second invitation, since both come from Ann. It
  // leaves Bob's token set, which markAsRead below relies on.
  auto getInvite = [&] {
    token = bob.token;
    auto invites = Get<data::GetTableInvitesResponse<Game>>("GET /api/v1/tableInvites/getTableInvites").TableInvites;
    EXPECT_EQ(invites.size(), 1u);
    return invites.at(0);
  };
  // Shows the same invitation from Ann's side and leaves her token set.
  auto getInviteStatus = [&] {
    token = ann.token;
    return Get<std::vector<data::PlayerInviteInfo>>("GET /game/" + room.RoomId + "/getPlayerInvites").at(0).Status;
  };
  EXPECT_EQ(getInvite().UnreadCount, 1);
  EXPECT_EQ(getInvite().LastInvite->PlayerPublic.Id, ann.id);
  auto markAsRead = [&] {
    return FetchText("POST /api/v1/tableInvites/readTableInvites", '[' + std::to_string(ann.id) + ']');
  };
  game = "Domino";  // has a list of its own
  EXPECT_EQ(markAsRead(), "200 ");
  game = "Quarn";
  // Marking as read under the other game must not touch this list, so the invitation is still
  // unread.
  EXPECT_EQ(getInvite().UnreadCount, 1);
  EXPECT_EQ(markAsRead(), "200 ");
  auto counts = Get<data::UnreadInvitesCountData>("GET /api/v1/tableInvites/getUnreadInvitesCount");
  EXPECT_EQ(counts.UnreadInvitesCount, 0);
  // Reading an invitation does not answer it: nothing is unread, yet it is still active and Ann
  // sees it as pending.
  EXPECT_TRUE(counts.ActiveInvitesExists);
  EXPECT_EQ(getInviteStatus(), data::PlayerInviteStatus::Pending);

  token = bob.token;
  EXPECT_EQ(FetchText("POST /api/v1/lobby/rejectInvite?roomId=" + room.RoomId +
                      "&fromPlayerId=" + std::to_string(ann.id) + "&isCompletely=True"),
            "200 ");
  ASSERT_TRUE(RunUntil([&] { return events.size() == 1; }));
  // A rejection looks different from each side: outdated for Bob, rejected for Ann. It also closes
  // the private room to him again.
  EXPECT_EQ(getInvite().LastInvite->State, data::TableInviteState::Outdated);
  EXPECT_EQ(getInviteStatus(), data::PlayerInviteStatus::Rejected);
  EXPECT_EQ(GetErrorKey(bob, "POST /api/v1/lobby/" + room.RoomId + "/enter"), Keys::RoomUnavailable);

  // Ann connects only now because SendInvite goes over the table's hub, not over HTTP.
  auto& player = SitDown<Game>(ann, room, /*isPlaying=*/false);
  // Returns the error key, which is empty when the invitation was sent.
  auto invite = [&](std::int64_t id) { return Await(player.Call("SendInvite", id))->ErrorKey; };
  auto& otherGame =
      scope->Make<net::HubConnection>(net::HubSettings{.url = address + '/' + data::DominoGame::Route + "/lobbySocket",
                                                       .getToken = [token = bob.token] { return ReturnToken(token); }});
  EXPECT_EQ(Await(otherGame.Start()), "");
  EXPECT_EQ(invite(bob.id), "table_invite_player_in_other_game") << "Bob's client would not receive the invitation";
  otherGame.Stop();
  // The service may notice the closed connection a little later, so the invitation is tried until
  // it passes.
  ASSERT_TRUE(RunUntil([&] { return invite(bob.id).empty(); }));
  EXPECT_EQ(invite(ann.id), Keys::TableInvitePlayerAlreadyInRoom);
  EXPECT_EQ(invite(999999), Keys::PlayerDoesNotExist);
  EXPECT_EQ(getInvite().LastInvite->State, data::TableInviteState::Active);
  EXPECT_EQ(invite(42), Keys::TableInviteAllowedOnlyForFriends);
  token = ann.token;
  EXPECT_EQ(FetchText("POST /api/v1/friends/requestFriendship?toPlayerId=42"), "200 ");
  // The first tries may still be refused as long as the bot has not accepted the friendship.
  ASSERT_TRUE(RunUntil([&] { return invite(42).empty(); })) << "a bot must accept the request and the invitation";
  ASSERT_TRUE(RunUntil([&] { return player.lastUpdate.GetPlayerRoomDataById(42); }));
  token = ann.token;
  // Ann's exit ends the invitation she sent to Bob, which brings him the second event.
  EXPECT_EQ(FetchText("POST /game/" + room.RoomId + "/exit"), "200 ");
  ASSERT_TRUE(RunUntil([&] { return events.size() == 2; }));
  // The rejection carries Bob's id and the end of the invitation Ann's. The exact list also shows
  // that Bob got no outdated event for the invitation he rejected himself.
  EXPECT_EQ(events,
            (std::vector{"Social_TableInviteRejected" + bobId, "Social_TableInviteOutdated" + std::to_string(ann.id)}));
}

TEST_F(TablesTest, AStrangerDoesNotGetTheSeatOfAnInvitedFriend) {
  Person bob = SignInPlayer("Bob");
  Person ann = SignInPlayer("Ann");
  Befriend(ann, bob);
  // The outer object is left open, so that a request can add invitePlayers or just close it.
  const std::string settings = R"({"bet":500,"gameSetting":{"seats":2,"deckSize":36})";
  std::string table = EnterRoom(ann, "/quarn/lobby/createRoomAndInvitePlayer",
                                settings + R"(,"invitePlayers":[)" + std::to_string(bob.id) + "]}")
                          .RoomId;
  // Ann and the invited Bob account for both seats, so the room counts as filled before he comes,
  // though it is not private.
  EXPECT_EQ(GetErrorKey(SignInPlayer("Eve"), "POST /api/v1/lobby/" + table + "/enter"), Keys::RoomIsFilled);
  // Matchmaking must respect the held seat as well and send Eve to another table.
  EXPECT_NE(EnterRoom(SignInPlayer("Eve"), "/quarn/lobby/play", settings + '}').RoomId, table);
  EXPECT_EQ(EnterRoom(bob, "/lobby/" + table + "/enter").RoomId, table);
}

TEST_F(TablesTest, AStrangerReplacesABotOnlyIfItIsNoFriend) {
  ConfigureService(R"({"opponentDelay":0,"opponentWhims":0})");
  Person ann = SignInPlayer("Ann");
  // Makes player 42 ask Ann for friendship, so that she can accept at once instead of waiting for
  // an answer to a request of her own.
  EXPECT_EQ(FetchText("POST /control/acquaintance",
                      R"({"playerId":)" + std::to_string(ann.id) + R"(,"from":42,"what":"ask"})"),
            "200 ");
  EXPECT_EQ(FetchText("POST /api/v1/friends/acceptFriendship?playerId=42"), "200 ");
  const std::string settings = R"({"bet":500,"gameSetting":{"seats":2,"deckSize":36})";
  data::RoomConnectionData table =
      EnterRoom(ann, "/quarn/lobby/createRoomAndInvitePlayer", settings + R"(,"invitePlayers":[42]})");
  auto& player = SitDown<data::QuarnGame>(ann, table, /*isPlaying=*/false);
  // With the bot seated, the table for two is full, and a stranger could get in only by replacing
  // it.
  ASSERT_TRUE(RunUntil([&] { return player.lastUpdate.GetPlayerRoomDataById(42); }));
  EXPECT_NE(EnterRoom(SignInPlayer("Eve"), "/quarn/lobby/play", settings + '}').RoomId, table.RoomId);
  // The sign-in of Eve changed the token, and the friendship must be ended by Ann.
  token = ann.token;
  // Compares the status alone, so the body may hold anything.
  EXPECT_EQ(FetchText("POST /api/v1/friends/abortFriendship?friendId=42").substr(0, 3), "200");
  // The bot is no friend any more, so its seat can be given away. Dan asks instead of Eve because
  // she already has a room.
  EXPECT_EQ(EnterRoom(SignInPlayer("Dan"), "/quarn/lobby/play", settings + '}').RoomId, table.RoomId);
}

/// The friend who receives the gift may sit at two tables.
TEST_F(TablesTest, AGiftIsShownAtTheTableWhereItIsGiven) {
  ConfigureService(R"({"opponentDelay":0,"opponentWhims":0})");
  std::vector<std::int64_t> givers;
  // Each giver opens a private table and waits until player 42 sits there. The first table is
  // still open when the second one begins, so 42 has a seat at both.
  for (const char* name : {"Ann", "Bob"}) {
    Person person = SignInPlayer(name);
    const std::string playerPrefix = R"({"playerId":)" + std::to_string(person.id);
    // The tickets are added so that each giver can pay for a gift.
    EXPECT_EQ(FetchText("POST /control/pay", playerPrefix + R"(,"currency":"Tickets","amount":20})"), "200 ");
    EXPECT_EQ(FetchText("POST /control/acquaintance", playerPrefix + R"(,"from":42,"what":"ask"})"), "200 ");
    EXPECT_EQ(FetchText("POST /api/v1/friends/acceptFriendship?playerId=42"), "200 ");
    auto& player = SitDown<data::QuarnGame>(
        person,
        EnterRoom(person, "/quarn/lobby/createRoomAndInvitePlayer",
                  R"({"bet":500,"isPrivate":true,"gameSetting":{"seats":3,"deckSize":36},"invitePlayers":[42]})"));
    player.hub.On("Game_Gift", &player, [&](const data::GameGift& gift) { givers.push_back(gift.FromPlayerId); });
    ASSERT_TRUE(RunUntil([&] { return player.lastUpdate.GetPlayerRoomDataById(42); }));
  }
  for (const char* name : {"Ann", "Bob"}) {
    // Signing in again returns the same player and sets the token, so the gift below is sent by
    // this giver.
    const std::int64_t giver = SignInPlayer(name).id;
    EXPECT_EQ(FetchText("POST /api/v1/gifts/send?toPlayerId=42&giftId=rose"), "200 ");
    EXPECT_TRUE(RunUntil([&] { return std::ranges::find(givers, giver) != givers.end(); })) << name;
  }
}

/// Players who are out can leave, so they may be in the chat when the others finish.
TEST_F(TablesTest, AFinishedGameCountsInTheGlobalChat) {
  ConfigureService(R"({"roomPause":0,"opponentDelay":0,"opponentWhims":0})");
  Person ann = SignInPlayer("Ann");
  auto& social = scope->Make<net::HubConnection>(
      net::HubSettings{.url = address + "/socialSocket", .getToken = [ann] { return ReturnToken(ann.token); }});
  // Starts at -1, so that the wait for 0 ends only when a state has really arrived.
  int gamesPlayed = -1;
  social.On("GlobalChat_FullState", &social,
            [&](const data::GlobalChatFullState& state) { gamesPlayed = state.GamesPlayed; });
  EXPECT_EQ(Await(social.Start()), "");
  social.Send("ConnectToGlobalChat");
  // Makes sure that Ann is in the chat and the count is zero before the game begins; a later rise
  // can then come only from a game finished since.
  ASSERT_TRUE(RunUntil([&] { return gamesPlayed == 0; }));
  auto& player = SitDown<data::QuarnGame>(
      ann, EnterRoom(ann, "/quarn/lobby/play", R"({"bet":500,"gameSetting":{"seats":2,"deckSize":24}})"));
  ASSERT_TRUE(RunUntil([&] { return player.finishedGameCount > 0; }, 60));
  EXPECT_TRUE(RunUntil([&] { return gamesPlayed > 0; }));
}

/// Clients get the end of a turn as a time of day.
TEST_F(TablesTest, ATurnGoesOnAfterASuspend) {
  ConfigureService(R"({"opponentDelay":0,"opponentWhims":0})");
  Person ann = SignInPlayer("Ann");
  auto& player = SitDown<data::QuarnGame>(
      ann, EnterRoom(ann, "/quarn/lobby/play", R"({"bet":500,"gameSetting":{"seats":2,"deckSize":36}})"));
  ASSERT_TRUE(RunUntil([&] { return player.lastUpdate.IsInGame(); }));
  // Ann stops moving, so once her timer appears the turn stays hers.
  player.isPlaying = false;
  ASSERT_TRUE(RunUntil([&] { return player.Self()->Timer.has_value(); }));
  TestSystem& system = TestSystem::Get();
  // Jumps ten minutes ahead at once, as if the machine had been asleep during the turn.
  system.AdvanceTo(system.Uptime() + std::chrono::minutes(10));
  // EndTime counts seconds, hence the division. An end that was not moved along with the clock
  // would lie in the past, so the service must send an update with a new one soon after the jump.
  EXPECT_TRUE(RunUntil([&] { return player.Self()->Timer->EndTime > system.UnixTime() / std::chrono::seconds(1); }, 2));
}

TEST_F(TablesTest, TwoPlayersPlayCardsTogether) {
  // Two seats are just enough for Ann and Bob, so no bot takes part and the sum of their chips can
  // be checked.
  PlayTogether<data::QuarnGame>(R"({"seats":2,"deckSize":36,"mode":"ThrowIn","throwInMode":"Neighbours"})");
}

TEST_F(TablesTest, TwoPlayersPlayDominoTogether) {
  PlayTogether<data::DominoGame>(R"({"seats":2,"mode":"AllFives","targetScore":100,"teamSize":"Solo"})");
}

}  // namespace

}  // namespace service
