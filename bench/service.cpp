// What many players at once ask of the local service, which has one core for them.

#include "service/service.h"

#include <sched.h>
#include <sys/resource.h>
#include <unistd.h>

#include <csignal>
#include <thread>

#include "common/figure.h"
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

/// Runs the service in a process of its own, which tells its address. Never comes back.
void Serve(const std::filesystem::path& folder, const net::Identity& identity, int output) {
  cpu_set_t first;
  CPU_ZERO(&first);
  CPU_SET(0, &first);
  sched_setaffinity(0, sizeof first, &first);
  net::Server server(service::MakeRoutes(folder, false), identity);
  std::string url = server.Url("");
  if (write(output, url.data(), url.size()) > 0) {
    pause();
  }
  _exit(1);
}

const bench::Figure load("service-load-of-1000-players", "%-of-a-core", [] {
  rlimit files{};
  getrlimit(RLIMIT_NOFILE, &files);
  files.rlim_cur = files.rlim_max;
  setrlimit(RLIMIT_NOFILE, &files);
  std::filesystem::path folder = std::filesystem::temp_directory_path() / ("quarn-measure-" + std::to_string(getpid()));
  net::Identity identity = net::MakeIdentity();
  int pipes[2];
  char url[100] = "";
  pid_t process = pipe(pipes) == 0 ? fork() : -1;
  if (process == 0) {
    Serve(folder, identity, pipes[1]);
  }
  if (process < 0 || read(pipes[0], url, sizeof url - 1) <= 0) {
    throw std::runtime_error("The service does not start.");
  }
  net::TrustedHost trusted{"localhost", identity.certificate};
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
    players.push_back(&scope->Make<Player>(url, i));
    core::Start(players.back()->Enter());
  }
  runUntil([&] { return std::ranges::all_of(players, &Player::isReady); });

  clockid_t clock{};
  clock_getcpuclockid(process, &clock);
  double worked = bench::Now(clock);
  double start = bench::Now(CLOCK_MONOTONIC);
  std::vector<core::Task<net::HttpAnswer>> calls;  // each player asks for something every five seconds
  runUntil([&] {
    double passed = bench::Now(CLOCK_MONOTONIC) - start;
    while (static_cast<double>(calls.size()) < std::min(passed, Seconds) * Players / 5) {
      calls.push_back(players[calls.size() % Players]->Ask("/auth/player"));
    }
    return passed > Seconds && std::ranges::all_of(calls, &core::Task<net::HttpAnswer>::IsDone);
  });
  worked = bench::Now(clock) - worked;
  double passed = bench::Now(CLOCK_MONOTONIC) - start;
  kill(process, SIGKILL);
  std::filesystem::remove_all(folder);
  if (!std::ranges::all_of(calls, [](auto& call) { return call.Result().status == 200; })) {
    throw std::runtime_error("The service has not answered all calls.");
  }
  return worked / passed * 100;
});

}  // namespace
