// What the whole client costs, with the local service beside it.

#include <GLES3/gl3.h>
#include <unistd.h>

#include <thread>

#include "app/application.h"
#include "common/figure.h"
#include "common/service_process.h"
#include "engine/core/file.h"
#include "engine/device/protected_store.h"
#include "lobby/lobby_screen.h"
#include "lobby/table/tables_pool.h"
#include "net/rest/methods/auth_server_methods.h"
#include "runtime/igame_room_actions.h"
#include "runtime/ishop_doors.h"
#include "runtime/iui_controller.h"
#include "runtime/time_service.h"
#include "services/configs/presets_service.h"
#include "services/register_services.h"
#include "services/saves/json_storages_manager.h"
#include "services/sounds/sounds_and_vibrations.h"
#include "services/texts/localization_service.h"
#include "ui/register_ui.h"

using namespace client;
using bench::Figure;

namespace {

constexpr double Frame = 1 / 60.0;
constexpr double ShortWait = 0.1;  // in which the client believes while it waits, so that its pauses do not count

/// Remembers when a frame is ready to be shown.
class MeasuredScreen : public device::Screen {
 public:
  explicit MeasuredScreen(double& ready) : _ready(ready) {}

  void Show() override {
    _ready = bench::Now();
    _screen->Show();
  }
  int Width() const override { return _screen->Width(); }
  int Height() const override { return _screen->Height(); }

 private:
  std::unique_ptr<device::Screen> _screen = device::Screen::Offscreen(1080, 1920);
  double& _ready;
};

/// Draws a point, so that the driver loads what it needs for any drawing.
void DrawSomething() {
  const std::pair<GLenum, const char*> parts[] = {
      {GL_VERTEX_SHADER, "#version 300 es\nvoid main() { gl_Position = vec4(0, 0, 0, 1); gl_PointSize = 1.0; }"},
      {GL_FRAGMENT_SHADER,
       "#version 300 es\nprecision highp float; out vec4 colour; void main() { colour = vec4(1); }"}};
  GLuint program = glCreateProgram();
  for (auto [type, text] : parts) {
    GLuint shader = glCreateShader(type);
    glShaderSource(shader, 1, &text, nullptr);
    glCompileShader(shader);
    glAttachShader(program, shader);
    glDeleteShader(shader);
  }
  glLinkProgram(program);
  glUseProgram(program);
  glDrawArrays(GL_POINTS, 0, 1);
  glDeleteProgram(program);
}

/// A player who has just come into the lobby.
class Player {
 public:
  Player() {
    WriteFile(_service.Folder() / "certificate.pem", _service.Certificate());
    auto screen = std::make_unique<MeasuredScreen>(_ready);
    DrawSomething();
    screen->Show();
    memoryBefore = bench::ResidentMegabytes();  // with an empty window
    double start = bench::Now(CLOCK_MONOTONIC);
    _app.emplace(std::move(screen), Options{.service = _service.Url(),
                                            .certificate = _service.Folder() / "certificate.pem",
                                            .data = _service.Folder() / "client"});
    WaitUntil([this] { return Lobby() && Get<LobbySocketService>().IsConnected(); });
    secondsToLobby = bench::Now(CLOCK_MONOTONIC) - start;
  }

  /// Gives how long it takes from the tap until the table can be seen.
  double GoToTable() {
    double start = bench::Now(CLOCK_MONOTONIC);
    Start(Get<IGameRoomActions>().Play());
    WaitUntil([this] { return !Lobby(); });
    Step();
    return bench::Now(CLOCK_MONOTONIC) - start;
  }

  LobbyScreen* Lobby() { return _app->GetStage().Root().FindBelow<LobbyScreen>(); }

  template <class T>
  T& Get() {
    return Lobby()->Home()->Get<T>();
  }

  void Step() {
    _app->Step(Frame);
    _app->Draw();
  }

  /// How long the main thread needs until the next frame can be shown.
  double TimeOfFrame() {
    double start = _ready = bench::Now();
    Step();
    return (_ready > start ? _ready : bench::Now()) - start;
  }

  /// From then on the lobby shows these tables and no others. Photos still come.
  void ShowRooms(const data::LobbyRoomsPreview<data::QuarnGame>& rooms) {
    Get<LobbySocketService>().Send("SubscribeOnBet", 0);
    for (int i = 0; i < 50; ++i) {
      Step();
      std::this_thread::sleep_for(std::chrono::milliseconds(10));
    }
    Get<TablesPoolOf<data::QuarnGame>>().OnLobbyRoomsFullState(rooms);
  }

  const std::string& Server() const { return _service.Url(); }

  /// Until all that has come with the lobby rests.
  void Rest() {
    for (int i = 0; i < 180; ++i) {
      Step();
    }
  }

  double secondsToLobby = 0;
  double memoryBefore = 0;

