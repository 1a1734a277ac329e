#include <csignal>

#include "data/client_settings.h"
#include "data/player.h"
#include "data/technical_works.h"
#include "engine/core/file.h"
#include "engine/core/random.h"
#include "service_test.h"

namespace service {

namespace {

using CallsTest = ServiceTest;

TEST_F(CallsTest, AreCheckedFirst) {
  EXPECT_EQ(Say("GET /api/v1/nowhere"), "404 ");
  EXPECT_EQ(Say("POST /api/v1/status"), "404 ");
  EXPECT_EQ(Say("GET /api/v1/clientConfigs/features"), "401 ");
  SignIn();
  EXPECT_EQ(Ask("GET /api/v1/clientConfigs/features").status, 200);
  EXPECT_EQ(Say("POST /api/v1/player/updateClientSettings?key=unity_sound", std::string(100'000, ' ')), "413 ");
  int count = 0;
  while (count < 100 && Ask("POST /api/v1/player/changeName?name=Ann").status == 200) {
    ++count;
  }
  EXPECT_LT(count, 100);
}

TEST_F(CallsTest, MisbehaveWhenTold) {
  const std::string path = "GET /api/v1/time/currentTime";
  Change(R"({"faults": [{"path": "/api/v1/time", "times": 2, "status": 503, "body": "<html>"}]})");
  EXPECT_EQ(Say(path), "503 <html>");
  EXPECT_EQ(Say("GET /api/v1/status"), "200 ");
  EXPECT_EQ(Say(path), "503 <html>");
  EXPECT_EQ(Ask(path).status, 200);
  Change(R"({"faults": [{"isCut": true}]})");
  EXPECT_EQ(Ask(path).failure, net::HttpFailure::Broken);
  Change(R"({"faults": [{"delay": 0.3}], "clockShift": -1000})");
  auto start = std::chrono::steady_clock::now();
  EXPECT_NEAR(Get<data::ServerTimeResponse>(path).Timestamp, time(nullptr) - 1000, 5);
  EXPECT_GE(std::chrono::steady_clock::now() - start, std::chrono::milliseconds(300));
  Change(R"({"faults": [], "works": {"message": "soon", "endDate": 5}})");
  EXPECT_EQ(Say("GET /api/v1/status"), R"(200 {"message":"soon","endDate":5})");
  EXPECT_EQ(Ask("POST /control/situation", R"({"faults": 1})").status, 400);

  server.emplace(MakeRoutes(folder / "other", false), identity);
  address = server->Url("");
  EXPECT_EQ(Say("GET /control/situation"), "404 ");
}

TEST_F(CallsTest, KeepSettingsAndSteps) {
  SignIn();
  EXPECT_EQ(
      Say("POST /api/v1/player/updateClientSettings?key=unity_sound", R"({"Key": "unity_sound", "soundVolume": 40})"),
      "200 ");
  EXPECT_EQ(Ask("POST /api/v1/player/updateClientSettings?key=unity", "{}").status, 400);
  using Settings = std::map<std::string, data::PlayerClientSettingsResponse>;
  auto settings = Get<Settings>("GET /api/v1/player/clientSettingsBatch?keys=unity_sound&keys=unity_game&");
  EXPECT_EQ(settings["unity_sound"].Data, R"({"Key":"unity_sound","soundVolume":40})");
  EXPECT_EQ(settings["unity_game"].Data, "");

  const std::string complete = "POST /api/v1/tutorial/completeStep?step=intro.";
  for (const char* step : {"lobby.play", "game.ready", "game.move", "game.reward", "lobby.leagues"}) {
    EXPECT_EQ(Say(complete + step), "200 ");
    EXPECT_EQ(Ask(complete + step).status, 400);
  }
  EXPECT_EQ(Get<data::CurrentPlayer>("GET /api/v1/auth/player").Chips, 5000);
  EXPECT_EQ(Say(complete + "lobby.complete"), "200 ");
  auto player = Get<data::CurrentPlayer>("GET /api/v1/auth/player");
  EXPECT_EQ(player.Chips, 5500);
  EXPECT_EQ(player.CompletedTutorialSteps.size(), 6);
}

/// The program in a process of its own, until it is killed.
class ServiceToKill {
 public:
  explicit ServiceToKill(const std::filesystem::path& folder)
      : _output(popen(("./local_service " + folder.string() + " --control & echo $!; wait").c_str(), "r")) {
    char line[100] = "";
    _id = std::atoi(fgets(line, sizeof line, _output));
    url = fgets(line, sizeof line, _output);
    url.pop_back();
  }

  ~ServiceToKill() {
    kill(_id, SIGKILL);
    pclose(_output);
  }

  std::string url;

 private:
  FILE* _output;
  int _id;
};

TEST_F(CallsTest, LoseNothingWhenTheServiceIsKilled) {
  clock.reset();
  core::WriteFile(folder / "killed/certificate.pem", identity.certificate);
  core::WriteFile(folder / "killed/key.pem", identity.key);
  core::Random random;
  std::map<std::string, data::CurrentPlayer> players;  // with what they have for certain
  int lost = 0;
  for (int round = 0; round < 3; ++round) {
    std::vector<core::Task<net::HttpAnswer>> calls;
    std::vector<std::int64_t> payments;
    {
      ServiceToKill program(folder / "killed");
      address = program.url;
      for (auto& [device, known] : players) {
        EXPECT_EQ(SignIn(device).PlayerId, known.Id);
        auto player = Get<data::CurrentPlayer>("GET /api/v1/auth/player");
        EXPECT_GE(player.Chips, known.Chips);
        known = player;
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
      int enough = random.Integer(0, 50);
      RunUntil([&] { return std::ranges::count_if(calls, &core::Task<net::HttpAnswer>::IsDone) > enough; });
      for (int i = 0; i < 50; ++i) {
        pay();  // most of these are under way when the program ends
      }
    }
    for (std::size_t i = 0; i < calls.size(); ++i) {
      if (Await(std::move(calls[i])).status == 200) {
        ++std::ranges::find(players, payments[i], [](const auto& player) { return player.second.Id; })->second.Chips;
      } else {
        ++lost;
      }
    }
  }
  EXPECT_GT(lost, 0);
}

}  // namespace

}  // namespace service
