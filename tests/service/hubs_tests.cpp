/*
 * Runs hub clients against the service and checks what they receive. A test typically signs in,
 * which gives the fixture the token that new connections copy, then opens a hub, registers
 * handlers and sends a subscription. RunUntil then waits until the received events add up to the
 * expected state. Lobby events are folded into LobbyClient, whose table map and counters the tests
 * wait on and compare. Other tests change balances or settings through control requests and watch
 * the social hub react, and the last one hands the service to a separate Node client.
 */
#include "data/games.h"
#include "data/lobby_rooms.h"
#include "data/resources.h"
#include "data/technical_works.h"
#include "engine/core/file.h"
#include "service_test.h"

namespace service {

namespace {

class HubsTest : public ServiceTest {
 protected:
  // Creates the connection without starting it, so that a caller can register handlers first or
  // expect Start to fail. The token is copied here: a later SignIn affects new connections, while
  // this one keeps the old token even when it is started again.
  net::HubConnection& MakeConnection(const std::string& path) {
    return scope->Make<net::HubConnection>(
        net::HubSettings{.url = address + path, .getToken = [token = token] { return ReturnToken(token); }});
  }

  // Start yields an error text, and an empty one means success. A failure is recorded, but the hub
  // is still returned, so the test goes on.
  net::HubConnection& Connect(const std::string& path) {
    net::HubConnection& hub = MakeConnection(path);
    EXPECT_EQ(Await(hub.Start()), "");
    return hub;
  }

  // The token is a parameter by value, so the coroutine frame holds its own copy. If the lambda
  // above were itself the coroutine, it would read its capture from the closure object, which may
  // be gone when the task resumes.
  static core::Task<std::string> ReturnToken(std::string token) { co_return token; }
};

/// Tracks the tables of a lobby from the events that a client receives.
template <class Game>
struct LobbyClient {
  using Table = data::LobbyRoomPreview<Game>;

  // The handlers capture this, so the client must stay at the same address for as long as the hub
  // can deliver events to it.
  explicit LobbyClient(net::HubConnection& hub) {
    hub.On("Lobby_RoomsFullState", &hub, [this](const data::LobbyRoomsPreview<Game>& all) {
      // A full list replaces what was known, so a table that is absent from it disappears here
      // without counting as removed.
      tables.clear();
      for (const Table& table : all.Rooms) {
        Add(table);
      }
      // Raised after the tables are stored, so a test that waits for a certain count sees the
      // complete list.
      ++listCount;
    });
    hub.On("Lobby_RoomUpdate", &hub, [this](const Table& table) { Add(table); });
    hub.On("Lobby_RoomRemoved", &hub, [this](const data::LobbyRoomRemovedPayload& table) { Remove(table); });
    hub.On("Lobby_RoomUpdates", &hub, [this](const data::LobbyRoomUpdatesData<Game>& changes) {
      // Additions go before removals: a table that is in both parts of one message ends up
      // removed.
      std::ranges::for_each(changes.AddedOrUpdatedRooms, [this](const Table& table) { Add(table); });
      std::ranges::for_each(changes.RemovedRooms, [this](const auto& table) { Remove(table); });
    });
  }

  // Serves full lists and single updates alike, so changeCount grows with both. The whole table is
  // kept as JSON text, which lets two maps be compared field by field with one ==. The checks
  // assume a subscription to public tables with a bet of 500.
  void Add(const Table& table) {
    tables[table.Id] = json::ToText(table, json::Plain);
    const data::RoomSettingsOf<Game>& settings = table.RoomSettings;
    EXPECT_EQ(settings.Bet, 500);
    EXPECT_FALSE(settings.IsPrivate);
    EXPECT_GT(table.Players.size(), 0u);
    EXPECT_LE(static_cast<int>(table.Players.size()), settings.SpecificGameSettings.Seats);
    ++changeCount;
  }

  void Remove(const data::LobbyRoomRemovedPayload& table) {
    // Erasing an unknown id does nothing, yet the removal is still counted.
    tables.erase(table.Id);
    ++removedCount;
  }

