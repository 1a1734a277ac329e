// How to use engine/core: a service that loads data, a view that shows it, a delay that can be cancelled, and a fake
// for tests.

#include <iostream>
#include <string>
#include <utility>

#include "engine/core/scope.h"

using namespace core;

/// Sends requests to the server. Its methods are virtual, so that tests can replace them.
class ServerMethods : public Service {
 public:
  virtual Task<int> LoadChips(std::string player) {
    co_await Delay(0.2);
    co_return 1000 + static_cast<int>(player.size());
  }
};

/// A service lives as long as its scope. The scope provides the objects for its Inject members, and then calls OnStart.
class ChipsService : public Service {
 public:
  Event<int> ChipsChanged;

  Task<> Refresh() {
    int chips = co_await _server->LoadChips("Ann");
    // `this` is still alive here, because a coroutine is never resumed after its object is disposed.
    ChipsChanged.Raise(chips);
  }

 private:
  void OnStart() override { Start(Refresh()); }

  Inject<ServerMethods> _server;
};

/// A view lives until it is destroyed. Its event handlers are then removed, and its coroutines end.
class ChipsWidget : public View {
 public:
  explicit ChipsWidget(std::string title) : _title(std::move(title)) {
    _chips->ChipsChanged.Add(this, &ChipsWidget::Show);
  }

  /// Closes this view after three seconds, unless `stop` is cancelled before that.
  Task<> CountDown(CancellationToken stop) {
    try {
      for (int second = 3; second > 0; --second) {
        std::cout << _title << " closes in " << second << '\n';
        co_await Delay(1, stop);
      }
      std::cout << _title << " closes\n";
      Destroy();
    } catch (const OperationCancelled&) {
      std::cout << _title << " stays open\n";
    }
  }

 private:
  void Show(int chips) { std::cout << _title << ": " << chips << '\n'; }

  std::string _title;
  Inject<ChipsService> _chips;
};

/// Registers the objects that a scope can create.
void InstallGame(Scope& game) {
  game.Singleton<ServerMethods>();
  game.Singleton<ChipsService>();
}

/// Responds immediately, so that a test doesn't have to wait.
class FakeServer : public ServerMethods {
 public:
  Task<int> LoadChips(std::string) override { co_return 7; }
};

/// Registers the same services, but with the fake server.
void InstallTest(Scope& test) {
  InstallGame(test);
  test.Remove<ServerMethods>();
  test.Singleton<FakeServer>().As<ServerMethods>();
}

int main() {
  Loop loop;
  auto game = Scope::Create("game", InstallGame);
  CancellationSource stop;
  Start(game->Make<ChipsWidget>("Lobby").CountDown(stop));
  Start(game->Make<ChipsWidget>("Bonus").CountDown({}));
  for (int frame = 0; frame < 100; ++frame) {
    loop.Step(1 / 30.0);  // resumes the coroutines that are ready
    if (frame == 50) {
      stop.Cancel();  // so "Lobby" stays open, while "Bonus" closes
    }
  }

  auto test = Scope::Create("test", InstallTest);
  test->Make<ChipsWidget>("Test");
  Start(test->Get<ChipsService>().Refresh());
}
