// Load tests of the local service, which runs on one core.

#include <sys/resource.h>

#include <thread>

#include "common/benchmark.h"
#include "common/service_process.h"
#include "data/sign_in.h"
#include "engine/net/hub.h"
#include "engine/net/network.h"
#include "tests/service/table_player.h"

namespace {

constexpr int PlayerCount = 1000;
constexpr double MeasuredSeconds = 5;

// Takes the token by value, so the coroutine keeps its own copy for as long as the task lives.
core::Task<std::string> ReturnToken(std::string token) { co_return token; }

/// A simulated player. Signs in like the client, and then watches the live tables or plays cards.
class Player : public core::View {
 public:
  // The number goes into the sign-in and into a header of each request, which tells the simulated
  // players apart.
  Player(std::string server, int number) : _server(std::move(server)), _number(std::to_string(number)) {}

  // Becomes true with the first full list of rooms, from whichever of the two hubs sends it.
  bool isReady = false;

  core::Task<> SignIn() {
    data::AuthSignInRequest request{"fingerprint", _number};
    net::HttpResponse response =
        co_await SendRequest("/auth/signIn", net::HttpContent{json::ToText(request, json::RestRequests)});
    auto tokens = json::FromText<data::TokenResponse>(response.body, json::RestResponses);
    _id = tokens->PlayerId;
    _token = tokens->Token;
  }

  // Signing in has to finish first, because each hub copies the token when it is made. The second
  // hub is made only after the first has started.
  core::Task<> WatchTables() {
    co_await SignIn();
    for (const char* path : {"/socialSocket", "/quarn/lobbySocket"}) {
      auto& hub =
          _scope->Make<net::HubConnection>(net::HubSettings{.url = _server + path,
                                                            .getToken = [token = _token] { return ReturnToken(token); },
                                                            .connectTimeoutSeconds = 60});
      // The handlers are added before Start, so no event can arrive without one.
      hub.On("Lobby_RoomsFullState", this, [this](const json::Raw&) { isReady = true; });
      for (const char* event : {"Lobby_RoomUpdate", "Lobby_RoomUpdates", "Lobby_RoomRemoved"}) {
        // Takes the update as raw JSON and drops it, which keeps the work of 1000 clients in this
        // process small.
        hub.On(event, this, [](const json::Raw&) {});
      }
      co_await hub.Start();
      hub.Send("SubscribeOnBet", 500);
    }
  }

  core::Task<> PlayCards() {
    co_await SignIn();
    data::RoomSettingsOf<data::QuarnGame> settings;
    settings.Bet = 100;
    settings.SpecificGameSettings.Seats = 4;
    settings.SpecificGameSettings.DeckSize = 36;
    net::HttpResponse response =
        co_await SendRequest("/quarn/lobby/play", net::HttpContent{json::ToText(settings, json::RestRequests)});
    auto room = json::FromText<data::RoomConnectionData>(response.body, json::RestResponses);
    _table = &_scope->Make<service::TablePlayer<data::QuarnGame>>(_id, _token, *room);
    _table->thinkingTime = 2;
    co_await _table->hub.Start();
  }

  // There is no table until the service has answered with a room, and until then the player counts
  // as not in a game.
  bool IsInGame() const { return _table && _table->lastUpdate.IsInGame(); }

  // A request with content becomes a POST, one without a GET. The path is placed below /api/v1,
  // unlike the addresses of the hubs. The token is only known after SignIn, so other requests must
  // wait for it.
  core::Task<net::HttpResponse> SendRequest(std::string path, std::optional<net::HttpContent> content = {}) {
    return _http->Send({.url = _server + "/api/v1" + path,
                        .method = content ? "POST" : "GET",
                        .headers = {{"Authorization", "Bearer " + _token}, {"Quarn-Fingerprint", _number}},
                        .content = std::move(content)});
  }

 private:
  std::string _server;
  std::string _number;
  std::string _token;
  std::int64_t _id = 0;
  service::TablePlayer<data::QuarnGame>* _table = nullptr;
  core::Inject<core::Scope> _scope;
  core::Inject<net::HttpClient> _http;
};

/// A service with many players, who have all started the same activity.
class LoadTest {
 public:
  // Only starts the activities. They go on while RunUntil steps the loop, so a test has to call it
  // before it relies on any player.
  explicit LoadTest(core::Task<> (Player::*activity)()) {
    for (int i = 0; i < PlayerCount; ++i) {
      players.push_back(&_scope->Make<Player>(_service.Url(), i));
      Start((players.back()->*activity)());
    }
  }

