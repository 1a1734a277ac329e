// A service, a view, a wait that is cancelled and a test double, in the order in which one meets them.

#include <iostream>
#include <string>
#include <utility>

#include "engine/core/scope.h"

using namespace core;

/// Speaks to the server. It is virtual so that a test can put a double in its place.
class ServerMethods : public Service {
 public:
  virtual Task<int> LoadChips(std::string player) {
    co_await Delay(0.2);
    co_return 1000 + static_cast<int>(player.size());
  }
};

/// A service. Its members fill themselves; it is started because it overrides OnStart.
class ChipsService : public Service {
 public:
  Event<int> ChipsChanged;

  Task<> Refresh() {
    int chips = co_await _server->LoadChips("Ann");
    ChipsChanged.Raise(chips);  // `this` lives after every await, so nothing has to be checked
  }

 private:
  void OnStart() override { Start(Refresh()); }

  Inject<ServerMethods> _server;
};

/// A view. Its subscription and its waits end with it.
class ChipsWidget : public View {
 public:
  explicit ChipsWidget(std::string title) : _title(std::move(title)) {
    _chips->ChipsChanged.Add(this, &ChipsWidget::Show);
  }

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

void InstallGame(Scope& game) {
  game.Singleton<ServerMethods>();
  game.Singleton<ChipsService>();
}

class FakeServer : public ServerMethods {
 public:
  Task<int> LoadChips(std::string) override { co_return 7; }
};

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
    loop.Step(1 / 30.0);
    if (frame == 50) {
      stop.Cancel();
    }
  }

  auto test = Scope::Create("test", InstallTest);
  test->Make<ChipsWidget>("Test");
  Start(test->Get<ChipsService>().Refresh());
}
