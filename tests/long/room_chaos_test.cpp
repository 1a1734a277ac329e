// Plays at tables while everything that can happen there happens at random moments. Usage: room_chaos_test [SECONDS]

#include <fmt/format.h>

#include "app/random_move.h"
#include "chaos_test.h"
#include "lobby/lobby_tabs_panel.h"
#include "matchmaking/table_widget.h"
#include "matchmaking/tables_pool.h"
#include "room/game_room_actions.h"
#include "ui/framework/screens_controller.h"

namespace client {

namespace {

// Runs a client for as many "days" as time allows, each made of eight rounds of random play steps
// followed by one event from a list of named lambdas. ContinuePlaying decides from the current
// screen what to do, so the run finds its way back into a game after an event has thrown it out.
// Days 0 to 2 set the highest counts of live scopes and unfinished coroutines; later days, counted
// after the return to the lobby, must stay within a tolerance of them. `game` and `_tableId` carry
// over from one event to the next.
class RoomChaosTest : public ChaosTest {
 protected:
  /// Takes the next step towards a game, or plays, depending on the current screen.
  void ContinuePlaying() {
    // A text that isn't on the screen is passed over, so the whole list can be tried at every step
    // without knowing which dialog is open.
    TapIfVisible("OK");
    TapIfVisible("Play here");
    TapIfVisible("No");
    TapIfVisible("Ready!");
    TapIfVisible("Play as a guest");
    if (auto* screen = Screen<BaseGameScreen>()) {
      MakeRandomMove(*screen->GetScope(), _random);
    } else if (Screen<LobbyScreen>() && !Screen<WaitingScreen>()) {
      _random.Integer(0, 2) ? TapIfVisible("Play") : TapRandom<TableWidget>();
    }
  }

  template <class T>
  void TapRandom() {
    // Buttons are gathered first and tapped after the walk, since a tap can change the tree being
    // walked. Hidden or disabled ones are left out, and if none remain, nothing is tapped.
    std::vector<T*> buttons;
    app->GetStage().Root().ForEachInTree<T>([&](T& button) {
      if (button.GetNode().IsShown() && button.IsInteractable()) {
        buttons.push_back(&button);
      }
    });
    if (!buttons.empty()) {
      driver->Tap(buttons[RandomIndex(buttons.size())]->GetNode());
    }
  }

  // `action` is a JSON member without braces: `"seconds":40` in a Quarn game is sent as
  // `{"playerId":100001,"game":"Quarn","seconds":40}`. Away from a table nothing is sent.
  void ControlTable(const std::string& action) {
    if (Screen<BaseGameScreen>()) {
      std::string name = game == "quarn" ? "Quarn" : "Domino";
      TryControl("table", R"({"playerId":100001,"game":")" + name + "\"," + action + "}");
    }
  }

  // The hubs are dropped between pause and resume, so the client finds its connections gone when
  // it comes back. Resuming undoes the first two calls in reverse order.
  void LoseFocus() {
    app->OnFocus(false);
    app->OnPause(true);
    SendHubCommand("/", "drop");
    AdvanceTime(_random.Number(0, 5));
    app->OnPause(false);
    app->OnFocus(true);
  }

  void Ban() {
    Control("ban", R"({"playerId":100001,"until":4000000000,"reasonKey":"rudeness"})");
    AdvanceTime(_random.Number(0, 2));
    Control("ban", R"({"playerId":100001,"until":1})");
    Start();
  }

  /// Moves to another table as an invited player would, without knowing its rules. The table may be full or closed by
  /// now.
  template <class Game>
  void AcceptInvitation() {
    if (auto* screen = Screen<BaseGameScreen>()) {
      data::RoomSettingsOf<Game> settings;
      settings.Bet = 500;
      // The coroutine is started but not awaited, so the move goes on during the following steps,
      // and later events can cut into it.
      core::Start(screen->GetScope()->Get<GameRoomActionsOf<Game>>().ExitFromCurrentAndEnterRoom(_tableId, settings));
    }
  }

  void RememberTable() {
    if (auto* lobby = Screen<LobbyScreen>()) {
      auto& tables = lobby->GetScope()->Get<TablesPool>();
      const LobbyTable* table = tables.Size() ? tables.At(RandomIndex(tables.Size())) : nullptr;
      // With no table to choose from, the last id stays, so an invitation during a game can still
      // name one.
      _tableId = table ? table->Id : _tableId;
    }
  }

