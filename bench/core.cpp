// What the most frequent operations cost.

#include "common/figure.h"
#include "engine/core/scope.h"

using namespace core;
using bench::Figure;

namespace {

class Server : public Service {
 public:
  Task<int> Answer() { co_return 42; }
  void Hear(int value) { _sum += value; }

 private:
  int _sum = 0;
};

struct Core {
  Core() {
    Start(OnWorker([] {}));  // with a second thread shared pointers cost more, as in every application
  }

  Loop loop;
  Scope::Holder scope = Scope::Create("scope", [](Scope& scope) { scope.Singleton<Server>(); });
  Server& server = scope->Get<Server>();
};

const Figure task("task", "ns", [] {
  Core core;
  return bench::TimeOf([&] { Start(core.server.Answer()); });
});

const Figure resolve("resolve", "ns", [] {
  Core core;
  return bench::TimeOf([&] { core.scope->Get<Server>(); });
});

const Figure event("event-with-5-handlers", "ns", [] {
  Core core;
  Event<int> event;
  for (int i = 0; i < 5; ++i) {
    event.Add(&core.server, &Server::Hear);
  }
  return bench::TimeOf([&] { event.Raise(1); });
});

}  // namespace
