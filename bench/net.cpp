// Benchmarks of requests and hub messages, with a server in the same process.

#include <thread>

#include "common/benchmark.h"
#include "engine/net/hub.h"
#include "engine/net/network.h"
#include "service/server.h"

using namespace net;
using bench::Benchmark;

namespace {

// The sender and the waiting benchmark share this number. The benchmark waits for exactly this
// many updates, so both must keep using it.
constexpr int FloodSize = 200'000;

struct Update {
  std::int64_t PlayerId = 0;
  std::string Name;
  int Chips = 0;

  JSON(PlayerId, Name, Chips)
};

// The server and the client run in one process and read the same clock, so a time sent by one can
// be subtracted from a time read by the other.
double MonotonicSeconds() { return bench::ReadClockSeconds(CLOCK_MONOTONIC); }

/// Sends many updates at once, or a message with the current time.
void Serve(const std::shared_ptr<HubPeer>& peer, const HubMessage& message) {
  if (message.Target == "Flood") {
    for (int i = 0; i < FloodSize; ++i) {
      peer->Call("Update", Update{1234567890123, "Ann", 5000});
    }
  } else if (message.Target == "Time") {
    peer->Call("Time", MonotonicSeconds());
  }
}

/// A server, and a client that trusts it.
struct Net {
  /// Runs frames without a pause until `isDone` returns true.
  template <class Condition>
  void RunUntil(Condition isDone) {
    while (!isDone()) {
      loop.Step();
    }
  }

  // Runs the loop until the connection has started, so that a benchmark can send right after this
  // call.
  HubConnection& Connect() {
    auto& hub = scope->Make<HubConnection>(settings);
    core::Task<std::string> start = hub.Start();
    RunUntil([&] { return start.IsDone(); });
    return hub;
  }

  // The order of the members matters, because they are initialised from top to bottom: the server
  // and the trusted certificate need the identity, the settings need the server's URL, and the
  // scope registers the network with `trusted`. They are destroyed the other way round, so the
  // scope goes before the loop and the server.
  Identity identity = MakeIdentity();
  SelfSignedServer trusted{"localhost", identity.certificate};
  Server server{{.handlers = {{"/", [](const HttpRequest&) { return Reply{.body = R"({"chips": 1000})"}; }}},
                 .hubs = {{"/hub", {.onMessage = Serve}}}},
                identity};
  HubSettings settings{.url = server.Url("/hub")};
  core::Loop loop;
  core::Scope::Holder scope = core::Scope::Create(
      "measure", [this](core::Scope& scope) { RegisterNetwork(scope, {.selfSignedServer = trusted}); });
};

const Benchmark request("http-request-on-main-thread", "us", [] {
  constexpr int Rounds = 100;
  constexpr int ConcurrentRequests = 20;
  Net net;
  auto& client = net.scope->Get<HttpClient>();
  double cpuSeconds = 0;
  // Only the sending and the loop steps lie between two readings of the clock. The sleep is
  // outside, and so is the wait for the answers.
  for (int round = 0; round < Rounds; ++round) {
    double sendStart = bench::ReadClockSeconds();
    std::vector<core::Task<HttpResponse>> tasks;
    for (int i = 0; i < ConcurrentRequests; ++i) {
      tasks.push_back(client.Send({.url = net.server.Url("/"), .headers = {{"Authorization", "Bearer secret"}}}));
    }
    cpuSeconds += bench::ReadClockSeconds() - sendStart;
    // A round ends when all its requests are done, so no more than 20 are ever under way.
    while (!std::ranges::all_of(tasks, &core::Task<HttpResponse>::IsDone)) {
      double start = bench::ReadClockSeconds();
      net.loop.Step();
      cpuSeconds += bench::ReadClockSeconds() - start;
      std::this_thread::sleep_for(std::chrono::milliseconds(5));
    }
  }
  // There are 100 * 20 = 2000 requests, so a total of 0.1 s would be 50 us for each.
  return cpuSeconds / Rounds / ConcurrentRequests;
});

const Benchmark event("hub-event", "us", [] {
  Net net;
  HubConnection& hub = net.Connect();
  std::vector<double> times;
  // The server reads the clock when it handles the request, so this is the delay of the way back
  // only.
  hub.On("Time", &hub, [&](double sendTime) { times.push_back(MonotonicSeconds() - sendTime); });
  while (times.size() < 1000) {
    std::size_t previousCount = times.size();
    hub.Send("Time");
    // The next message is sent only after the previous answer has arrived, so answers never queue
    // behind each other.
    net.RunUntil([&] { return times.size() > previousCount; });
  }
  return bench::Percentile(times);
});

const Benchmark flood("hub-messages", "a-second", [] {
  Net net;
  HubConnection& hub = net.Connect();
  int receivedUpdates = 0;
  hub.On("Update", &hub, [&](const Update&) { ++receivedUpdates; });
  // The clock starts before the request, so its way to the server counts as well. If all updates
  // arrive within 0.5 s, the result is 400000.
  double start = MonotonicSeconds();
  hub.Send("Flood");
  net.RunUntil([&] { return receivedUpdates == FloodSize; });
  return FloodSize / (MonotonicSeconds() - start);
});

}  // namespace
