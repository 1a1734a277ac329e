// What many players at once ask of the local service, which has one core for them.

#include <sys/resource.h>

#include <thread>

#include "common/figure.h"
#include "common/service_process.h"
#include "data/sign_in.h"
#include "engine/net/http.h"
#include "engine/net/hub.h"

namespace {

constexpr int Players = 1000;
constexpr double Seconds = 5;

core::Task<std::string> Give(std::string token) { co_return token; }

/// Signs in as the client does, and then looks at the live tables.
class Player : public core::View {
 public:
  Player(std::string server, int number) : _server(std::move(server)), _number(std::to_string(number)) {}

  bool isReady = false;

  core::Task<> Enter() {
    data::AuthSignInRequest request{"fingerprint", _number};
    net::HttpAnswer answer = co_await Ask("/auth/signIn", net::HttpContent{json::ToText(request, json::RestBodies)});
    _token = json::FromText<data::TokenResponse>(answer.body, json::RestAnswers)->Token;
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
  core::Inject<core::Scope> _scope;
  core::Inject<net::HttpClient> _http;
};

const bench::Figure load("service-load-of-1000-players", "%-of-a-core", [] {
  rlimit files{};
  getrlimit(RLIMIT_NOFILE, &files);
  files.rlim_cur = files.rlim_max;
  setrlimit(RLIMIT_NOFILE, &files);
  bench::ServiceProcess service;
  net::TrustedHost trusted{"localhost", service.Certificate()};
  core::Loop loop;
  auto scope = core::Scope::Create("measure", [&](core::Scope& scope) {
    scope.Singleton<net::HttpClient>(net::HttpSettings{.connectTimeout = 60, .timeout = 60, .trusted = trusted});
    scope.Singleton<net::HubThread>(trusted);
  });
  auto runUntil = [&](const auto& isDone) {
    while (!isDone()) {
      loop.Step();
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
  };

  std::vector<Player*> players;
  for (int i = 0; i < Players; ++i) {
    players.push_back(&scope->Make<Player>(service.Url(), i));
    core::Start(players.back()->Enter());
  }
  runUntil([&] { return std::ranges::all_of(players, &Player::isReady); });

  double worked = service.Worked();
  double start = bench::Now(CLOCK_MONOTONIC);
  std::vector<core::Task<net::HttpAnswer>> calls;  // each player asks for something every five seconds
  runUntil([&] {
    double passed = bench::Now(CLOCK_MONOTONIC) - start;
    while (static_cast<double>(calls.size()) < std::min(passed, Seconds) * Players / 5) {
      calls.push_back(players[calls.size() % Players]->Ask("/auth/player"));
    }
    return passed > Seconds && std::ranges::all_of(calls, &core::Task<net::HttpAnswer>::IsDone);
  });
  worked = service.Worked() - worked;
  double passed = bench::Now(CLOCK_MONOTONIC) - start;
  if (!std::ranges::all_of(calls, [](auto& call) { return call.Result().status == 200; })) {
    throw std::runtime_error("The service has not answered all calls.");
  }
  return worked / passed * 100;
});

}  // namespace
