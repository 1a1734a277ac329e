// Lets a player go to tables, play, and be hit by whatever can happen there, at any moment: room_days [SECONDS]

#include <fmt/format.h>

#include "app/any_move.h"
#include "days.h"
#include "lobby/lobby_tabs_panel.h"
#include "matchmaking/table_widget.h"
#include "matchmaking/tables_pool.h"
#include "room/game_room_actions.h"
#include "ui/framework/screens_controller.h"

namespace client {

namespace {

// Alternates random play with random mishaps and checks at the end of each day that scopes and
// coroutines don't pile up. GoOn looks at the screen and taps or plays accordingly, while the
// lambdas from MakeEvents disturb the table, the connections, the service or the client itself.
// After eight events the faults are cleared, the client goes home, and what is still alive is
// compared with the highest counts of the first three days. A day that has begun is finished,
// since the time left is checked only between days.
class RoomDays : public Days {
 protected:
  /// Does what a player would who wants to play, whatever he sees.
  void GoOn() {
    TapIfSeen("OK");
    TapIfSeen("Play here");
    TapIfSeen("No");
    TapIfSeen("Ready!");
    TapIfSeen("Play as a guest");
    if (auto* screen = Screen<BaseGameScreen>()) {
      MakeAnyMove(*screen->Home(), _random);
    } else if (Screen<LobbyScreen>() && !Screen<WaitingScreen>()) {
      // A draw of 0 goes for one of the tables shown, another draw for the Play button, so both
      // ways into a game are used.
      _random.Integer(0, 2) ? TapIfSeen("Play") : TapAny<TableWidget>();
    }
  }

  template <class T>
  void TapAny() {
    // The pointers are collected during the walk and used right after it, before time passes and
    // buttons can go away. The check for an empty list matters, as there is no index to draw from
    // zero buttons.
    std::vector<T*> buttons;
    app->GetStage().Root().ForEachBelow<T>([&](T& button) {
      if (button.GetNode().IsShown() && button.IsInteractable()) {
        buttons.push_back(&button);
      }
    });
    if (!buttons.empty()) {
      visitor->Tap(buttons[Any(buttons.size())]->GetNode());
    }
  }

  // Takes the inside of a JSON object, such as `"opponent":"exit"`, and adds the player and the
  // game. The name is capitalized here, while the socket paths use `game` in lower case.
  void Table(const std::string& action) {
    if (Screen<BaseGameScreen>()) {
      std::string name = game == "quarn" ? "Quarn" : "Domino";
      TryControl("table", R"({"playerId":100001,"game":")" + name + "\"," + action + "}");
    }
  }

  void LookAway() {
    app->OnFocus(false);
    app->OnPause(true);
    Hub("/", "drop");
    Pass(_random.Number(0, 5));
    app->OnPause(false);
    app->OnFocus(true);
  }

  // Sends the ban, lets a random time pass in which the client can run into it, then sends it
  // again with `until` 1. The new start comes last, so the next steps don't depend on what the ban
  // left on the screen.
  void Ban() {
    Control("ban", R"({"playerId":100001,"until":4000000000,"reasonKey":"rudeness"})");
    Pass(_random.Number(0, 2));
    Control("ban", R"({"playerId":100001,"until":1})");
    Start();
  }

  /// Changes tables as one who is invited, without a word of what is played there. That table may be full or gone by
  /// now.
  template <class Game>
  void AcceptInvitation() {
    if (auto* screen = Screen<BaseGameScreen>()) {
      data::RoomSettingsOf<Game> settings;
      settings.Bet = 500;
      // Not awaited: the change of tables runs on while GoOn and Pass continue, and its outcome
      // isn't checked here.
      core::Start(screen->Home()->Get<GameRoomActionsOf<Game>>().ExitFromCurrentAndEnterRoom(_tableId, settings));
    }
  }

  void RememberTable() {
    if (auto* lobby = Screen<LobbyScreen>()) {
      auto& tables = lobby->Home()->Get<TablesPool>();
      const LobbyTable* table = tables.Size() ? tables.At(Any(tables.Size())) : nullptr;
      // Keeps the earlier id if the pool is empty or gives no table. Until a first table has been
      // seen, the id is empty.
      _tableId = table ? table->Id : _tableId;
    }
  }

