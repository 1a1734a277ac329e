// Benchmarks of the whole client, connected to a local service.

#include <GLES3/gl3.h>
#include <fmt/format.h>
#include <malloc.h>
#include <unistd.h>

#include <thread>

#include "app/application.h"
#include "app/random_move.h"
#include "common/benchmark.h"
#include "common/service_process.h"
#include "competitions/tournaments_tab.h"
#include "engine/core/file.h"
#include "engine/device/protected_store.h"
#include "lobby/lobby_screen.h"
#include "lobby/lobby_tabs_panel.h"
#include "lobby/settings/settings_dialog.h"
#include "lobby/tutorial/tutorial_reward_popup.h"
#include "matchmaking/tables_pool.h"
#include "net/hubs/social_socket_actions.h"
#include "net/rest/methods/auth_server_methods.h"
#include "players/badge/player_info_component_with_profile_button.h"
#include "players/collections/collections_tab.h"
#include "profile/photos/photo_view_screen.h"
#include "room/base_game_actions.h"
#include "room/base_game_screen.h"
#include "runtime/igame_room_actions.h"
#include "runtime/igame_room_scope.h"
#include "runtime/ishop_navigator.h"
#include "runtime/iui_controller.h"
#include "runtime/time_service.h"
#include "services/configs/presets_service.h"
#include "services/player/player_profile_service.h"
#include "services/register_services.h"
#include "services/sounds/sounds_and_vibrations.h"
#include "services/texts/localization_service.h"
#include "social/chats/chat_messages_view.h"
#include "social/friends/social_service.h"
#include "social/invites/table_invitation_dialog.h"
#include "ui/register_ui.h"

using namespace client;
using bench::Benchmark;

namespace {

constexpr double FrameSeconds = 1 / 60.0;
constexpr double StepSeconds = 0.1;  // simulated time per step while waiting, to skip the client's delays

/// Records when a frame is ready to be shown.
class MeasuredScreen : public device::Screen {
 public:
  MeasuredScreen(double& readyTime, Point size)
      : _screen(device::Screen::CreateOffscreen(static_cast<int>(size.x), static_cast<int>(size.y))),
        _readyTime(readyTime) {}

  void Present() override {
    _readyTime = bench::ReadClockSeconds();
    _screen->Present();
  }
  int Width() const override { return _screen->Width(); }
  int Height() const override { return _screen->Height(); }
  int BufferAge() const override { return _screen->BufferAge(); }

 private:
  std::unique_ptr<device::Screen> _screen;
  double& _readyTime;
};

/// Draws a point, to make the graphics driver load everything that it needs for drawing.
void WarmUpGraphicsDriver() {
  const std::pair<GLenum, const char*> shaders[] = {
      {GL_VERTEX_SHADER, "#version 300 es\nvoid main() { gl_Position = vec4(0, 0, 0, 1); gl_PointSize = 1.0; }"},
      {GL_FRAGMENT_SHADER,
       "#version 300 es\nprecision highp float; out vec4 colour; void main() { colour = vec4(1); }"}};
  GLuint program = glCreateProgram();
  for (auto [type, source] : shaders) {
    GLuint shader = glCreateShader(type);
    glShaderSource(shader, 1, &source, nullptr);
    glCompileShader(shader);
    glAttachShader(program, shader);
    glDeleteShader(shader);
  }
  glLinkProgram(program);
  glUseProgram(program);
  glDrawArrays(GL_POINTS, 0, 1);
  glDeleteProgram(program);
}

/// A client whose player has just reached the lobby.
class Player {
 public:
  explicit Player(std::string game = "quarn", Point size = {1080, 1920}) {
    WriteFile(_service.Folder() / "certificate.pem", _service.Certificate());
    auto screen = std::make_unique<MeasuredScreen>(_readyTime, size);
    WarmUpGraphicsDriver();
    screen->Present();
    initialMegabytes = bench::ResidentMegabytes();  // with an empty window
    double start = bench::ReadClockSeconds(CLOCK_MONOTONIC);
    _app.emplace(std::move(screen), Options{.service = _service.Url(),
                                            .certificateFile = _service.Folder() / "certificate.pem",
                                            .game = std::move(game),
                                            .data = _service.Folder() / "client"});
    WaitUntil([this] { return Lobby() && Get<LobbySocketService>().IsConnected(); });
    secondsToLobby = bench::ReadClockSeconds(CLOCK_MONOTONIC) - start;
  }

