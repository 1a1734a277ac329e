// What the most frequent operations cost.

#include <chrono>
#include <cstdio>

#include "engine/core/scope.h"

using namespace core;

namespace {

constexpr int Count = 2'000'000;

/// Tells how long each of `Count` rounds has taken until it goes away.
struct Measure {
  const char* name;
  std::chrono::steady_clock::time_point start = std::chrono::steady_clock::now();

  ~Measure() {
    std::chrono::duration<double, std::nano> time = std::chrono::steady_clock::now() - start;
    std::printf("%-28s %5.1f ns\n", name, time.count() / Count);
  }
};

class Server : public Service {
 public:
  Task<int> Answer() { co_return 42; }
  void Hear(int value) { _sum += value; }

 private:
  int _sum = 0;
};

Task<> MeasureTasks(Server& server) {
  {
    Measure measure{"task that ends at once"};
    for (int i = 0; i < Count; ++i) {
      Start(server.Answer());
    }
  }
  {
    Measure measure{"the same, awaited"};
    for (int i = 0; i < Count; ++i) {
      co_await server.Answer();
    }
  }
  CompletionSource<int> source;
  source.Set(1);
  Measure measure{"await of a set source"};
  for (int i = 0; i < Count; ++i) {
    co_await source.Wait();
  }
}

}  // namespace

int main() {
  Loop loop;
  auto scope = Scope::Create("scope", [](Scope& scope) { scope.Singleton<Server>(); });
  Server& server = scope->Get<Server>();
  Event<int> event;
  for (int i = 0; i < 5; ++i) {
    event.Add(&server, &Server::Hear);
  }
  Start(OnWorker([] {}));  // with a second thread shared pointers cost more, as in every application
  {
    Measure measure{"Get of a made singleton"};
    for (int i = 0; i < Count; ++i) {
      scope->Get<Server>();
    }
  }
  {
    Measure measure{"event with 5 handlers"};
    for (int i = 0; i < Count; ++i) {
      event.Raise(i);
    }
  }
  Start(MeasureTasks(server));
}