  std::vector<Event> MakeEvents() {
    return {
        {"nothing", [] {}},
        {"the way out", [this] { TapIfSeen("🚪"); }},
        {"an invitation",
         [this] { game == "quarn" ? AcceptInvitation<data::QuarnGame>() : AcceptInvitation<data::DominoGame>(); }},
        {"a player who does nothing", [this] { Table(R"("seconds":40)"); }},
        {"an opponent who goes", [this] { Table(R"("opponent":"exit")"); }},
        {"an opponent who gives up", [this] { Table(R"("opponent":"surrender")"); }},
        {"too few chips", [this] { Table(R"("kick":"PlayerIsBankrupt")"); }},
        {"technical works", [this] { Table(R"("kick":"TechnicalWorksStarted")"); }},
        {"a table that has gone", [this] { Table(R"("kick":"PlayerExitRoom")"); }},
        {"a lost line", [this] { Hub("/" + game + "/gameSocket", "drop"); }},
        {"a line that is closed", [this] { Hub("/" + game + "/gameSocket", "close"); }},
        {"silence", [this] { Hub("/" + game + "/gameSocket", "hush"); }},
        {"a lost net", [this] { Hub("/", "drop"); }},
        {"no focus", [this] { LookAway(); }},
        {"another client", [this] { Hub("/" + game + "/gameSocket", "AnotherClientConnected"); }},
        {"a ban", [this] { Ban(); }},
        {"a farewell", [this] { app->GetScope().Get<IApplicationServices>().Logout(); }},
        {"a new start", [this] { Start(); }},
        {"the other game",
         [this] {
           // Events that fire later follow the new value: after a change from quarn, "a lost line"
           // drops `/domino/gameSocket`.
           game = game == "quarn" ? "domino" : "quarn";
           Start();
         }},
        {"a slow table", [this] { Fail("/" + game + "/gameSocket", R"("delay":2)"); }},
        {"a table that refuses", [this] { Fail("/" + game + "/gameSocket", R"("status":503)"); }},
        {"a slow service", [this] { Fail("/", R"("delay":1)"); }},
        {"a broken service", [this] { Fail("/", R"("status":502)"); }},
    };
  }

  /// What is open in the lobby would count as well.
  void CloseAll() {
    app->GetScope().Get<ScreensController>().CloseDialogs();
    for (LobbyTabsPanel* tabs; (tabs = Screen<LobbyTabsPanel>()) && tabs->IsAnyTabOpen();) {
      tabs->HandleBackButton();
      Pass(0.5);
    }
  }

  // Gives one line for each unfinished coroutine, as file, line and function. As the message of an
  // EXPECT, it is built only when the check fails.
  static std::string Waits() {
    std::string waits;
    for (const std::source_location& place : Loop::Current().Unfinished()) {
      waits += fmt::format("{}:{} {}\n", place.file_name(), place.line(), place.function_name());
    }
    return waits;
  }

  std::string _tableId;
};

TEST_F(RoomDays, EndInTheLobbyWithNothingLeft) {
  constexpr int EventsADay = 8;
  constexpr int WarmUp = 2;  // days, until all that is kept is there
  Change(R"({"opponentDelay":0.1,"roomPause":0.1,"tokenLifetime":20})");
  game = _random.Integer(0, 2) ? "quarn" : "domino";
  Start().WaitFor("·");
  const std::vector<Event> events = MakeEvents();
  int living = 0;
  std::size_t unfinished = 0;
  for (int day = 0; IsTimeLeft(); ++day) {
    SCOPED_TRACE("day " + std::to_string(day));
    Control("pay", R"({"playerId":100001,"amount":5000})");
    for (int i = 0; i < EventsADay; ++i) {
      // The pool of tables is reached through the lobby screen, so the id must be noted before
      // GoOn leads into a game.
      RememberTable();
      for (int step = _random.Integer(0, 12); step > 0; --step) {
        GoOn();
        Pass(_random.Number(0, 0.3));
      }
      const Event& event = events[Any(events.size())];
      std::cout << event.name << std::endl;
      event.happen();
    }
    Change(R"({"faults":[]})");
    GoHome();
    // Doesn't end the test, so the scopes and coroutines of this day are still counted, and
    // SCOPED_TRACE adds the day to the message.
    EXPECT_EQ(_failures, "");
    CloseAll();
    Pass(5);  // in which popups and timers go
    std::cout << "day " << day << ": " << Scope::Living() << " scopes, " << Loop::Current().Unfinished().size()
              << " waits" << std::endl;
    // The maximum of three days is taken rather than the last count, as the number varies from day
    // to day.
    if (day <= WarmUp) {
      living = std::max(living, Scope::Living());
      unfinished = std::max(unfinished, Loop::Current().Unfinished().size());
    }
    constexpr int MoreInLobby = 100;  // on some days than on others: more tables with more players
    constexpr std::size_t Passing = 5;
    // Gives slow requests up to 60 more rounds before they count as left over. With a highest
    // count of 10, it stops as soon as 15 or fewer remain.
    for (int i = 0; i < 60 && Loop::Current().Unfinished().size() > unfinished + Passing; ++i) {
      Pass(1);  // what still loads comes to an end
    }
    EXPECT_LE(Scope::Living(), living + MoreInLobby);
    EXPECT_LE(Loop::Current().Unfinished().size(), unfinished + Passing) << Waits();
  }
}

}  // namespace

}  // namespace client

int main(int count, char** arguments) { return client::Days::Run(count, arguments); }