  // Passes the real time since the last step, because timeouts and the players' thinking have to
  // keep pace with the service in its own process. The sleep keeps this loop from taking a whole
  // core.
  void RunUntil(const auto& isDone) {
    while (!isDone()) {
      double now = bench::ReadClockSeconds(CLOCK_MONOTONIC);
      _loop.Step(now - _lastFrameTime);
      _lastFrameTime = now;
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
  }

  /// Returns the fraction of its core that the service uses until `isDone` returns true. Passes it the time that has
  /// elapsed.
  double MeasureCpuFraction(const auto& isDone) {
    // The child's processor time is read before and after, and divided by the real time between: 2
    // s of work in 5 s give 0.4.
    double previousCpuSeconds = _service.GetCpuSeconds();
    double start = bench::ReadClockSeconds(CLOCK_MONOTONIC);
    auto elapsedSeconds = [start] { return bench::ReadClockSeconds(CLOCK_MONOTONIC) - start; };
    RunUntil([&] { return isDone(elapsedSeconds()); });
    return (_service.GetCpuSeconds() - previousCpuSeconds) / elapsedSeconds();
  }

  std::vector<Player*> players;

 private:
  // Raises the soft limit to the hard one before the fork. ServiceProcess can't be copied, so it
  // has to be returned as a temporary, which is built directly in `_service`.
  static bench::ServiceProcess StartService() {
    // Each connection needs a file descriptor. The service inherits the limit.
    rlimit files{};
    getrlimit(RLIMIT_NOFILE, &files);
    files.rlim_cur = files.rlim_max;
    setrlimit(RLIMIT_NOFILE, &files);
    return bench::ServiceProcess();
  }

  // Must stay the first of these members: it forks, so it has to come before the loop and the
  // network, and `_trusted` needs its certificate. It is also destroyed last, after the clients.
  bench::ServiceProcess _service = StartService();
  net::SelfSignedServer _trusted{"localhost", _service.Certificate()};
  core::Loop _loop;
  double _lastFrameTime = bench::ReadClockSeconds(CLOCK_MONOTONIC);
  core::Scope::Holder _scope = core::Scope::Create("measure", [this](core::Scope& scope) {
    net::RegisterNetwork(scope, {.timeoutSeconds = 60, .selfSignedServer = _trusted});
  });
};

const bench::Benchmark load("service-load-of-1000-players", "%-of-a-core", [] {
  LoadTest load(&Player::WatchTables);
  // Signing in and connecting are left out of the measurement, which begins when each player has
  // its list of rooms.
  load.RunUntil([&] { return std::ranges::all_of(load.players, &Player::isReady); });
  constexpr double SecondsBetweenRequests = 5;  // of one player
  std::vector<core::Task<net::HttpResponse>> calls;
  double cpuFraction = load.MeasureCpuFraction([&](double elapsedSeconds) {
    // Spreads the requests evenly: after 2.5 s, 2.5 * 1000 / 5 = 500 are due. A late step catches
    // up in the loop below. The minimum stops the sending at 1000, one for each player.
    double dueCalls = std::min(elapsedSeconds, MeasuredSeconds) * PlayerCount / SecondsBetweenRequests;
    while (static_cast<double>(calls.size()) < dueCalls) {
      calls.push_back(load.players[calls.size() % PlayerCount]->SendRequest("/auth/player"));
    }
    // Also waits for the last answers, so the measured time can be a little longer than 5 s, and
    // each Result below is ready to be read.
    return elapsedSeconds > MeasuredSeconds && std::ranges::all_of(calls, &core::Task<net::HttpResponse>::IsDone);
  });
  // A failed request may cost the service less work, so the load is only reported when all have
  // succeeded.
  if (!std::ranges::all_of(calls, [](auto& call) { return call.Result().status == 200; })) {
    throw std::runtime_error("Some requests to the service failed");
  }
  return cpuFraction * 100;
});

/// Estimates how many players at tables one core can serve.
const bench::Benchmark tables("service-players", "players", [] {
  LoadTest load(&Player::PlayCards);
  // Starts measuring with more than 900 players in a game, so a few who still wait for others
  // can't hold up the test.
  load.RunUntil([&] { return std::ranges::count_if(load.players, &Player::IsInGame) > PlayerCount * 0.9; });
  double cpuFraction =
      load.MeasureCpuFraction([](double elapsedSeconds) { return elapsedSeconds > 3 * MeasuredSeconds; });
  // Assumes that the load grows in step with the players: if 1000 of them use 0.25 of the core, it
  // can serve 4000.
  return PlayerCount / cpuFraction;
});

}  // namespace