 private:
  void WaitUntil(const std::function<bool()>& isDone) {
    while (!isDone()) {
      _app->Step(ShortWait);
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
  }

  bench::ServiceProcess _service;
  double _ready = 0;
  std::optional<Application> _app;
};

/// With players whom the service has made up, and their photos.
data::LobbyRoomsPreview<data::QuarnGame> MakeRooms(int count, const std::string& server) {
  constexpr int Players = 300;
  data::LobbyRoomsPreview<data::QuarnGame> rooms;
  for (int i = 0; i < count; ++i) {
    auto& room = rooms.Rooms.emplace_back();
    room.Id = std::to_string(i);
    room.RoomSettings.Bet = 500;
    room.RoomSettings.SpecificGameSettings.Seats = 2 + i % 5;
    for (int seat = 0; seat <= i % 3; ++seat) {
      int id = (3 * i + seat) % Players + 1;
      std::string name = std::to_string(id);
      room.Players.push_back({.Id = id, .Name = name, .Avatar = server + "/pictures/a" + name, .Seat = seat});
    }
  }
  return rooms;
}

/// The times of the frames in which the lobby scrolls through 200 tables.
std::vector<double> ScrollTables() {
  Player player;
  player.Rest();
  player.ShowRooms(MakeRooms(200, player.Server()));
  player.Rest();
  auto* list = player.Lobby()->GetNode().FindBelow<List>();
  auto scroll = [&](float distance) {
    std::vector<double> times(500);
    for (double& time : times) {
      list->ScrollBy(distance);
      time = player.TimeOfFrame();
    }
    return times;
  };
  scroll(60);  // past every table, so that all texts have their memory
  return scroll(-24);
}

const Figure frame("lobby-frame", "ms", [] { return bench::Part(ScrollTables()); });

const Figure slowFrame("lobby-frame-99", "ms", [] { return bench::Part(ScrollTables(), 0.99); });

/// The slowest frame. The lobby has shown photos before, as the driver makes something ready for the first one.
const Figure openShop("open-shop", "ms", [] {
  Player player;
  player.ShowRooms(MakeRooms(10, player.Server()));
  player.Rest();
  double start = bench::Now();
  player.Get<IShopDoors>().OpenShop(data::Currency::Chips);
  double opening = bench::Now() - start;  // belongs to the first frame
  std::vector<double> times(60);
  for (double& time : times) {
    time = player.TimeOfFrame() + std::exchange(opening, 0);
  }
  return std::ranges::max(times);
});

const Figure push("push-screen", "ms", [] {
  Player player;
  auto& ui = player.Get<IUIController>();
  return bench::Part(bench::TimesOf([&] { ui.PushScreen<LobbyScreen>(); },
                                    [&] {
                                      ui.PopScreen<LobbyScreen>();
                                      player.Step();
                                    }));
});

const Figure start("start-to-lobby", "ms", [] { return Player().secondsToLobby; });

const Figure room("enter-room", "ms", [] {
  Player player;
  player.Rest();
  return player.GoToTable();
});

/// How long the application's own services keep the start from going on.
const Figure services("services-start", "ms", [] {
  std::filesystem::path files = std::filesystem::temp_directory_path() / ("quarn-measure-" + std::to_string(getpid()));
  AppRuntimeConfig config("assets/profiles", "LocalBuildProfile", Game::Quarn,
                          {.host = "localhost", .certificate = ""});
  ComponentLifecycleService lifecycle;
  auto timeToStart = [&](bool hasServices) {
    Loop loop;
    double start = bench::Now(CLOCK_MONOTONIC);
    auto scope = Scope::Create("measure", [&](Scope& scope) {
      scope.Existing(config);
      scope.Existing(lifecycle);
      scope.Singleton<TimeService>();
      scope.Singleton<device::ProtectedStore>(files);
      RegisterUi(scope, {"assets", "templates"}, "made/pictures");
      if (hasServices) {
        RegisterCoreServices(scope, config, device::Folders::In(files), "assets", "made/sounds");
      }
    });
    if (hasServices) {
      scope->Get<JsonStoragesManager>().LoadAll();
      scope->Get<SoundsAndVibrations>().Start();
      scope->Get<LocalizationService>();
      scope->Get<PresetsService>();
    }
    return bench::Now(CLOCK_MONOTONIC) - start;
  };
  timeToStart(true);  // reads the files for the first time
  double time = timeToStart(true) - timeToStart(false);
  std::filesystem::remove_all(files);
  return time;
});

const Figure memory("lobby-memory", "MB", [] {
  Player player;
  player.Rest();
  return bench::ResidentMegabytes() - player.memoryBefore;
});

const Figure call("rest-call", "us", [] {
  constexpr int Calls = 1000;
  constexpr int AtOnce = 20;
  Player player;
  player.Rest();
  player.Lobby()->SetActive(false);  // which would draw new tables meanwhile
  auto& server = player.Get<AuthServerMethods>();
  std::vector<Task<RequestResultOf<data::CurrentPlayer>>> tasks;
  auto isDone = [](auto& task) { return task.IsDone(); };
  double idle = bench::Part(bench::TimesOf([&] { player.Step(); }));
  double worked = 0;
  while (tasks.size() < Calls || !std::ranges::all_of(tasks, isDone)) {
    double start = bench::Now();
    if (std::ranges::all_of(tasks, isDone)) {
      for (int i = 0; i < AtOnce; ++i) {
        tasks.push_back(server.GetCurrentPlayer());
      }
    }
    player.Step();
    worked += bench::Now() - start - idle;
    std::this_thread::sleep_for(std::chrono::milliseconds(5));
  }
  if (!std::ranges::all_of(tasks, [](auto& task) { return task.Result().Success(); })) {
    throw std::runtime_error("The service has not answered all calls.");
  }
  return worked / Calls;
});

}  // namespace
