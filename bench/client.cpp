// What the whole client costs, with the local service beside it.

#include <GLES3/gl3.h>
#include <fmt/format.h>
#include <malloc.h>
#include <unistd.h>

#include <thread>

#include "app/any_move.h"
#include "app/application.h"
#include "common/figure.h"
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
#include "runtime/ishop_doors.h"
#include "runtime/iui_controller.h"
#include "runtime/time_service.h"
#include "services/configs/presets_service.h"
#include "services/player/player_profile_service.h"
#include "services/register_services.h"
#include "services/saves/json_storages_manager.h"
#include "services/sounds/sounds_and_vibrations.h"
#include "services/texts/localization_service.h"
#include "social/chats/chat_messages_view.h"
#include "social/friends/social_service.h"
#include "social/invites/table_invitation_dialog.h"
#include "ui/register_ui.h"

using namespace client;
using bench::Figure;

namespace {

constexpr double Frame = 1 / 60.0;
constexpr double ShortWait = 0.1;  // in which the client believes while it waits, so that its pauses do not count

/// Remembers when a frame is ready to be shown.
class MeasuredScreen : public device::Screen {
 public:
  MeasuredScreen(double& ready, Point size)
      : _screen(device::Screen::Offscreen(static_cast<int>(size.x), static_cast<int>(size.y))), _ready(ready) {}

  void Show() override {
    _ready = bench::Now();
    _screen->Show();
  }
  int Width() const override { return _screen->Width(); }
  int Height() const override { return _screen->Height(); }
  int Age() const override { return _screen->Age(); }

