// What requests and messages cost, with a server in the same process.

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <ctime>
#include <thread>
#include <vector>

#include "engine/net/http.h"
#include "engine/net/hub.h"
#include "service/server.h"

using namespace net;

namespace {

constexpr int FloodSize = 200'000;

struct Update {
  std::int64_t PlayerId = 0;
  std::string Name;
  int Chips = 0;

  JSON(PlayerId, Name, Chips)
};

double Now(clockid_t clock) {
  timespec time;
  clock_gettime(clock, &time);
  return time.tv_sec + time.tv_nsec * 1e-9;
}

void Print(const char* name, double value, const char* unit) { std::printf("%-32s %9.1f %s\n", name, value, unit); }

/// Sends a flood of updates, or one with the time at which it leaves.
void Serve(const std::shared_ptr<HubPeer>& peer, const HubMessage& message) {
  if (message.Target == "Flood") {
    for (int i = 0; i < FloodSize; ++i) {
      peer->Call("Update", Update{1234567890123, "Ann", 5000});
    }
  } else if (message.Target == "Time") {
    peer->Call("Time", Now(CLOCK_MONOTONIC));
  }
}

/// Runs frames without a pause until `isDone`.
template <class Condition>
void RunUntil(Condition isDone) {
  while (!isDone()) {
    core::Loop::Current().Step();
  }
}

void MeasureRequests(HttpClient& client, const Server& server) {
  constexpr int Rounds = 200;
  constexpr int AtOnce = 20;
  double worked = 0;
  for (int round = 0; round < Rounds; ++round) {
    std::vector<core::Task<HttpAnswer>> tasks;
    while (tasks.empty() || !std::ranges::all_of(tasks, &core::Task<HttpAnswer>::IsDone)) {
      double start = Now(CLOCK_THREAD_CPUTIME_ID);
      while (tasks.size() < AtOnce) {
        tasks.push_back(client.Send({.url = server.Url("/"), .headers = {{"Authorization", "Bearer secret"}}}));
      }
      core::Loop::Current().Step();
      worked += Now(CLOCK_THREAD_CPUTIME_ID) - start;
      std::this_thread::sleep_for(std::chrono::milliseconds(5));
    }
  }
  Print("http-main-thread", worked / Rounds / AtOnce * 1e6, "us a request");
}

void MeasureLatency(HubConnection& hub) {
  std::vector<double> times;
  hub.On("Time", &hub, [&](double sent) { times.push_back(Now(CLOCK_MONOTONIC) - sent); });
  while (times.size() < 1000) {
    hub.Send("Time");
    RunUntil([&, count = times.size()] { return times.size() > count; });
  }
  std::ranges::sort(times);
  Print("hub-event", times[500] * 1e6, "us from server to handler, median");
  Print("hub-event-99", times[990] * 1e6, "us");
}

void MeasureFlood(HubConnection& hub) {
  int count = 0;
  hub.On("Update", &hub, [&](const Update& update) { count += update.Chips == 5000; });
  double start = Now(CLOCK_MONOTONIC);
  double longest = 0;
  hub.Send("Flood");
  RunUntil([&, last = start]() mutable {
    longest = std::max(longest, Now(CLOCK_MONOTONIC) - last);
    last = Now(CLOCK_MONOTONIC);
    return count == FloodSize;
  });
  Print("hub-messages", FloodSize / (Now(CLOCK_MONOTONIC) - start), "a second");
  Print("hub-flood-frame", longest * 1e3, "ms, the longest frame of a flood");
}

void MeasureConnections(core::Scope& scope, const HubSettings& settings) {
  constexpr int Count = 1000;
  std::vector<core::Task<std::string>> tasks;
  double start = Now(CLOCK_MONOTONIC);
  for (int i = 0; i < Count; ++i) {
    tasks.push_back(scope.Make<HubConnection>(settings).Start());
  }
  RunUntil([&] { return std::ranges::all_of(tasks, &core::Task<std::string>::IsDone); });
  Print("hub-connections", Count / (Now(CLOCK_MONOTONIC) - start), "opened a second, 1000 at once");
}

}  // namespace

int main() {
  Identity identity = MakeIdentity();
  TrustedHost trusted{"localhost", identity.certificate};
  Server server({.answers = {{"/", [](const HttpRequest&) { return Reply{.body = R"({"chips": 1000})"}; }}},
                 .hubs = {{"/hub", {.hear = Serve}}}},
                identity);
  core::Loop loop;
  auto scope = core::Scope::Create("measure", [&](core::Scope& scope) {
    scope.Singleton<HttpClient>(HttpSettings{.trusted = trusted});
    scope.Singleton<HubThread>(trusted);
  });
  HubSettings settings{.url = server.Url("/hub")};
  auto& hub = scope->Make<HubConnection>(settings);
  core::Task<std::string> start = hub.Start();
  RunUntil([&] { return start.IsDone(); });
  MeasureRequests(scope->Get<HttpClient>(), server);
  MeasureLatency(hub);
  MeasureFlood(hub);
  MeasureConnections(*scope, settings);
}
