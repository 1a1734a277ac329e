// Injects random faults into the hub connections. Usage: hub_faults [ROUNDS]

#include <sanitizer/allocator_interface.h>

#include <iostream>

#include "app/app_test.h"
#include "engine/core/random.h"
#include "lobby/lobby_screen.h"
#include "net/hubs/game_socket_service.h"
#include "net/hubs/social_socket_service.h"

namespace client {

namespace {

int rounds = 30;

/// A client in the lobby. The service calls "Count" with consecutive numbers on its hubs.
class HubFaults : public AppTest {
 protected:
  struct Listener {
    SocketServiceBase* hub;
    std::vector<int> receivedNumbers{};
    int disconnectCount = 0;
  };

  struct Fault {
    const char* name;
    std::function<void()> trigger;
    // If false, the round doesn't wait for a disconnect, since the hubs may stay connected
    // throughout.
    bool breaksConnection = true;
  };

  HubFaults() {
    width = 270;  // small, so that drawing is fast
    height = 480;
  }
  ~HubFaults() override { End(); }

  template <class T>
  T& Get() {
    return app->GetStage().Root().FindInTree<LobbyScreen>()->GetScope()->Get<T>();
  }

  // The handlers keep a reference to the listener, so it must not move or be destroyed while the
  // hub can still call them. Reconnecting and closing both count, because a fault may lead to
  // either.
  void Listen(Listener& listener) {
    SocketServiceBase* hub = listener.hub;
    hub->On("Count", hub, [&listener](int number) { listener.receivedNumbers.push_back(number); });
    hub->SocketReconnecting.Add(hub, [&listener] { ++listener.disconnectCount; });
    hub->SocketClosed.Add(hub, [&listener] { ++listener.disconnectCount; });
  }

  // Gives up after 40 seconds. The condition is evaluated once more at the end, so the result is
  // its latest state.
  bool WaitUntil(const std::function<bool()>& isDone) {
    auto end = System::Get().Uptime() + std::chrono::seconds(40);
    while (!isDone() && System::Get().Uptime() < end) {
      driver->Wait(1 / 60.0);
    }
    return isDone();
  }

  void ControlHubs(const std::string& method) { Control("hub", R"({"hub":"/","method":")" + method + "\"}"); }

  // The faults are configured before the connections are dropped, otherwise a quick reconnect
  // could get through first. Only the lobby socket gets the status, for two requests; the social
  // socket gets just the delay, for one.
  void RejectReconnect(int status, double delay = 0) {
    ConfigureService(R"({"faults":[{"path":"/quarn/lobbySocket","times":2,"status":)" + std::to_string(status) +
                     R"(},{"path":"/socialSocket","times":1,"delay":)" + std::to_string(delay) + "}]}");
    ControlHubs("drop");
  }

  void ConnectToHost(const std::string& host) {
    Get<LobbySocketService>().SetConnectionHost(host);
    Get<SocialSocketService>().SetConnectionHost(host);
  }

  void LoseFocus() {
    app->OnFocus(false);
    ControlHubs("drop");
    driver->Wait(_random.Number(0, 5));
    app->OnFocus(true);
  }

