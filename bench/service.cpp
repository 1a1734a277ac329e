// What many players at once ask of the local service, which has one core for them.

#include <sys/resource.h>

#include <thread>

#include "common/figure.h"
#include "common/service_process.h"
#include "data/sign_in.h"
#include "engine/net/http.h"
#include "engine/net/hub.h"
#include "tests/service/table_player.h"

namespace {

constexpr int Players = 1000;
constexpr double Seconds = 5;

core::Task<std::string> Give(std::string token) { co_return token; }

/// Signs in as the client does, and then looks at the live tables.
class Player : public core::View {
 public:
  Player(std::string server, int number) : _server(std::move(server)), _number(std::to_string(number)) {}

  bool isReady = false;

  core::Task<> SignIn() {
    data::AuthSignInRequest request{"fingerprint", _number};
    net::HttpAnswer answer = co_await Ask("/auth/signIn", net::HttpContent{json::ToText(request, json::RestBodies)});
    auto tokens = json::FromText<data::TokenResponse>(answer.body, json::RestAnswers);
    _id = tokens->PlayerId;
    _token = tokens->Token;
  }

  core::Task<> LookAtTables() {
    co_await SignIn();
    for (const char* path : {"/socialSocket", "/quarn/lobbySocket"}) {
      auto& hub = _scope->Make<net::HubConnection>(net::HubSettings{
          .url = _server + path, .getToken = [token = _token] { return Give(token); }, .connectTimeout = 60});
      hub.On("Lobby_RoomsFullState", this, [this](const json::Raw&) { isReady = true; });
      for (const char* event : {"Lobby_RoomUpdate", "Lobby_RoomUpdates", "Lobby_RoomRemoved"}) {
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
    net::HttpAnswer answer =
        co_await Ask("/quarn/lobby/play", net::HttpContent{json::ToText(settings, json::RestBodies)});
    auto room = json::FromText<data::RoomConnectionData>(answer.body, json::RestAnswers);
    _table = &_scope->Make<service::TablePlayer<data::QuarnGame>>(_id, _token, *room);
    _table->thinkingTime = 2;
    co_await _table->hub.Start();
  }

  bool IsInGame() const { return _table && _table->last.IsInGame(); }

  core::Task<net::HttpAnswer> Ask(std::string path, std::optional<net::HttpContent> content = {}) {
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

/// A service with players who have all begun to do something.
class Load {
 public:
  explicit Load(core::Task<> (Player::*begin)()) {
    for (int i = 0; i < Players; ++i) {
      players.push_back(&_scope->Make<Player>(_service.Url(), i));
      Start((players.back()->*begin)());
    }
  }

  void RunUntil(const auto& isDone) {
    while (!isDone()) {
      double now = bench::Now(CLOCK_MONOTONIC);
      _loop.Step(now - std::exchange(_lastFrame, now));
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
  }

  /// The part of its core that the service needs until something is done.
  double Measure(const auto& isDone) {
    double worked = _service.Worked();
    double start = bench::Now(CLOCK_MONOTONIC);
    RunUntil([&] { return isDone(bench::Now(CLOCK_MONOTONIC) - start); });
    return (_service.Worked() - worked) / (bench::Now(CLOCK_MONOTONIC) - start);
  }

  std::vector<Player*> players;

 private:
  static void AllowManyFiles() {
    rlimit files{};
    getrlimit(RLIMIT_NOFILE, &files);
    files.rlim_cur = files.rlim_max;
    setrlimit(RLIMIT_NOFILE, &files);
  }

  bench::ServiceProcess _service = (AllowManyFiles(), bench::ServiceProcess());
  net::TrustedHost _trusted{"localhost", _service.Certificate()};
  core::Loop _loop;
  double _lastFrame = bench::Now(CLOCK_MONOTONIC);
  core::Scope::Holder _scope = core::Scope::Create("measure", [this](core::Scope& scope) {
    scope.Singleton<net::HttpClient>(net::HttpSettings{.timeout = 60, .trusted = _trusted});
    scope.Singleton<net::HubThread>(_trusted);
  });
};

const bench::Figure load("service-load-of-1000-players", "%-of-a-core", [] {
  Load load(&Player::LookAtTables);
  load.RunUntil([&] { return std::ranges::all_of(load.players, &Player::isReady); });
  std::vector<core::Task<net::HttpAnswer>> calls;  // each player asks for something every five seconds
  double part = load.Measure([&](double passed) {
    while (static_cast<double>(calls.size()) < std::min(passed, Seconds) * Players / 5) {
      calls.push_back(load.players[calls.size() % Players]->Ask("/auth/player"));
    }
    return passed > Seconds && std::ranges::all_of(calls, &core::Task<net::HttpAnswer>::IsDone);
  });
  if (!std::ranges::all_of(calls, [](auto& call) { return call.Result().status == 200; })) {
    throw std::runtime_error("The service has not answered all calls.");
  }
  return part * 100;
});

/// How many players at tables one core can carry, by what a thousand need.
const bench::Figure tables("service-players", "players", [] {
  Load load(&Player::PlayCards);
  load.RunUntil([&] { return std::ranges::count_if(load.players, &Player::IsInGame) > Players * 0.9; });
  return Players / load.Measure([](double passed) { return passed > 3 * Seconds; });
});

}  // namespace