  std::map<std::string, std::string> tables;
  int listCount = 0;
  int changeCount = 0;
  int removedCount = 0;
};

// Lets tables change quickly while both clients follow the events, then stops the changes and asks
// for a fresh list. The state built from single events must equal that list, or an event was lost
// or misapplied.
TEST_F(HubsTest, AnnounceEveryTable) {
  SignIn();
  ConfigureService(R"({"tableChanges": 500})");
  net::HubConnection& quarnHub = Connect("/quarn/lobbySocket");
  LobbyClient<data::QuarnGame> quarn(quarnHub);
  quarnHub.Send("SubscribeOnBet", 500);
  net::HubConnection& dominoHub = Connect("/domino/lobbySocket");
  LobbyClient<data::DominoGame> domino(dominoHub);
  dominoHub.Send("SubscribeOnBetAndMode", 500, "Goat");
  ASSERT_TRUE(RunUntil([&] { return quarn.removedCount > 50 && domino.removedCount > 50; }, 60));
  ASSERT_TRUE(RunUntil([&] { return quarn.tables.size() > 9; }, 60));  // each table that fills up is replaced

  ConfigureService(R"({"tableChanges": 0})");
  // Changes that are still on their way must arrive before the tables are copied. The captured
  // counters live on between calls: each new change sets quietFrames back to 0, and the wait ends
  // after 301 checks in a row without one.
  ASSERT_TRUE(RunUntil([&, lastCount = 0, quietFrames = 0]() mutable {
    int count = quarn.changeCount + domino.changeCount;
    quietFrames = count == lastCount ? quietFrames + 1 : 0;
    lastCount = count;
    return quietFrames > 300;
  }));
  // This must be a copy, because the lists requested next clear and refill both maps.
  auto expectedTables = std::pair(quarn.tables, domino.tables);
  quarnHub.Send("SubscribeOnBet", 500);
  dominoHub.Send("SubscribeOnBetAndMode", 500, "Goat");
  ASSERT_TRUE(RunUntil([&] { return quarn.listCount == 2 && domino.listCount == 2; }));
  EXPECT_EQ(std::pair(quarn.tables, domino.tables), expectedTables);
  // The list for a bet without tables must still arrive, as the third one, and its empty content
  // clears the 500-chip tables.
  quarnHub.Send("SubscribeOnBet", 501);
  ASSERT_TRUE(RunUntil([&] { return quarn.listCount == 3; }));
  EXPECT_TRUE(quarn.tables.empty());
}

/// There are 300 bots, and about 40 of them in each list.
TEST_F(HubsTest, ListNobodyAtTwoTables) {
  SignIn();
  net::HubConnection& hub = Connect("/quarn/lobbySocket");
  data::LobbyRoomsPreview<data::QuarnGame> list;
  hub.On("Lobby_RoomsFullState", &hub, [&](const data::LobbyRoomsPreview<data::QuarnGame>& all) { list = all; });
  for (int bet : {100, 250, 500, 1000, 2500, 5000, 10000}) {
    // Emptied before the request, so that the wait below cannot end on the list of the previous
    // bet.
    list.Rooms.clear();
    hub.Send("SubscribeOnBet", bet);
    ASSERT_TRUE(RunUntil([&] { return !list.Rooms.empty(); }));
    // A new set for each bet: a player may not appear twice within one list, while different lists
    // are not compared.
    std::set<std::int64_t> players;
    for (const data::LobbyRoomPreview<data::QuarnGame>& table : list.Rooms) {
      for (const auto& player : table.Players) {
        EXPECT_TRUE(players.insert(player.Id).second) << "in the list for " << bet << " chips";
      }
    }
    network.Advance(1);
  }
}

// A private table for a bet of 500 is made public through the game hub. Whether it then reaches
// the lobby client in the full list or in a later update does not matter, as both end in Add,
// which also checks that it is no longer private.
TEST_F(HubsTest, AnnounceATableThatBecomesPublic) {
  SignIn();
  auto room = Get<data::RoomConnectionData>("POST /api/v1/quarn/lobby/play",
                                            R"({"bet":500,"isPrivate":true,"gameSetting":{"seats":6,"deckSize":52}})");
  Connect("/quarn/gameSocket").Send("SetRoomPrivacy", room.RoomId, false);
  net::HubConnection& lobby = Connect("/quarn/lobbySocket");
  LobbyClient<data::QuarnGame> lobbyClient(lobby);
  lobby.Send("SubscribeOnBet", 500);
  EXPECT_TRUE(RunUntil([&] { return lobbyClient.tables.contains(room.RoomId); }));
}

TEST_F(HubsTest, NotifyTheOlderClientOfTheNewer) {
  token = "nonsense";
  EXPECT_NE(Await(MakeConnection("/quarn/lobbySocket").Start()), "");

  SignIn();
  net::HubConnection& firstConnection = Connect("/quarn/lobbySocket");
  int notificationCount = 0;
  firstConnection.On("AnotherClientConnected", &firstConnection, [&](const json::Raw&) { ++notificationCount; });
  net::HubConnection& secondConnection = Connect("/quarn/lobbySocket");  // the same client after a lost connection
  ASSERT_TRUE(RunUntil([&] { return firstConnection.State() == net::HubState::Disconnected; }));
  // The same client connecting again closes its old connection silently; the notification is for a
  // different sign-in.
  EXPECT_EQ(notificationCount, 0);
  secondConnection.On("AnotherClientConnected", &secondConnection, [&](const json::Raw&) { ++notificationCount; });
  // Each SignIn changes the token for the connections made after it, while secondConnection stays
  // open with its earlier one.
  SignIn("Bob's phone");
  Connect("/quarn/lobbySocket");
  SignIn();
  Connect("/quarn/lobbySocket");
  ASSERT_TRUE(RunUntil([&] { return notificationCount == 1; }));
}

TEST_F(HubsTest, AnnounceBalancesAndMaintenance) {
  std::int64_t id = SignIn().PlayerId;
  const std::string pay = "POST /control/pay";
  // The JSON object is left open here; each request appends its remaining fields and the closing
  // brace.
  const std::string playerPrefix = R"({"playerId":)" + std::to_string(id);
  EXPECT_EQ(FetchText(pay, playerPrefix + R"(,"amount":500,"reason":"tutorial"})"), "200 ");
  // The balance is 5500 after the first payment, so taking 6000 must be refused and must not cause
  // an event.
  EXPECT_EQ(Fetch(pay, playerPrefix + R"(,"amount":-6000})").status, 400);

  // The handlers are registered before Start because the payment above was made while nobody was
  // connected, and its update arrives upon connecting.
  net::HubConnection& hub = MakeConnection("/socialSocket");
  std::vector<std::string> events;
  hub.On("Player_Wallet_Update", &hub, [&](const data::ResourceUpdateMessage& message) {
    const data::ResourceUpdateItem& item = message.UpdatedResources.front();
    events.push_back(message.Reason + ' ' + std::to_string(item.ChangeValue) + ' ' + std::to_string(item.NewValue));
  });
  hub.On("TechnicalWorksUpdated", &hub, [&](const data::TechnicalWorksStatusData& status) {
    // The works data is read only while the works are enabled; their end is recorded as "done".
    events.push_back(status.IsEnabled ? status.TechnicalWorksData->Message : "done");
  });
  EXPECT_EQ(Await(hub.Start()), "");
  ASSERT_TRUE(RunUntil([&] { return events.size() == 1; }));
  EXPECT_EQ(FetchText(pay, playerPrefix + R"(,"amount":-1,"currency":"Tickets","reason":"game_bet"})"), "200 ");
  ConfigureService(R"({"works": {"message": "soon"}})");
  ConfigureService(R"({"works": null})");
  ASSERT_TRUE(RunUntil([&] { return events.size() == 4; }));
  // One text per event checks order and values together: 5000 + 500 chips give 5500, and one
  // ticket less leaves 9.
  EXPECT_EQ(events, (std::vector<std::string>{"tutorial 500 5500", "game_bet -1 9", "soon", "done"}));

  EXPECT_EQ(FetchText("POST /control/hub", R"({"hub":"/social","method":"drop"})"), "200 ");
  EXPECT_TRUE(RunUntil([&] { return hub.State() == net::HubState::Disconnected; }));
  // The fault applies once, so the first Start uses it up and fails, and the second one succeeds
  // on the same connection object.
  ConfigureService(R"({"faults": [{"path": "/social", "status": 503, "times": 1}]})");
  EXPECT_NE(Await(hub.Start()), "");
  EXPECT_EQ(Await(hub.Start()), "");
  EXPECT_EQ(FetchText("POST /api/v1/auth/deleteAccount"), "200 ");
  EXPECT_TRUE(RunUntil([&] { return hub.State() == net::HubState::Disconnected; }));
}

// Both the package and the script are looked up relative to the working directory. The generated
// certificate is written to a file because Node has to be told to accept it, and the script
// reports success with exit code 0.
TEST_F(HubsTest, ServeAnIndependentClientWhateverOthersSend) {
  if (!std::filesystem::exists("node_modules/@microsoft/signalr")) {
    GTEST_SKIP() << "@microsoft/signalr is not installed";
  }
  net::Identity identity = net::MakeIdentity();
  net::Server realServer(MakeRoutes(folder / "real", true), identity);
  core::WriteFile(folder / "certificate.pem", identity.certificate);
  std::string command = "NODE_EXTRA_CA_CERTS=" + (folder / "certificate.pem").string() +
                        " node source/tests/service/hub_client.mjs " + realServer.Url("");
  EXPECT_EQ(std::system(command.c_str()), 0);
}

}  // namespace

}  // namespace service
