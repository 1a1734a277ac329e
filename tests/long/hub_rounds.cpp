// Plays faults of the hubs against the client, round by round: hub_rounds [ROUNDS]

#include <sanitizer/allocator_interface.h>

#include <iostream>
#include <thread>

#include "app/app_test.h"
#include "engine/core/random.h"
#include "lobby/lobby_screen.h"
#include "net/hubs/game_socket_service.h"
#include "net/hubs/social_socket_service.h"
#include "net/rest/methods/auth_server_methods.h"

namespace client {

namespace {

int rounds = 30;

/// A player in the lobby, whose hubs call "Count" with one number after the other.
class HubRounds : public AppTest {
 protected:
  struct Listener {
    SocketServiceBase* hub;
    std::vector<int> heard{};
    int losses = 0;
  };

  struct Fault {
    const char* name;
    std::function<void()> happen;
    bool isLoss = true;  // the connections end
  };

  HubRounds() {
    width = 270;  // so that drawing takes no time
    height = 480;
  }
  ~HubRounds() override { End(); }

  template <class T>
  T& Get() {
    return app->GetStage().Root().FindBelow<LobbyScreen>()->Home()->Get<T>();
  }

  void Listen(Listener& listener) {
    SocketServiceBase* hub = listener.hub;
    hub->On("Count", hub, [this, &listener](int number) {
      EXPECT_EQ(std::this_thread::get_id(), _mainThread);
      listener.heard.push_back(number);
    });
    hub->SocketReconnecting.Add(hub, [&listener] { ++listener.losses; });
    hub->SocketClosed.Add(hub, [&listener] { ++listener.losses; });
  }

  bool WaitUntil(const std::function<bool()>& isDone) {
    auto end = std::chrono::steady_clock::now() + std::chrono::seconds(40);
    while (!isDone() && std::chrono::steady_clock::now() < end) {
      visitor->Wait(1 / 60.0);
    }
    return isDone();
  }

  void Act(const std::string& method) { Control("hub", R"({"hub":"/","method":")" + method + "\"}"); }

  void Refuse(int status, double delay = 0) {
    Change(R"({"faults":[{"path":"/quarn/lobbySocket","times":2,"status":)" + std::to_string(status) +
           R"(},{"path":"/socialSocket","times":1,"delay":)" + std::to_string(delay) + "}]}");
    Act("drop");
  }

  void Go(const std::string& host) {
    Get<LobbySocketService>().SetConnectionHost(host);
    Get<SocialSocketService>().SetConnectionHost(host);
  }

  void LookAway() {
    app->OnFocus(false);
    Act("drop");
    visitor->Wait(_random.Number(0, 5));
    app->OnFocus(true);
  }

  std::vector<Fault> MakeFaults() {
    std::string host = server->Url("").substr(std::string("https://").size());
    return {
        {"a dropped line", [this] { Act("drop"); }},
        {"a farewell", [this] { Act("close"); }},
        {"silence", [this] { Act("hush"); }},
        {"half a message", [this] { Control("hub", R"({"hub":"/","text":"{\"type\":\u001e"})"); }, false},
        {"a refused handshake", [this] { Refuse(503); }},
        {"a refused token", [this] { Refuse(401); }},
        {"a late handshake", [this] { Refuse(503, 1); }},
        {"no focus", [this] { LookAway(); }},
        {"another host", [this, host] { Go(host); }},
        {"a dead host",
         [this, host] {
           Go("localhost:1");
           visitor->Wait(_random.Number(0, 3));
           Go(host);
         }},
    };
  }

  /// The bytes in use when all that the client has asked after a break is long past. How many connections that took is
  /// up to chance, and each has 300 KB: they are too old to be used again by now, so one call closes them.
  std::size_t Measure() {
    constexpr double Frame = 0.1;
    constexpr double SecondsOfConnection = 130;
    for (double passed = 0; passed < SecondsOfConnection; passed += Frame) {
      app->Step(Frame);
    }
    auto call = Get<AuthServerMethods>().GetCurrentPlayer();
    WaitUntil([&] { return call.IsDone(); });
    app->OnUncovered();  // as the graphics driver keeps what the last frames took, these are drawn whole
    visitor->Wait(0.1);
    return __sanitizer_get_current_allocated_bytes();
  }

  /// Where the client still waits.
  static std::string Places() {
    std::string places;
    for (const std::source_location& place : Loop::Current().Unfinished()) {
      places += std::string(place.function_name()) + "\n";
    }
    return places;
  }

  std::vector<Listener> listeners;

  const std::thread::id _mainThread = std::this_thread::get_id();
  Random _random;
};

TEST_F(HubRounds, EndWithTheRightHubsConnectedAndNothingLostOrLeft) {
  Change(R"({"tokenLifetime":5,"tableChanges":0})");  // tokens expire between the rounds
  Start().WaitFor("Player");
  listeners = {{&Get<LobbySocketService>()}, {&Get<SocialSocketService>()}};
  for (Listener& listener : listeners) {
    Listen(listener);
  }
  auto areConnected = [&] {
    return std::ranges::all_of(listeners, [](auto& each) { return each.hub->IsConnected(); });
  };
  ASSERT_TRUE(WaitUntil(areConnected));

  const std::vector<Fault> faults = MakeFaults();
  const int warmUp = static_cast<int>(faults.size());  // each happens once, until all that is kept is there
  int living = 0;
  std::size_t unfinished = 0;
  std::size_t memory = 0;
  for (int round = 0, number = 0; round < rounds && !HasFailure(); ++round) {
    if (round == warmUp) {
      memory = Measure();
      living = Scope::Living();
      unfinished = Loop::Current().Unfinished().size();
    }
    const Fault& fault = faults[static_cast<std::size_t>(round < warmUp ? round : _random.Integer(0, warmUp))];
    std::cout << fault.name << std::endl;
    SCOPED_TRACE("round " + std::to_string(round) + ": " + fault.name);
    for (Listener& listener : listeners) {
      listener.losses = 0;
    }
    fault.happen();
    ASSERT_TRUE(WaitUntil([&] {
      return areConnected() &&
             (!fault.isLoss || std::ranges::all_of(listeners, [](auto& each) { return each.losses > 0; }));
    }));
    std::vector<int> told;
    for (int i = 0; i < 3; ++i) {
      told.push_back(++number);
      Control("hub", R"({"hub":"/","method":"Count","arguments":[)" + std::to_string(number) + "]}");
    }
    WaitUntil([&] { return std::ranges::all_of(listeners, [&](auto& each) { return each.heard.size() >= 3; }); });
    visitor->Wait(0.2);  // in which something could come twice
    for (Listener& listener : listeners) {
      EXPECT_EQ(std::exchange(listener.heard, {}), told) << listener.hub->SocketType();
      EXPECT_TRUE(listener.hub->IsConnected());
    }
    EXPECT_TRUE(Get<GameSocketService>().IsDisconnected());
  }
  if (rounds > warmUp + 1 && !HasFailure()) {
    EXPECT_LT(Measure(), memory + memory / 100);
    constexpr int Passing = 5;  // popups and timers on their way; what is lost grows with the rounds
    WaitUntil([&] { return Loop::Current().Unfinished().size() <= unfinished + Passing; });
    EXPECT_LE(Scope::Living(), living + Passing);
    EXPECT_LE(Loop::Current().Unfinished().size(), unfinished + Passing) << Places();
  }
}

}  // namespace

}  // namespace client

int main(int count, char** arguments) {
  testing::InitGoogleTest(&count, arguments);
  if (count > 1) {
    client::rounds = std::stoi(arguments[1]);
  }
  return RUN_ALL_TESTS();
}
