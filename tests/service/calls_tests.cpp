/*
 * Tests the local service through its HTTP calls: validation, configured faults, stored settings
 * and tutorial steps, and survival of a kill. The tests share the fixture's address, token and
 * loop, and start with a server inside the test process. The last one instead runs the service as
 * a separate program, three times on one folder, and compares the balances it reports with those
 * the client knows to be confirmed.
 */
#include <csignal>
#include <thread>

#include "data/client_settings.h"
#include "data/configs.h"
#include "data/player.h"
#include "data/technical_works.h"
#include "engine/core/file.h"
#include "engine/core/random.h"
#include "engine/net/network.h"
#include "service_test.h"

namespace service {

namespace {

using CallsTest = ServiceTest;

TEST_F(CallsTest, AreValidated) {
  EXPECT_EQ(FetchText("GET /api/v1/nowhere"), "404 ");
  EXPECT_EQ(FetchText("POST /api/v1/status"), "404 ");
  // This must come before SignIn, as it checks that a known path without a token gives 401 and not
  // 404.
  EXPECT_EQ(FetchText("GET /api/v1/clientConfigs/features"), "401 ");
  SignIn();
  EXPECT_EQ(Fetch("GET /api/v1/clientConfigs/features").status, 200);
  EXPECT_EQ(FetchText("POST /api/v1/player/updateClientSettings?key=unity_sound", std::string(100'000, ' ')), "413 ");
  int count = 0;
  // The limit of 100 ends the loop even if no call is ever refused, and the check below then
  // fails.
  while (count < 100 && Fetch("POST /api/v1/player/changeName?name=Ann").status == 200) {
    ++count;
  }
  EXPECT_LT(count, 100);
}

TEST_F(CallsTest, FailAsConfigured) {
  const std::string path = "GET /api/v1/time/currentTime";
  // The fault is used up by two matching calls. The status call between them has another path, so
  // it passes and does not count, and the third call for the time succeeds.
  ConfigureService(R"({"faults": [{"path": "/api/v1/time", "times": 2, "status": 503, "body": "<html>"}]})");
  EXPECT_EQ(FetchText(path), "503 <html>");
  EXPECT_EQ(FetchText("GET /api/v1/status"), "200 ");
  EXPECT_EQ(FetchText(path), "503 <html>");
  EXPECT_EQ(Fetch(path).status, 200);
  ConfigureService(R"({"faults": [{"isCut": true}]})");
  EXPECT_EQ(Fetch(path).failure, net::HttpFailure::ConnectionFailed);
  ConfigureService(R"({"faults": [{"delay": 0.3}], "clockShift": -1000})");
  const core::System& system = core::System::Get();
  std::chrono::nanoseconds start = system.Uptime();
  // The tolerance of one second covers a second that ends between the reply and the reading of the
  // local clock.
  EXPECT_NEAR(Get<data::ServerTimeResponse>(path).Timestamp, system.UnixTime() / std::chrono::seconds(1) - 1000, 1);
  EXPECT_GE(system.Uptime() - start, std::chrono::milliseconds(300));
  ConfigureService(R"({"faults": [], "works": {"message": "soon", "endDate": 5}})");
  EXPECT_EQ(FetchText("GET /api/v1/status"), R"(200 {"message":"soon","endDate":5})");
  EXPECT_EQ(Fetch("POST /control/situation", R"({"faults": 1})").status, 400);

  // The old server is destroyed before the new one is built, so the address must be read again.
  // With false as the last argument, the control path must not exist.
  server.emplace(network, MakeRoutes(folder / "other", false));
  address = server->Url("");
  EXPECT_EQ(FetchText("GET /control/situation"), "404 ");
}

TEST_F(CallsTest, KeepAllFeaturesThatAreNotReplaced) {
  SignIn();
  ConfigureService(R"({"features": {"tableSettingsVariant": "WithModal"}})");
  EXPECT_TRUE(Get<data::FeaturesConfig>("GET /api/v1/clientConfigs/features").StableFeatures.ShowOffersInShop);
}

TEST_F(CallsTest, StoreSettingsAndTutorialSteps) {
  SignIn();
  EXPECT_EQ(FetchText("POST /api/v1/player/updateClientSettings?key=unity_sound",
                      R"({"Key": "unity_sound", "soundVolume": 40})"),
            "200 ");
  EXPECT_EQ(Fetch("POST /api/v1/player/updateClientSettings?key=unity", "{}").status, 400);
  using Settings = std::map<std::string, data::PlayerClientSettingsResponse>;
  auto settings = Get<Settings>("GET /api/v1/player/clientSettingsBatch?keys=unity_sound&keys=unity_game&");
  // The spaces that were sent are gone, so the text is expected to be parsed and written anew, not
  // echoed.
  EXPECT_EQ(settings["unity_sound"].Data, R"({"Key":"unity_sound","soundVolume":40})");
  EXPECT_EQ(settings["unity_game"].Data, "");

  const std::string complete = "POST /api/v1/tutorial/completeStep?step=intro.";
  for (const char* step : {"lobby.play", "game.ready", "game.move", "game.reward", "lobby.leagues"}) {
    // Each step counts once, and repeating it is an error. The first five leave 5000 chips, and
    // the sixth brings them to 5500.
    EXPECT_EQ(FetchText(complete + step), "200 ");
    EXPECT_EQ(Fetch(complete + step).status, 400);
  }
  EXPECT_EQ(Get<data::CurrentPlayer>("GET /api/v1/auth/player").Chips, 5000);
  EXPECT_EQ(FetchText(complete + "lobby.complete"), "200 ");
  auto player = Get<data::CurrentPlayer>("GET /api/v1/auth/player");
  EXPECT_EQ(player.Chips, 5500);
  EXPECT_EQ(player.CompletedTutorialSteps.size(), 6);
}

/// Runs the service in its own process. The destructor kills it.
class ServiceProcess {
 public:
  // The shell starts the service in the background and prints its process id, then waits for it.
  // The first line read is therefore the id of the service and not of the shell, and the second is
  // the address, with a line break that has to be removed.
  explicit ServiceProcess(const std::filesystem::path& folder)
      : _output(popen(("./local_service " + folder.string() + " --control & echo $!; wait").c_str(), "r")) {
    char line[100] = "";
    _pid = std::atoi(fgets(line, sizeof line, _output));
    url = fgets(line, sizeof line, _output);
    url.pop_back();
  }

  ~ServiceProcess() {
    // SIGKILL cannot be handled, so the service gets no chance to save anything. The shell's wait
    // then returns and pclose waits for the shell, so the process is gone before the next round
    // opens the same folder.
    kill(_pid, SIGKILL);
    pclose(_output);
  }

  std::string url;

 private:
  FILE* _output;
  int _pid;
};

TEST_F(CallsTest, LoseNothingWhenTheServiceIsKilled) {
  // The client accepts this certificate for localhost, and the service finds the same one with its
  // key in its folder.
  net::Identity identity = net::MakeIdentity();
  scope = core::Scope::Create("real network", [&](core::Scope& scope) {
    net::RegisterNetwork(scope, {.timeoutSeconds = 20, .selfSignedServer = {"localhost", identity.certificate}});
  });
  auto giveTimeToTheService = [] { std::this_thread::sleep_for(std::chrono::milliseconds(1)); };
  loop.Input.Add(std::make_shared<core::Gate>(), giveTimeToTheService);
  core::WriteFile(folder / "killed/certificate.pem", identity.certificate);
  core::WriteFile(folder / "killed/key.pem", identity.key);
  core::Random random;
  std::map<std::string, data::CurrentPlayer> players;  // with their confirmed balances
  int failedCalls = 0;
  for (int round = 0; round < 3; ++round) {
    // Calls and payments live outside the block of the process, so the results can be counted
    // after the kill. The player of calls[i] is payments[i].
    std::vector<core::Task<net::HttpResponse>> calls;
    std::vector<std::int64_t> payments;
    {
      ServiceProcess program(folder / "killed");
      address = program.url;
      for (auto& [device, lastKnown] : players) {
        EXPECT_EQ(SignIn(device).PlayerId, lastKnown.Id);
        auto player = Get<data::CurrentPlayer>("GET /api/v1/auth/player");
        // The balance may exceed the confirmed one, because a payment can be stored while its
        // reply is lost. The reported balance then becomes the new minimum.
        EXPECT_GE(player.Chips, lastKnown.Chips);
        lastKnown = player;
      }
      for (int i = 0; i < 5; ++i) {
        std::string device = std::to_string(round) + std::to_string(i);
        SignIn(device);
        players[device] = Get<data::CurrentPlayer>("GET /api/v1/auth/player");
      }
      auto pay = [&] {
        auto player = std::next(players.begin(), random.Integer(0, static_cast<int>(players.size())));
        payments.push_back(player->second.Id);
        calls.push_back(Send("POST /control/pay",
                             net::HttpContent{R"({"amount":1,"playerId":)" + std::to_string(payments.back()) + "}"}));
      };
      for (int i = 0; i < 50; ++i) {
        pay();
      }
      // More calls than this must finish before the next fifty are sent. At 49 that means all
      // fifty, so the upper bound has to be exclusive.
      int minFinished = random.Integer(0, 50);
      RunUntil([&] { return std::ranges::count_if(calls, &core::Task<net::HttpResponse>::IsDone) > minFinished; });
      for (int i = 0; i < 50; ++i) {
        pay();  // most of these are unfinished when the process is killed
      }
    }
    for (std::size_t i = 0; i < calls.size(); ++i) {
      // Only a reply with status 200 confirms a payment, so only then must the next process know
      // about it.
      if (Await(std::move(calls[i])).status == 200) {
        ++std::ranges::find(players, payments[i], [](const auto& player) { return player.second.Id; })->second.Chips;
      } else {
        ++failedCalls;
      }
    }
  }
  // Without a failed call the kill would have interrupted nothing, and the test would prove
  // little.
  EXPECT_GT(failedCalls, 0);
}

}  // namespace

}  // namespace service
