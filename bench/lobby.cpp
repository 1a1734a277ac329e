// What a frame costs while the live tables of the lobby scroll, with the faces of their players.

#include <unistd.h>

#include <thread>

#include "app/application.h"
#include "common/figure.h"
#include "engine/core/file.h"
#include "engine/ui/ui.h"
#include "lobby/lobby_screen.h"
#include "lobby/table/table_widget.h"
#include "lobby/table/tables_pool.h"
#include "runtime/iui_controller.h"
#include "service/service.h"

namespace client {

namespace {

// The time each step claims to take, whatever the clock says. While the app starts, the loop below
// sleeps only 1 ms between such steps, so the app's time can run ahead of real time.
constexpr double Frame = 1 / 60.0;
constexpr int Tables = 200;
constexpr int Players = 300;  // whom the service has made up

class ManyTables : public TablesPool {
 public:
  explicit ManyTables(const std::string& pictures) {
    std::vector<LobbyTable> tables;
    for (int i = 0, player = 0; i < Tables; ++i) {
      LobbyTable& table =
          tables.emplace_back(LobbyTable{.Id = std::to_string(i), .Bet = 500, .Seats = 2 + i % 3, .Rules = "36 · 52"});
      for (int seat = 0; seat < table.Seats - i % 2; ++seat) {
        // The ids start at 2, reach 300 and go on with 1, so they stay within 1 to 300. The 200
        // tables seat 499 players, so 199 of the ids appear twice.
        std::int64_t id = ++player % Players + 1;
        table.Players.push_back(
            {.Id = id, .Name = "Player", .Avatar = pictures + std::to_string(id), .HatId = "", .Seat = seat});
      }
    }
    Replace(std::move(tables));
  }
};

/// How long each frame takes, up to the swap.
std::vector<double> ScrollLobby() {
  std::filesystem::path folder = std::filesystem::temp_directory_path() / ("quarn-measure-" + std::to_string(getpid()));
  net::Identity identity = net::MakeIdentity();
  // The application takes the certificate as a path, so the file has to be there before `app` is
  // made.
  WriteFile(folder / "certificate.pem", identity.certificate);
  net::Server server(service::MakeRoutes(folder / "service", false), identity);
  Application app(device::Screen::Offscreen(1080, 1920),
                  {.service = server.Url(""), .certificate = folder / "certificate.pem", .data = folder / "client"});
  LogListener log([](LogLevel, std::string_view) {});
  Stage& stage = app.GetStage();
  // The lobby only appears after the app has run for a while, so it is stepped here until the
  // screen can be found.
  while (!stage.Find<LobbyScreen>()) {
    app.Step(Frame);
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
  }
  LobbyScreen& first = *stage.Find<LobbyScreen>();
  // The first lobby is switched off, and a second one is opened from a child scope in which
  // TablesPool is the made-up pool. That way the list has its 200 tables however many the service
  // offers.
  first.SetActive(false);
  Scope& scope = first.Home()->Child(
      "many tables", [&](Scope& inner) { inner.Singleton<ManyTables>(server.Url("/pictures/a")).As<TablesPool>(); });
  List& list = *scope.Get<IUIController>().PushScreen<LobbyScreen>({.once = false})->GetNode().FindBelow<List>();
  draw::Renderer renderer(scope.Get<draw::Fonts>());
  auto scroll = [&](float distance) {
    return bench::TimesOf(
        [&] {
          // Scrolling comes before the step and the drawing, so each timed frame includes the work
          // that the movement causes.
          list.ScrollBy(distance);
          Loop::Current().Step(Frame);
          renderer.Begin(1080, 1920, 1, {});
          stage.Draw(renderer);
          renderer.End();
        },
        [&] { app.GetScreen().Show(); });
  };
  // This run goes one way and the measured one goes back, over tables that have already been
  // drawn.
  scroll(40);  // so that all glyphs are known and all texts have their memory
  std::vector<double> times = scroll(-24);
  std::filesystem::remove_all(folder);
  return times;
}

// Each figure starts its own service and app and scrolls anew, so the two values come from
// different runs.
const bench::Figure frame("lobby-frame", "ms", [] { return bench::Part(ScrollLobby()); });

const bench::Figure slowFrame("lobby-frame-99", "ms", [] { return bench::Part(ScrollLobby(), 0.99); });

}  // namespace

}  // namespace client