  // The faults outlive this method, so they capture `host` by value. The service's URL loses its
  // scheme, because SetConnectionHost() is given only host and port, as in "localhost:1".
  std::vector<Fault> MakeFaults() {
    std::string host = server->Url("").substr(std::string("https://").size());
    return {
        {"a dropped connection", [this] { ControlHubs("drop"); }},
        {"a closed connection", [this] { ControlHubs("close"); }},
        {"a silent connection", [this] { ControlHubs("hush"); }},
        {"half a message", [this] { Control("hub", R"({"hub":"/","text":"{\"type\":\u001e"})"); }, false},
        {"a rejected handshake", [this] { RejectReconnect(503); }},
        {"a rejected token", [this] { RejectReconnect(401); }},
        {"a late handshake", [this] { RejectReconnect(503, 1); }},
        {"lost focus", [this] { LoseFocus(); }},
        {"another host", [this, host] { ConnectToHost(host); }},
        {"an unreachable host",
         [this, host] {
           // The random pause lets the return to the working host interrupt the failing attempts
           // at different moments.
           ConnectToHost("localhost:1");
           driver->Wait(_random.Number(0, 3));
           ConnectToHost(host);
         }},
    };
  }

  /// Returns the allocated memory once all requests that follow a reconnect are done.
  std::size_t MeasureMemory() {
    driver->Wait(10);
    app->OnExposed();  // draws whole frames, because the graphics driver keeps memory for the last ones
    driver->Wait(0.1);
    return __sanitizer_get_current_allocated_bytes();
  }

  static std::string ListUnfinishedCoroutines() {
    std::string names;
    for (const std::source_location& location : Loop::Current().UnfinishedCoroutines()) {
      names += std::string(location.function_name()) + "\n";
    }
    return names;
  }

  // A member rather than a local variable of the test, because the hubs' handlers refer to its
  // elements. The destructor calls End() before the members are destroyed, so the elements still
  // exist at that time.
  std::vector<Listener> listeners;

  Random _random;
};

TEST_F(HubFaults, EndInAReconnectWithoutLossOrLeaks) {
  ConfigureService(R"({"tokenLifetime":5,"tableChanges":0})");  // tokens expire between the rounds
  Start().WaitFor("Player");
  // The list is complete before Listen() takes references to its elements. Adding one later could
  // move them.
  listeners = {{&Get<LobbySocketService>()}, {&Get<SocialSocketService>()}};
  for (Listener& listener : listeners) {
    Listen(listener);
  }
  auto areConnected = [&] {
    return std::ranges::all_of(listeners, [](auto& each) { return each.hub->IsConnected(); });
  };
  ASSERT_TRUE(WaitUntil(areConnected));

  const std::vector<Fault> faults = MakeFaults();
  // There are ten faults, so rounds 0 to 9 go through them in order and later rounds pick one at
  // random.
  const int warmUpRounds = static_cast<int>(faults.size());  // each fault once, so that all caches are filled
  int liveScopeCount = 0;
  std::size_t unfinishedCount = 0;
  std::size_t memory = 0;
  // `number` continues across rounds: the first sends 1, 2, 3 and the second 4, 5, 6. A message
  // that arrives a round late therefore can't pass for a new one.
  for (int round = 0, number = 0; round < rounds && !HasFailure(); ++round) {
    if (round == warmUpRounds) {
      memory = MeasureMemory();
      liveScopeCount = Scope::LiveCount();
      unfinishedCount = Loop::Current().UnfinishedCoroutines().size();
    }
    const Fault& fault =
        faults[static_cast<std::size_t>(round < warmUpRounds ? round : _random.Integer(0, warmUpRounds))];
    std::cout << fault.name << std::endl;
    SCOPED_TRACE("round " + std::to_string(round) + ": " + fault.name);
    // Must happen before the trigger, because some faults wait inside it and the disconnect may be
    // counted there.
    for (Listener& listener : listeners) {
      listener.disconnectCount = 0;
    }
    fault.trigger();
    // Being connected isn't enough, as the hubs may not have noticed the fault yet. Each must have
    // lost its connection at least once and be connected again.
    ASSERT_TRUE(WaitUntil([&] {
      return areConnected() && (!fault.breaksConnection ||
                                std::ranges::all_of(listeners, [](auto& each) { return each.disconnectCount > 0; }));
    }));
    std::vector<int> sentNumbers;
    for (int i = 0; i < 3; ++i) {
      sentNumbers.push_back(++number);
      Control("hub", R"({"hub":"/","method":"Count","arguments":[)" + std::to_string(number) + "]}");
    }
    // The result is ignored, because the comparison below fails anyway and shows which numbers are
    // missing.
    WaitUntil(
        [&] { return std::ranges::all_of(listeners, [&](auto& each) { return each.receivedNumbers.size() >= 3; }); });
    driver->Wait(0.2);  // in case a message arrives twice
    for (Listener& listener : listeners) {
      // Equality covers loss, duplicates and order at once. The exchange also empties the list for
      // the next round.
      EXPECT_EQ(std::exchange(listener.receivedNumbers, {}), sentNumbers) << listener.hub->SocketType();
      EXPECT_TRUE(listener.hub->IsConnected());
    }
    EXPECT_TRUE(Get<GameSocketService>().IsDisconnected());
  }
  // Needs at least 12 rounds, so that two or more follow the baseline taken at the start of round
  // 10.
  if (rounds > warmUpRounds + 1 && !HasFailure()) {
    // Allows growth of just under one percent: a baseline of 50,000,000 bytes must stay below
    // 50,500,000.
    EXPECT_LT(MeasureMemory(), memory + memory / 100);
    constexpr int Tolerance = 5;  // for open popups and timers; leaks would grow with each round
    WaitUntil([&] { return Loop::Current().UnfinishedCoroutines().size() <= unfinishedCount + Tolerance; });
    EXPECT_LE(Scope::LiveCount(), liveScopeCount + Tolerance);
    EXPECT_LE(Loop::Current().UnfinishedCoroutines().size(), unfinishedCount + Tolerance) << ListUnfinishedCoroutines();
  }
}

}  // namespace

}  // namespace client

int main(int count, char** arguments) {
  testing::InitGoogleTest(&count, arguments);
  // InitGoogleTest() has already removed its own flags, so the first argument left is the number
  // of rounds.
  if (count > 1) {
    client::rounds = std::stoi(arguments[1]);
  }
  return RUN_ALL_TESTS();
}
