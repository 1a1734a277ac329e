// Benchmarks of the most frequent operations in engine/core.

#include "common/benchmark.h"
#include "engine/core/scope.h"

using namespace core;
using bench::Benchmark;

namespace {

class Server : public Service {
 public:
  Task<int> LoadNumber() { co_return 42; }
  void OnEvent(int value) { _sum += value; }

 private:
  int _sum = 0;
};

struct Core {
  Core() {
    Start(RunOnWorker([] {}));  // shared pointers are slower when there is a second thread, as in every application
  }

  Loop loop;
  Scope::Holder scope = Scope::Create("scope", [](Scope& scope) { scope.Singleton<Server>(); });
  Server& server = scope->Get<Server>();
};

const Benchmark task("task", "ns", [] {
  Core core;
  return bench::MeasureCall([&] { Start(core.server.LoadNumber()); });
});

const Benchmark resolve("resolve", "ns", [] {
  Core core;
  return bench::MeasureCall([&] { core.scope->Get<Server>(); });
});

const Benchmark event("event-with-5-handlers", "ns", [] {
  Core core;
  Event<int> event;
  for (int i = 0; i < 5; ++i) {
    event.Add(&core.server, &Server::OnEvent);
  }
  return bench::MeasureCall([&] { event.Raise(1); });
});

}  // namespace