  // The lambdas read `game` when they run, not when the list is built, so one list serves the
  // whole test even after a switch to the other game.
  std::vector<Event> MakeEvents() {
    return {
        {"nothing", [] {}},
        {"leaving the table", [this] { TapIfVisible("🚪"); }},
        {"an invitation",
         [this] { game == "quarn" ? AcceptInvitation<data::QuarnGame>() : AcceptInvitation<data::DominoGame>(); }},
        {"an inactive player", [this] { ControlTable(R"("seconds":40)"); }},
        {"an opponent who leaves", [this] { ControlTable(R"("opponent":"exit")"); }},
        {"an opponent who gives up", [this] { ControlTable(R"("opponent":"surrender")"); }},
        {"too few chips", [this] { ControlTable(R"("kick":"PlayerIsBankrupt")"); }},
        {"technical works at the table", [this] { ControlTable(R"("kick":"TechnicalWorksStarted")"); }},
        {"a removal from the table", [this] { ControlTable(R"("kick":"PlayerExitRoom")"); }},
        {"a dropped game connection", [this] { SendHubCommand("/" + game + "/gameSocket", "drop"); }},
        {"a closed game connection", [this] { SendHubCommand("/" + game + "/gameSocket", "close"); }},
        {"a silent game connection", [this] { SendHubCommand("/" + game + "/gameSocket", "hush"); }},
        {"all hub connections dropped", [this] { SendHubCommand("/", "drop"); }},
        {"lost focus", [this] { LoseFocus(); }},
        {"another client", [this] { SendHubCommand("/" + game + "/gameSocket", "AnotherClientConnected"); }},
        {"a ban", [this] { Ban(); }},
        {"a sign-out", [this] { app->GetScope().Get<IApplicationServices>().Logout(); }},
        {"a restart", [this] { Start(); }},
        {"the other game",
         [this] {
           game = game == "quarn" ? "domino" : "quarn";
           Start();
         }},
        {"a slow game server", [this] { InjectFault("/" + game + "/gameSocket", R"("delay":2)"); }},
        {"a game server that rejects connections",
         [this] { InjectFault("/" + game + "/gameSocket", R"("status":503)"); }},
        {"a slow service", [this] { InjectFault("/", R"("delay":1)"); }},
        {"a broken service", [this] { InjectFault("/", R"("status":502)"); }},
    };
  }

  /// Closes dialogs and tabs, which would otherwise count as leaks.
  void CloseAll() {
    app->GetScope().Get<ScreensController>().CloseDialogs();
    // The panel is looked up again on each pass, because going back may have removed it.
    for (LobbyTabsPanel* tabs; (tabs = Screen<LobbyTabsPanel>()) && tabs->IsAnyTabOpen();) {
      tabs->HandleBackButton();
      AdvanceTime(0.5);
    }
  }

  static std::string ListUnfinishedCoroutines() {
    std::string lines;
    for (const std::source_location& location : Loop::Current().UnfinishedCoroutines()) {
      lines += fmt::format("{}:{} {}\n", location.file_name(), location.line(), location.function_name());
    }
    return lines;
  }

  std::string _tableId;
};

TEST_F(RoomChaosTest, EndsInTheLobbyWithoutLeaks) {
  constexpr int EventsPerDay = 8;
  constexpr int WarmUpDays = 2;  // until all caches are filled
  ConfigureService(R"({"opponentDelay":0.1,"roomPause":0.1,"tokenLifetime":20})");
  game = _random.Integer(0, 2) ? "quarn" : "domino";
  Start().WaitFor("·");
  const std::vector<Event> events = MakeEvents();
  int liveScopeCount = 0;
  std::size_t unfinishedCount = 0;
  for (int day = 0; IsTimeLeft(); ++day) {
    SCOPED_TRACE("day " + std::to_string(day));
    Control("pay", R"({"playerId":100001,"amount":5000})");
    for (int i = 0; i < EventsPerDay; ++i) {
      // Comes before the steps, which may leave the lobby and its pool of tables behind.
      RememberTable();
      for (int step = _random.Integer(0, 12); step > 0; --step) {
        ContinuePlaying();
        AdvanceTime(_random.Number(0, 0.3));
      }
      const Event& event = events[RandomIndex(events.size())];
      std::cout << event.name << std::endl;
      event.trigger();
    }
    // Faults go first: a delay or an error status left over would hinder the return to the lobby
    // and prolong the requests counted below.
    ConfigureService(R"({"faults":[]})");
    ReturnToLobby();
    CloseAll();
    AdvanceTime(5);  // lets popups and timers end
    std::cout << "day " << day << ": " << Scope::LiveCount() << " scopes, "
              << Loop::Current().UnfinishedCoroutines().size() << " unfinished coroutines" << std::endl;
    // Days 0, 1 and 2 set the limits. If the highest count among them is 400 scopes, day 3 passes
    // with 500 and fails with 501.
    if (day <= WarmUpDays) {
      liveScopeCount = std::max(liveScopeCount, Scope::LiveCount());
      unfinishedCount = std::max(unfinishedCount, Loop::Current().UnfinishedCoroutines().size());
    }
    constexpr int ScopeTolerance = 100;  // the number of tables and players in the lobby varies
    constexpr std::size_t CoroutineTolerance = 5;
    // On warm-up days the count can't exceed its own maximum, so this loop runs only on later
    // days, for at most 60 rounds.
    for (int i = 0; i < 60 && Loop::Current().UnfinishedCoroutines().size() > unfinishedCount + CoroutineTolerance;
         ++i) {
      AdvanceTime(1);  // lets pending requests finish
    }
    EXPECT_LE(Scope::LiveCount(), liveScopeCount + ScopeTolerance);
    EXPECT_LE(Loop::Current().UnfinishedCoroutines().size(), unfinishedCount + CoroutineTolerance)
        << ListUnfinishedCoroutines();
  }
}

}  // namespace

}  // namespace client

int main(int count, char** arguments) { return client::ChaosTest::Run(count, arguments); }