 private:
  std::unique_ptr<device::Screen> _screen;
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
  explicit Player(std::string game = "quarn", Point size = {1080, 1920}) {
    WriteFile(_service.Folder() / "certificate.pem", _service.Certificate());
    auto screen = std::make_unique<MeasuredScreen>(_ready, size);
    DrawSomething();
    screen->Show();
    memoryBefore = bench::ResidentMegabytes();  // with an empty window
    double start = bench::Now(CLOCK_MONOTONIC);
    _app.emplace(std::move(screen), Options{.service = _service.Url(),
                                            .certificate = _service.Folder() / "certificate.pem",
                                            .game = std::move(game),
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

  /// Tells the service to do something; see its README.md.
  void Control(const std::string& what, const std::string& body) {
    auto answer = Get<net::HttpClient>().Send(
        {.url = _service.Url() + "/control/" + what, .method = "POST", .content = net::HttpContent{body}});
    WaitUntil([&] { return answer.IsDone(); });
  }

  void BeginGame() {
    Start(Get<BaseGameActions>().Ready());
    WaitUntil([this] { return IsInGame(); });
  }

  /// Plays a game at the table to its end, and waits for the next one. It is looked at only then, so it goes faster
  /// than for players.
  void PlayGame() {
    BeginGame();
    constexpr int Moves = 20;
    for (int move = 0; IsInGame(); ++move) {
      if (move == Moves) {
        const char* game = Get<AppRuntimeConfig>().Environment().Game == Game::Domino ? "Domino" : "Quarn";
        Control("table", fmt::format(R"({{"playerId": 100001, "game": "{}", "opponent": "surrender"}})", game));
      }
      MakeAnyMove(*Get<RoomDataModel>().Home(), _random);
      for (int i = 0; i < 10; ++i) {
        _app->Step(Frame);
      }
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    WaitUntil([&] {
      const auto* update = Get<PresentedRoomDataModel>().GeneralRoomUpdateData();
      return update && update->IsCheckingPlayers();
    });
    Step();
  }

  LobbyScreen* Lobby() { return _app->GetStage().Root().FindBelow<LobbyScreen>(); }

  template <class T>
  T& Get() {
    auto* room = _app->GetStage().Root().FindBelow<BaseGameScreen>();
    return (room ? room->Home() : Lobby()->Home())->Get<T>();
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

  /// Waits for an answer of the service.
  template <class T>
  T Await(Task<T> task) {
    WaitUntil([&task] { return task.IsDone(); });
    return task.Result();
  }

  /// Makes friends with somebody who is made up.
  data::PlayerPublic Befriend(std::int64_t other) {
    std::string me = std::to_string(Get<PlayerProfileService>().PlayerProfile().Id);
    std::string deed = R"({"what":"ask","from":)" + std::to_string(other) + R"(,"playerId":)" + me + "}";
    Control("acquaintance", deed);
    data::PlayerPublic card{.Id = other};
    Await(Get<SocialService>().AcceptFriendship(card));
    return card;
  }

  /// The time of the main thread from the tap until the chat is there.
  double OpenChat(const data::PlayerPublic& other) {
    double idle = TimeOfFrame();
    double start = bench::Now();
    Get<IPlayerChats>().OpenChatWithPlayer(other);
    double time = bench::Now() - start;
    auto isThere = [&] { return Get<ChatsService>().Chat().HasFirstPage; };
    for (bool wasThere = false; !wasThere;) {
      wasThere = isThere();
      time += TimeOfFrame() - idle;
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    return time;
  }

  /// The memory without what is made anew whenever it is needed, and without what is free.
  double HeldMegabytes() {
    _app->OnUncovered();  // which begins the picture anew
    Step();
    Step();
    malloc_trim(0);
    return bench::ResidentMegabytes();
  }

  /// Until all that has come with the lobby rests.
  void Rest() {
    for (int i = 0; i < 180; ++i) {
      Step();
    }
  }

  /// What all threads do in a second in which nobody touches anything, in hundredths of a core.
  double Second() {
    constexpr int Seconds = 5;
    _app->RunFrame();  // which takes the time since the start
    double start = bench::Now(CLOCK_PROCESS_CPUTIME_ID);
    for (double end = bench::Now(CLOCK_MONOTONIC) + Seconds; bench::Now(CLOCK_MONOTONIC) < end;) {
      _app->RunFrame();
    }
    return 100 * (bench::Now(CLOCK_PROCESS_CPUTIME_ID) - start) / Seconds;
  }

  double secondsToLobby = 0;
  double memoryBefore = 0;

 private:
  bool IsInGame() {
    const auto* update = Get<PresentedRoomDataModel>().GeneralRoomUpdateData();
    return update && update->IsInGame() && !update->IsGameOver();
  }

  void WaitUntil(const std::function<bool()>& isDone) {
    while (!isDone()) {
      _app->Step(ShortWait);
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
  }

  bench::ServiceProcess _service;
  double _ready = 0;
  Random _random{7};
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

/// The times of the frames in which a list is scrolled back.
std::vector<double> Scroll(Player& player, List& list) {
  auto scroll = [&](float distance) {
    std::vector<double> times(500);
    for (double& time : times) {
      list.ScrollBy(distance);
      time = player.TimeOfFrame();
    }
    return times;
  };
  scroll(60);  // past every row, so that all texts have their memory
  return scroll(-24);
}

/// In the lobby, through 200 tables.
std::vector<double> ScrollTables() {
  Player player;
  player.Rest();
  player.ShowRooms(MakeRooms(200, player.Server()));
  player.Rest();
  return Scroll(player, *player.Lobby()->GetNode().FindBelow<List>());
}

/// Through 5000 friends whom one could invite to a table.
std::vector<double> ScrollFriends() {
  Player player;
  player.Rest();
  player.Lobby()->SetActive(false);
  Scope& room = player.Get<IGameRoomScope>().Begin(data::RoomType::Lobby);
  auto* dialog = room.Get<IUIController>().PushScreen<TableInvitationDialog>();
  player.Rest();
  PlayersListAdapter::Players friends(5000);
  for (std::size_t i = 0; i < friends.size(); ++i) {
    std::string number = std::to_string(i % 300 + 1);
    friends[i].Id = static_cast<std::int64_t>(i + 1);
    friends[i].Name = "Friend " + std::to_string(i);
    friends[i].AvatarUrl = player.Server() + "/pictures/a" + number;
    friends[i].IsOnline = i % 3 == 0;
  }
  auto& list = *dialog->GetNode().FindBelow<PlayersListAdapter>();
  list.Clear();
  list.AddCategory(friends, "ui.friend_invitations.separator.online", false);
  list.InitAndResetData();
  player.Rest();
  return Scroll(player, list);
}

/// Through all that there is to collect of a kind.
std::vector<double> ScrollCollections() {
  Player player;
  player.Rest();
  auto& tab = player.Lobby()->GetNode().FindBelow<LobbyTabsPanel>()->OpenTab<CollectionsTab>(true);
  player.Rest();
  return Scroll(player, *tab.GetNode().FindBelow<List>());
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

const Figure friendsFrame("friends-frame", "ms", [] { return bench::Part(ScrollFriends()); });

const Figure slowFriendsFrame("friends-frame-99", "ms", [] { return bench::Part(ScrollFriends(), 0.99); });

const Figure collections("collections-frame", "ms", [] { return bench::Part(ScrollCollections()); });

const Figure slowCollections("collections-frame-99", "ms", [] { return bench::Part(ScrollCollections(), 0.99); });

/// Through 50 photos, which come meanwhile.
std::vector<double> SwipePhotos() {
  struct : IPhotoViewEventsHandler {
    void OnPhotoDeleted(SharedPhoto) override {}
    void OnPhotoSetAsAvatar(SharedPhoto) override {}
    void OnPhotoRemovedAsAvatar() override {}
  } nobody;
  Player player;
  player.Rest();
  std::vector<SharedPhoto> photos;
  for (int id = 1; id <= 50; ++id) {
    data::ProfilePhoto photo{.Id = id, .PhotoUrl = player.Server() + "/pictures/a" + std::to_string(id)};
    photos.push_back(std::make_shared<data::ProfilePhoto>(photo));
  }
  auto* viewer = player.Get<IUIController>().PushScreen<PhotoViewScreen>();
  viewer->SetValue(1, 0, false, false, nobody);
  viewer->ShowPhotos(photos, {});
  player.Rest();
  std::vector<double> times;
  for (std::size_t i = 1; i < photos.size(); ++i) {
    viewer->GetNode().FindBelow<Pager>()->GoToPanel(i);
    for (int frame = 0; frame < 20; ++frame) {
      times.push_back(player.TimeOfFrame());
      std::this_thread::sleep_for(std::chrono::milliseconds(10));
    }
  }
  return times;
}

const Figure photosFrame("photos-frame", "ms", [] { return bench::Part(SwipePhotos()); });

const Figure slowPhotosFrame("photos-frame-99", "ms", [] { return bench::Part(SwipePhotos(), 0.99); });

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

constexpr Point Window{540, 960};

const Figure lobbySecond("lobby-second", "%", [] {
  Player player("quarn", Window);
  player.Control("situation", R"({"tableChanges": 0, "doOffersComeUp": false})");
  player.Rest();
  return player.Second();
});

/// Under a light that covers the whole screen.
const Figure dialogSecond("dialog-second", "%", [] {
  Player player("quarn", Window);
  player.Control("situation", R"({"tableChanges": 0, "doOffersComeUp": false})");
  player.Get<IUIController>().EnqueuePopup<TutorialRewardPopup>(
      data::ResourceUpdateMessage{.UpdatedResources = {{.NewValue = 1000, .ChangeValue = 1000}}});
  player.Rest();
  return player.Second();
});

/// While the cities sway.
const Figure tournamentsSecond("tournaments-second", "%", [] {
  Player player("quarn", Window);
  player.Control("situation", R"({"tableChanges": 0, "doOffersComeUp": false})");
  player.Lobby()->GetNode().FindBelow<LobbyTabsPanel>()->OpenTab<TournamentsTab>(true);
  player.Rest();
  return player.Second();
});

/// While somebody thinks.
double MeasureTableSecond(const std::string& game) {
  Player player(game, Window);
  player.Control("situation", R"({"opponentDelay": 0, "opponentWhims": 0, "readyTime": 300, "turnTime": 300})");
  player.GoToTable();
  player.BeginGame();
  player.Control("situation", R"({"opponentDelay": 100})");
  for (int i = 0; i < 5; ++i) {  // until all is dealt
    player.Rest();
  }
  return player.Second();
}

const Figure tableSecond("table-second", "%", [] { return MeasureTableSecond("quarn"); });

const Figure dominoSecond("domino-second", "%", [] { return MeasureTableSecond("domino"); });

/// Over a lobby in which something moves.
const Figure stillSecond("still-second", "%", [] {
  Player player("quarn", Window);
  player.Control("situation", R"({"tableChanges": 0, "doOffersComeUp": false})");
  player.Get<IUIController>().PushScreen<SettingsDialog>();
  player.Rest();
  return player.Second();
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
      RegisterUiCore(scope, {"assets", "templates"}, "made/pictures");
      if (hasServices) {
        RegisterSharedCore(scope, device::Folders::In(files), "assets", "made/sounds");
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

/// Somebody with whom the player has a chat of 1,000 messages.
data::PlayerPublic TalkMuch(Player& player) {
  constexpr int Messages = 1000;
  player.Control("situation", R"({"opponentDelay":1000})");  // so that nobody answers
  data::PlayerPublic one = player.Befriend(5);
  for (int i = 0; i < Messages; ++i) {
    std::string text = "Message " + std::to_string(i) + " of a long talk about games and friends";
    player.Await(player.Get<ChatsService>().SendMessage(one.Id, data::ChatMessageType::Text, text));
  }
  return one;
}

const Figure chat("open-chat", "ms", [] {
  Player player;
  player.Rest();
  data::PlayerPublic one = TalkMuch(player);
  data::PlayerPublic other = player.Befriend(6);
  std::vector<double> times(11);
  for (double& time : times) {
    player.OpenChat(other);
    time = player.OpenChat(one);
  }
  return bench::Part(times);
});

/// The times of the frames in which a chat scrolls while ten messages come in each second.
std::vector<double> ScrollChat() {
  constexpr int FramesBetweenMessages = 6;
  Player player;
  player.Rest();
  data::PlayerPublic one = TalkMuch(player);
  player.OpenChat(one);
  player.Rest();
  auto* list = player.Lobby()->GetNode().FindBelow<ChatMessagesView>()->GetNode().FindBelow<List>();
  auto& line = player.Get<SocialSocketActions>();
  data::ChatMessageSchema message = player.Get<ChatsService>().Chat().Messages.back();
  message.FromId = one.Id;
  auto scroll = [&](float distance) {
    std::vector<double> times(500);
    for (std::size_t i = 0; i < times.size(); ++i) {
      double start = bench::Now();
      if (i % FramesBetweenMessages == 0) {
        ++message.Timestamp;
        line.ChatMessageReceived.Raise({.PlayerId = one.Id, .LastMessage = message});
      }
      list->ScrollBy(distance);
      times[i] = bench::Now() - start;
      times[i] += player.TimeOfFrame();
    }
    return times;
  };
  scroll(-60);
  return scroll(24);
}

const Figure chatFrame("chat-frame", "ms", [] { return bench::Part(ScrollChat()); });

const Figure slowChatFrame("chat-frame-99", "ms", [] { return bench::Part(ScrollChat(), 0.99); });

const Figure memory("lobby-memory", "MB", [] {
  Player player;
  player.Rest();
  return bench::ResidentMegabytes() - player.memoryBefore;
});

/// What is there after the hundredth game at a table, and was not after the third. It is looked at after each, so that
/// the ground never rests: the driver keeps some of what it takes to make a picture of it.
double PlayHundredGames(const std::string& game) {
  Player player(game);
  player.Control("situation",
                 R"({"opponentDelay": 0, "opponentWhims": 0, "roomPause": 0, "readyTime": 300, "turnTime": 300})");
  player.Control("pay", R"({"playerId": 100001, "amount": 1000000})");
  player.GoToTable();
  std::vector<double> held(100);
  for (double& megabytes : held) {
    player.PlayGame();
    megabytes = player.HeldMegabytes();
  }
  return held.back() - held[2];
}

const Figure quarnGames("memory-after-100-games", "MB", [] { return PlayHundredGames("quarn"); });

const Figure dominoGames("domino-memory-after-100-games", "MB", [] { return PlayHundredGames("domino"); });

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