  /// Returns the time from the tap until the table is visible.
  double GoToTable() {
    double start = bench::ReadClockSeconds(CLOCK_MONOTONIC);
    Start(Get<IGameRoomActions>().Play());
    WaitUntil([this] { return !Lobby(); });
    Step();
    return bench::ReadClockSeconds(CLOCK_MONOTONIC) - start;
  }

  /// Sends a /control request to the service; see its README.md.
  void Control(const std::string& name, const std::string& body) {
    auto response = Get<net::HttpClient>().Send(
        {.url = _service.Url() + "/control/" + name, .method = "POST", .content = net::HttpContent{body}});
    WaitUntil([&] { return response.IsDone(); });
  }

  void BeginGame() {
    Start(Get<BaseGameActions>().Ready());
    WaitUntil([this] { return IsInGame(); });
  }

  /// Plays a game to its end and waits for the next one. To save time, draws nothing in the meantime.
  void PlayGame() {
    constexpr int MaxMoves = 20;
    BeginGame();
    for (int move = 0; IsInGame(); ++move) {
      if (move == MaxMoves) {
        const char* game = Get<AppRuntimeConfig>().Environment().Game == Game::Domino ? "Domino" : "Quarn";
        Control("table", fmt::format(R"({{"playerId": 100001, "game": "{}", "opponent": "surrender"}})", game));
      }
      MakeRandomMove(*Get<RoomDataModel>().GetScope(), _random);
      for (int i = 0; i < 10; ++i) {
        _app->Step(FrameSeconds);
      }
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    WaitUntil([&] {
      const auto* update = Get<PresentedRoomDataModel>().GeneralRoomUpdateData();
      return update && update->IsCheckingPlayers();
    });
    Step();
  }

  LobbyScreen* Lobby() { return _app->GetStage().Root().FindInTree<LobbyScreen>(); }

  template <class T>
  T& Get() {
    auto* room = _app->GetStage().Root().FindInTree<BaseGameScreen>();
    return (room ? room->GetScope() : Lobby()->GetScope())->Get<T>();
  }

  void Step() {
    _app->Step(FrameSeconds);
    _app->Draw();
  }

  /// Returns the CPU time that the main thread needs until the next frame can be shown.
  double MeasureFrame() {
    double start = bench::ReadClockSeconds();
    _readyTime = start;
    Step();
    bool isShown = _readyTime > start;  // false if nothing had to be redrawn
    return (isShown ? _readyTime : bench::ReadClockSeconds()) - start;
  }

  /// Replaces the tables in the lobby, and stops the updates from the service. Photos are still loaded.
  void ShowTables(const data::LobbyRoomsPreview<data::QuarnGame>& tables) {
    Get<LobbySocketService>().Send("SubscribeOnBet", 0);
    for (int i = 0; i < 50; ++i) {
      Step();
      std::this_thread::sleep_for(std::chrono::milliseconds(10));
    }
    Get<TablesPoolOf<data::QuarnGame>>().OnLobbyRoomsFullState(tables);
  }

  const std::string& ServerUrl() const { return _service.Url(); }

  /// Runs the client until the task is done, and returns its result.
  template <class T>
  T Await(Task<T> task) {
    WaitUntil([&task] { return task.IsDone(); });
    return task.Result();
  }

  data::PlayerPublic Befriend(std::int64_t botId) {
    std::int64_t playerId = Get<PlayerProfileService>().PlayerProfile().Id;
    Control("acquaintance", fmt::format(R"({{"what": "ask", "from": {}, "playerId": {}}})", botId, playerId));
    data::PlayerPublic bot{.Id = botId};
    Await(Get<SocialService>().AcceptFriendship(bot));
    return bot;
  }

  /// Returns the CPU time of the main thread from the tap until the chat is loaded.
  double OpenChat(const data::PlayerPublic& other) {
    double idleFrameSeconds = MeasureFrame();
    double start = bench::ReadClockSeconds();
    Get<IPlayerChats>().OpenChatWithPlayer(other);
    double time = bench::ReadClockSeconds() - start;
    bool isLoaded = false;
    while (!isLoaded) {
      isLoaded = Get<ChatsService>().Chat().IsFirstPageLoaded;  // before the frame, which then shows the messages
      time += MeasureFrame() - idleFrameSeconds;
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    return time;
  }

  /// Returns the memory in use, except for the cached background and free memory of the heap.
  double MeasureRetainedMegabytes() {
    _app->OnExposed();  // makes the renderer drop the cached background
    Step();
    Step();
    malloc_trim(0);
    return bench::ResidentMegabytes();
  }

  /// Runs the client until all animations in the new screen have ended.
  void RunUntilSettled() {
    for (int i = 0; i < 180; ++i) {
      Step();
    }
  }

  /// Returns the CPU usage of all threads while nobody touches anything, in percent of one core.
  double MeasureIdleCpuPercent() {
    constexpr int Seconds = 5;
    _app->RunFrame();  // skips the time since the last frame
    double previousCpuSeconds = bench::ReadClockSeconds(CLOCK_PROCESS_CPUTIME_ID);
    double end = bench::ReadClockSeconds(CLOCK_MONOTONIC) + Seconds;
    while (bench::ReadClockSeconds(CLOCK_MONOTONIC) < end) {
      _app->RunFrame();
    }
    return 100 * (bench::ReadClockSeconds(CLOCK_PROCESS_CPUTIME_ID) - previousCpuSeconds) / Seconds;
  }

  double secondsToLobby = 0;
  double initialMegabytes = 0;

 private:
  bool IsInGame() {
    const auto* update = Get<PresentedRoomDataModel>().GeneralRoomUpdateData();
    return update && update->IsInGame() && !update->IsGameOver();
  }

  void WaitUntil(const std::function<bool()>& isDone) {
    while (!isDone()) {
      _app->Step(StepSeconds);
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
  }

  bench::ServiceProcess _service;
  double _readyTime = 0;
  Random _random{7};
  std::optional<Application> _app;
};

/// Creates tables where bots of the service sit, with their photos.
data::LobbyRoomsPreview<data::QuarnGame> MakeTables(int count, const std::string& serverUrl) {
  constexpr int PlayerCount = 300;
  data::LobbyRoomsPreview<data::QuarnGame> rooms;
  for (int i = 0; i < count; ++i) {
    auto& room = rooms.Rooms.emplace_back();
    room.Id = std::to_string(i);
    room.RoomSettings.Bet = 500;
    room.RoomSettings.SpecificGameSettings.Seats = 2 + i % 5;
    for (int seat = 0; seat <= i % 3; ++seat) {
      int id = (3 * i + seat) % PlayerCount + 1;
      std::string name = std::to_string(id);
      room.Players.push_back({.Id = id, .Name = name, .Avatar = serverUrl + "/pictures/a" + name, .Seat = seat});
    }
  }
  return rooms;
}

/// Returns the time of each frame while a list scrolls back to its start.
std::vector<double> Scroll(Player& player, List& list) {
  constexpr float WarmUpStep = 60;  // shows every row once, so that no text has to allocate memory later
  constexpr float MeasuredStep = -24;
  auto scroll = [&](float distance) {
    std::vector<double> times(500);
    for (double& time : times) {
      list.ScrollBy(distance);
      time = player.MeasureFrame();
    }
    return times;
  };
  scroll(WarmUpStep);
  return scroll(MeasuredStep);
}

/// Scrolls through 200 tables in the lobby.
std::vector<double> ScrollTables() {
  Player player;
  player.RunUntilSettled();
  player.ShowTables(MakeTables(200, player.ServerUrl()));
  player.RunUntilSettled();
  return Scroll(player, *player.Lobby()->GetNode().FindInTree<List>());
}

/// Scrolls through 5,000 friends in the dialog that invites them to a table.
std::vector<double> ScrollFriends() {
  Player player;
  player.RunUntilSettled();
  player.Lobby()->SetActive(false);
  Scope& room = player.Get<IGameRoomScope>().Begin(data::RoomType::Lobby);
  auto* dialog = room.Get<IUIController>().PushScreen<TableInvitationDialog>();
  player.RunUntilSettled();
  PlayersListAdapter::Players friends(5000);
  for (std::size_t i = 0; i < friends.size(); ++i) {
    std::string number = std::to_string(i % 300 + 1);
    friends[i].Id = static_cast<std::int64_t>(i + 1);
    friends[i].Name = "Friend " + std::to_string(i);
    friends[i].AvatarUrl = player.ServerUrl() + "/pictures/a" + number;
    friends[i].IsOnline = i % 3 == 0;
  }
  auto& list = *dialog->GetNode().FindInTree<PlayersListAdapter>();
  list.Clear();
  list.AddCategory(friends, "ui.friend_invitations.separator.online", false);
  list.InitAndResetData();
  player.RunUntilSettled();
  return Scroll(player, list);
}

/// Scrolls through all items of a collection.
std::vector<double> ScrollCollections() {
  Player player;
  player.RunUntilSettled();
  auto& tab = player.Lobby()->GetNode().FindInTree<LobbyTabsPanel>()->OpenTab<CollectionsTab>(true);
  player.RunUntilSettled();
  return Scroll(player, *tab.GetNode().FindInTree<List>());
}

const Benchmark frame("lobby-frame", "ms", [] { return bench::Percentile(ScrollTables()); });

const Benchmark slowFrame("lobby-frame-99", "ms", [] { return bench::Percentile(ScrollTables(), 0.99); });

/// Measures the slowest frame. The lobby shows photos beforehand, because the first photo makes the graphics driver
/// allocate resources.
const Benchmark openShop("open-shop", "ms", [] {
  Player player;
  player.ShowTables(MakeTables(10, player.ServerUrl()));
  player.RunUntilSettled();
  double start = bench::ReadClockSeconds();
  player.Get<IShopNavigator>().OpenShop(data::Currency::Chips);
  double openSeconds = bench::ReadClockSeconds() - start;
  std::vector<double> times(60);
  for (double& time : times) {
    time = player.MeasureFrame();
  }
  times.front() += openSeconds;
  return std::ranges::max(times);
});

const Benchmark friendsFrame("friends-frame", "ms", [] { return bench::Percentile(ScrollFriends()); });

const Benchmark slowFriendsFrame("friends-frame-99", "ms", [] { return bench::Percentile(ScrollFriends(), 0.99); });

const Benchmark collections("collections-frame", "ms", [] { return bench::Percentile(ScrollCollections()); });

const Benchmark slowCollections("collections-frame-99", "ms",
                                [] { return bench::Percentile(ScrollCollections(), 0.99); });

/// Swipes through 50 photos while they are loading.
std::vector<double> SwipePhotos() {
  struct : IPhotoViewEventsHandler {
    void OnPhotoDeleted(SharedPhoto) override {}
    void OnPhotoSetAsAvatar(SharedPhoto) override {}
    void OnPhotoRemovedAsAvatar() override {}
  } nullHandler;
  Player player;
  player.RunUntilSettled();
  std::vector<SharedPhoto> photos;
  for (int id = 1; id <= 50; ++id) {
    data::ProfilePhoto photo{.Id = id, .PhotoUrl = player.ServerUrl() + "/pictures/a" + std::to_string(id)};
    photos.push_back(std::make_shared<data::ProfilePhoto>(photo));
  }
  auto* viewer = player.Get<IUIController>().PushScreen<PhotoViewScreen>();
  viewer->SetValue(1, 0, false, false, nullHandler);
  viewer->ShowPhotos(photos, {});
  player.RunUntilSettled();
  std::vector<double> times;
  for (std::size_t i = 1; i < photos.size(); ++i) {
    viewer->GetNode().FindInTree<Pager>()->GoToPanel(i);
    for (int frame = 0; frame < 20; ++frame) {
      times.push_back(player.MeasureFrame());
      std::this_thread::sleep_for(std::chrono::milliseconds(10));
    }
  }
  return times;
}

const Benchmark photosFrame("photos-frame", "ms", [] { return bench::Percentile(SwipePhotos()); });

const Benchmark slowPhotosFrame("photos-frame-99", "ms", [] { return bench::Percentile(SwipePhotos(), 0.99); });

const Benchmark push("push-screen", "ms", [] {
  Player player;
  auto& ui = player.Get<IUIController>();
  return bench::Percentile(bench::MeasureEachCall([&] { ui.PushScreen<LobbyScreen>(); },
                                                  [&] {
                                                    ui.PopScreen<LobbyScreen>();
                                                    player.Step();
                                                  }));
});

const Benchmark start("start-to-lobby", "ms", [] { return Player().secondsToLobby; });

const Benchmark room("enter-room", "ms", [] {
  Player player;
  player.RunUntilSettled();
  return player.GoToTable();
});

constexpr Point WindowSize{540, 960};

const Benchmark lobbyIdleCpu("lobby-second", "%", [] {
  Player player("quarn", WindowSize);
  player.Control("situation", R"({"tableChanges": 0, "doOffersComeUp": false})");
  player.RunUntilSettled();
  return player.MeasureIdleCpuPercent();
});

/// Measures a popup with a light effect that covers the whole screen.
const Benchmark dialogIdleCpu("dialog-second", "%", [] {
  Player player("quarn", WindowSize);
  player.Control("situation", R"({"tableChanges": 0, "doOffersComeUp": false})");
  player.Get<IUIController>().EnqueuePopup<TutorialRewardPopup>(
      data::ResourceUpdateMessage{.UpdatedResources = {{.NewValue = 1000, .ChangeValue = 1000}}});
  player.RunUntilSettled();
  return player.MeasureIdleCpuPercent();
});

/// Measures the tournaments tab, where the cities sway.
const Benchmark tournamentsIdleCpu("tournaments-second", "%", [] {
  Player player("quarn", WindowSize);
  player.Control("situation", R"({"tableChanges": 0, "doOffersComeUp": false})");
  player.Lobby()->GetNode().FindInTree<LobbyTabsPanel>()->OpenTab<TournamentsTab>(true);
  player.RunUntilSettled();
  return player.MeasureIdleCpuPercent();
});

/// Measures a table while a bot is thinking.
double MeasureTableIdleCpu(const std::string& game) {
  Player player(game, WindowSize);
  player.Control("situation", R"({"opponentDelay": 0, "opponentWhims": 0, "readyTime": 300, "turnTime": 300})");
  player.GoToTable();
  player.BeginGame();
  player.Control("situation", R"({"opponentDelay": 100})");
  for (int i = 0; i < 5; ++i) {  // until the deal is over
    player.RunUntilSettled();
  }
  return player.MeasureIdleCpuPercent();
}

const Benchmark tableIdleCpu("table-second", "%", [] { return MeasureTableIdleCpu("quarn"); });

const Benchmark dominoIdleCpu("domino-second", "%", [] { return MeasureTableIdleCpu("domino"); });

/// Measures a dialog that covers the animations of the lobby.
const Benchmark coveredLobbyIdleCpu("still-second", "%", [] {
  Player player("quarn", WindowSize);
  player.Control("situation", R"({"tableChanges": 0, "doOffersComeUp": false})");
  player.Get<IUIController>().PushScreen<SettingsDialog>();
  player.RunUntilSettled();
  return player.MeasureIdleCpuPercent();
});

/// Measures how much the client's own services delay its start.
const Benchmark services("services-start", "ms", [] {
  std::filesystem::path dataFolder =
      std::filesystem::temp_directory_path() / ("quarn-measure-" + std::to_string(getpid()));
  AppRuntimeConfig config("assets/profiles", "LocalBuildProfile", Game::Quarn,
                          {.host = "localhost", .certificate = ""});
  ComponentLifecycleService lifecycle;
  auto measureStart = [&](bool hasServices) {
    Loop loop;
    double start = bench::ReadClockSeconds(CLOCK_MONOTONIC);
    auto scope = Scope::Create("measure", [&](Scope& scope) {
      scope.Existing(config);
      scope.Existing(lifecycle);
      scope.Singleton<TimeService>();
      scope.Singleton<device::ProtectedStore>(dataFolder);
      RegisterUiCore(scope, {"assets", "templates"}, "made/pictures");
      if (hasServices) {
        RegisterCoreServices(scope, device::Folders::CreateIn(dataFolder), "assets", "made/sounds");
      }
    });
    if (hasServices) {
      scope->Get<SoundsAndVibrations>().Start();
      scope->Get<LocalizationService>();
      scope->Get<PresetsService>();
    }
    return bench::ReadClockSeconds(CLOCK_MONOTONIC) - start;
  };
  measureStart(true);  // not measured, because it reads the files for the first time
  double time = measureStart(true) - measureStart(false);
  std::filesystem::remove_all(dataFolder);
  return time;
});

/// Returns a bot with whom the player has a chat of 1,000 messages.
data::PlayerPublic CreateLongChat(Player& player) {
  constexpr int MessageCount = 1000;
  player.Control("situation", R"({"opponentDelay":1000})");  // so that the bot doesn't reply
  data::PlayerPublic bot = player.Befriend(5);
  for (int i = 0; i < MessageCount; ++i) {
    std::string text = "Message " + std::to_string(i) + " of a long talk about games and friends";
    player.Await(player.Get<ChatsService>().SendMessage(bot.Id, data::ChatMessageType::Text, text));
  }
  return bot;
}

const Benchmark chat("open-chat", "ms", [] {
  Player player;
  player.RunUntilSettled();
  data::PlayerPublic longChatBot = CreateLongChat(player);
  data::PlayerPublic otherBot = player.Befriend(6);
  std::vector<double> times(11);
  for (double& time : times) {
    player.OpenChat(otherBot);
    time = player.OpenChat(longChatBot);
  }
  return bench::Percentile(times);
});

/// Returns the time of each frame while a chat scrolls and ten messages per second arrive.
std::vector<double> ScrollChat() {
  constexpr int FramesBetweenMessages = 6;
  constexpr float WarmUpStep = -60;
  constexpr float MeasuredStep = 24;
  Player player;
  player.RunUntilSettled();
  data::PlayerPublic bot = CreateLongChat(player);
  player.OpenChat(bot);
  player.RunUntilSettled();
  auto* list = player.Lobby()->GetNode().FindInTree<ChatMessagesView>()->GetNode().FindInTree<List>();
  auto& socialActions = player.Get<SocialSocketActions>();
  data::ChatMessageSchema message = player.Get<ChatsService>().Chat().Messages.back();
  message.FromId = bot.Id;
  auto scroll = [&](float distance) {
    std::vector<double> times(500);
    for (std::size_t i = 0; i < times.size(); ++i) {
      double start = bench::ReadClockSeconds();
      if (i % FramesBetweenMessages == 0) {
        ++message.Timestamp;
        socialActions.ChatMessageReceived.Raise({.PlayerId = bot.Id, .LastMessage = message});
      }
      list->ScrollBy(distance);
      times[i] = bench::ReadClockSeconds() - start;
      times[i] += player.MeasureFrame();
    }
    return times;
  };
  scroll(WarmUpStep);
  return scroll(MeasuredStep);
}

const Benchmark chatFrame("chat-frame", "ms", [] { return bench::Percentile(ScrollChat()); });

const Benchmark slowChatFrame("chat-frame-99", "ms", [] { return bench::Percentile(ScrollChat(), 0.99); });

const Benchmark memory("lobby-memory", "MB", [] {
  Player player;
  player.RunUntilSettled();
  return bench::ResidentMegabytes() - player.initialMegabytes;
});

/// Returns how much memory the client gains between the 3rd and the 100th game at a table. Measures after each game,
/// because that keeps the renderer from caching the background, for which the driver sometimes retains memory.
double MeasureMemoryGrowth(const std::string& game) {
  Player player(game);
  player.Control("situation",
                 R"({"opponentDelay": 0, "opponentWhims": 0, "roomPause": 0, "readyTime": 300, "turnTime": 300})");
  player.Control("pay", R"({"playerId": 100001, "amount": 1000000})");
  player.GoToTable();
  std::vector<double> retainedMegabytes(100);
  for (double& megabytes : retainedMegabytes) {
    player.PlayGame();
    megabytes = player.MeasureRetainedMegabytes();
  }
  constexpr std::size_t WarmUpGames = 2;
  return retainedMegabytes.back() - retainedMegabytes[WarmUpGames];
}

const Benchmark quarnGames("memory-after-100-games", "MB", [] { return MeasureMemoryGrowth("quarn"); });

const Benchmark dominoGames("domino-memory-after-100-games", "MB", [] { return MeasureMemoryGrowth("domino"); });

const Benchmark call("rest-call", "us", [] {
  constexpr int CallCount = 1000;
  constexpr int ConcurrentCalls = 20;
  Player player;
  player.RunUntilSettled();
  player.Lobby()->SetActive(false);  // so that it doesn't draw new tables in the meantime
  auto& server = player.Get<AuthServerMethods>();
  std::vector<Task<RequestResultOf<data::CurrentPlayer>>> tasks;
  auto isDone = [](auto& task) { return task.IsDone(); };
  double idleFrameSeconds = bench::Percentile(bench::MeasureEachCall([&] { player.Step(); }));
  double cpuSeconds = 0;
  while (tasks.size() < CallCount || !std::ranges::all_of(tasks, isDone)) {
    double start = bench::ReadClockSeconds();
    if (std::ranges::all_of(tasks, isDone)) {
      for (int i = 0; i < ConcurrentCalls; ++i) {
        tasks.push_back(server.GetCurrentPlayer());
      }
    }
    player.Step();
    cpuSeconds += bench::ReadClockSeconds() - start - idleFrameSeconds;
    std::this_thread::sleep_for(std::chrono::milliseconds(5));
  }
  if (!std::ranges::all_of(tasks, [](auto& task) { return task.Result().Success(); })) {
    throw std::runtime_error("Some requests to the service failed");
  }
  return cpuSeconds / CallCount;
});

}  // namespace
