#include "app_test.h"
#include "lobby/table/table_widget.h"

namespace client {

namespace {

class LobbyTest : public AppTest {
 protected:
  int CountTables() {
    int count = 0;
    app->GetStage().Root().ForEachBelow<TableWidget>([&](TableWidget& table) { count += table.IsInteractable(); });
    return count;
  }
};

TEST_F(LobbyTest, LivesWhateverBecomesOfTheHub) {
  Start().WaitFor("·");
  Control("hub", R"({"hub":"/quarn","text":"{\"type\":"})");
  Control("hub", R"({"hub":"/quarn","method":"Lobby_RoomUpdate","arguments":[7]})");
  for (const char* how : {"drop", "close"}) {
    Control("hub", std::string(R"({"hub":"/quarn","method":")") + how + "\"}");
    visitor->Wait(1.5);
  }
  Change(R"({"tableChanges":0})");
  visitor->Wait(2);
  EXPECT_GT(CountTables(), 3);
  Control("hub", R"({"hub":"/quarn","method":"NewBetAvailable","arguments":[{"availableBet":1000,"leagueScore":5}]})");
  visitor->WaitFor("You may play for more");
  visitor->SavePicture("pictures/new-bet.png");
  visitor->Tap(visitor->Find("Collect"));
  Control("hub", R"({"hub":"/quarn","method":"AnotherClientConnected","arguments":[0]})");
  visitor->WaitFor("You play elsewhere");
  visitor->Tap(visitor->Find("Play here"));
  visitor->WaitFor("·");
}

TEST_F(LobbyTest, EveryDesignLetsThePlayerChooseATable) {
  struct Case {
    const char* variant;
    const char* game;
    std::vector<std::string> taps;  // words that are there, one after the other
    std::string then;
  };
  const Case cases[] = {
      {"Default", "quarn", {"throw-in", "neighbours"}, "everybody"},
      {"WithDropdown", "quarn", {"How to play", "×", "2 players", "6 players"}, "6 players"},
      {"WithModal", "quarn", {"throw-in", "transferring", "×"}, "transferring"},
      {"Default", "domino", {"classic"}, "all fives"},
      {"WithDropdown", "domino", {"goat", "51 points", "101 points"}, "101 points"},
      {"WithModal", "domino", {"classic", "goat", "×"}, "goat"},
  };
  for (const Case& each : cases) {
    std::string name = std::string(each.game) + "-" + each.variant;
    SCOPED_TRACE(name);
    std::filesystem::remove_all(folder / "client");
    Change(std::string(R"({"features":{"tableSettingsVariant":")") + each.variant + "\"}}");
    game = each.game;
    Start().WaitFor(each.taps.front());
    for (const std::string& words : each.taps) {
      visitor->SavePicture("pictures/lobby-" + name + ".png");
      if (words == "×") {
        app->OnKey(device::Key::Back, false, false);
        visitor->Wait(0.5);
      } else {
        visitor->Tap(visitor->Find(words));
      }
    }
    visitor->Find(each.then);
  }
}

TEST_F(LobbyTest, AMissingHubIsSaidAndComesBack) {
  Change(R"({"faults":[{"path":"/quarn/lobbySocket","status":503}]})");
  Start().WaitFor("No connection");
  Change(R"({"faults":[]})");
  visitor->WaitFor("·");
  visitor->Wait(1.5);
  EXPECT_THROW(visitor->Find("No connection"), std::runtime_error);
}

}  // namespace

}  // namespace client
